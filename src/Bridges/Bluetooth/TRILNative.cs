using Bridges.Bluetooth.TextProtocol;
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth;

/// <summary>
/// The native Bluetooth module: a radio's, or the simulator's. It may be called on any thread. Its events are texts
/// that it addresses to <see cref="TRILNativeMessageReceiver"/> with <c>Scenes.Tell</c>, never within a command.
/// </summary>
public interface ITRILNative
{
    void handleMessageFromPlovo(string message);
}

public static class TRILNative
{
    /// <summary>The module in use; whoever puts the program together sets it before Bluetooth is first used.</summary>
    public static ITRILNative? Instance { get; set; }

    /// <summary>For developers: the bridge's self-check reports what breaks the module's promises.</summary>
    public static bool IsWatched { get; set; }

    static TRILNative() => EngineRun.Cleared += static () => (Instance, IsWatched) = (null, false);

    public static ITRILNative getInstance() =>
        Instance ?? throw new InvalidOperationException("No native Bluetooth module is installed.");
}

internal sealed class AndroidPlovoToNativeBridge : AbstractPlovoToNativeBridge
{
    private readonly ITRILNative nativeWrapper = TRILNative.getInstance();

    protected override void SendMessageToNative(string message) => nativeWrapper.handleMessageFromPlovo(message);
}

internal static class PlovoToNativeFactory
{
    private static Action<LogLevel>? passOnLevel;

    static PlovoToNativeFactory() => EngineRun.Cleared += static () => passOnLevel = null;

    public static IPlovoToNative Create()
    {
        var commands = new PlovoToNative(new AndroidPlovoToNativeBridge());
        LogManager.OnLogLevelChanged -= passOnLevel; // of an earlier run
        passOnLevel = level => commands.SetLogLevel((int)level);
        LogManager.OnLogLevelChanged += passOnLevel;
        return commands;
    }
}
