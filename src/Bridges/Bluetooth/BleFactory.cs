using Bridges.Bluetooth.SelfCheck;
using Bridges.Bluetooth.TextProtocol;
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth;

/// <summary>Builds the program's only bridge to the native module.</summary>
public static class BleFactory
{
    private static readonly ILog log = LogManager.GetLogger<BleSettings>();

    private static BleBridge? bridge;
    private static TRILNativeMessageReceiver? receiver;

    static BleFactory() => StaticState.Cleared += static () => (bridge, receiver) = (null, null);

    /// <summary>
    /// The first call builds the bridge, later calls return the same one. The first scan state that subscribers see is
    /// <see cref="AdapterScanState.BluetoothUnavailable"/>, because the module answers later.
    /// </summary>
    public static void Initialize(BleSettings bleSettings, Action<InitializationEventArgs>? onInitialized = null)
    {
        // A bridge whose receiver ended with an earlier run of the engine gets no more events.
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
        // Subscribed last, so that no handler is left behind if building the bridge fails.
        receiver.MessageReceived += interpreter.HandleMessage;
        return built;
    }
}
