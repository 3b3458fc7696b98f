using Bridges.Bluetooth.SelfCheck;
using Bridges.Bluetooth.TextProtocol;
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth;

/// <summary>Builds the program's one bridge over the native module.</summary>
public static class BleFactory
{
    private static readonly ILog log = LogManager.GetLogger<BleSettings>();

    private static BleBridge? bridge;
    private static TRILNativeMessageReceiver? receiver;

    static BleFactory() => EngineRun.Cleared += static () => (bridge, receiver) = (null, null);

    /// <summary>
    /// The first call builds the bridge, later ones hand out the same. The first scan state that subscribers see is
    /// <see cref="AdapterScanState.BluetoothUnavailable"/>: the module answers later.
    /// </summary>
    public static void Initialize(BleSettings bleSettings, Action<InitializationEventArgs>? onInitialized = null)
    {
        // A bridge whose receiver went with an earlier run of the engine hears nothing any more.
        if (!receiver.Exists()) bridge = null; // also when building a new one fails
        if (bridge is null) bridge = Build(bleSettings);
        else
        {
            const string warning = "BleFactory: TRIL can only be initialized once. If BleSettings are different from first "
                + "initialization, they will not be used. ";
            EngineLog.Warning(warning);
            log.Warn(warning);
        }
        onInitialized?.Invoke(new(bridge));
        bridge.EmitInitialEvents();
    }

    private static BleBridge Build(BleSettings settings)
    {
        var hub = new NativeToPlovo();
        var interpreter = new NativeMessageInterpreter(hub);
        receiver = TRILNativeMessageReceiverFactory.Create();
        IPlovoToNative commands = PlovoToNativeFactory.Create();
        var checker = settings.EnableSelfCheck ? new BridgeChecker(hub, commands) : null;
        commands = checker ?? commands;
        var built = new BleBridge(checker?.Hub ?? hub, commands);
        if (checker is not null) checker.BleBridge = built;
        commands.Initialize(settings.Filter.ToString());
        // Last, so that a build that failed leaves nobody listening.
        receiver.MessageReceived += interpreter.HandleMessage;
        return built;
    }
}
