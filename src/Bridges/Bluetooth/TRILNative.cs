using Bridges.Bluetooth.TextProtocol;
using Engine;
using Foundation.Logging;

namespace Bridges.Bluetooth;

/// <summary>
/// The native Bluetooth module: that of a real radio, or the simulator's. It may be called on any thread. Its events are texts that it
/// sends to <see cref="TRILNativeMessageReceiver"/> with <c>Scenes.Tell</c>, never while a command is running.
/// </summary>
public interface ITRILNative
{
    void handleMessageFromPlovo(string message);
}

public static class TRILNative
{
    /// <summary>The module in use. The program sets it at start-up, before Bluetooth is first used.</summary>
    public static ITRILNative? Instance { get; set; }

    /// <summary>For developers: whether the bridge's self-check reports violations of the native protocol.</summary>
    public static bool IsWatched { get; set; }

    static TRILNative() => StaticState.Cleared += static () => (Instance, IsWatched) = (null, false);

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

    static PlovoToNativeFactory() => StaticState.Cleared += Forget;

    public static IPlovoToNative Create()
    {
        var commands = new PlovoToNative(new AndroidPlovoToNativeBridge());
        Forget(); // only one module is told of the level
        passOnLevel = level => commands.SetLogLevel((int)level);
        LogManager.OnLogLevelChanged += passOnLevel;
        return commands;
    }

    private static void Forget()
    {
        LogManager.OnLogLevelChanged -= passOnLevel;
        passOnLevel = null;
    }
}
