/*
 * Brings the module's texts to the subscribers of MessageReceived. They arrive either through the
 * answer registered with Scenes or through the static ReceiveMessage, and both ways end in
 * OnMessageReceived. The factory keeps one receiver across scenes.
 */
using Engine;
using Engine.Objects;

namespace Bridges.Bluetooth;

/// <summary>Receives the texts that the native module sends.</summary>
public sealed class TRILNativeMessageReceiver : Component
{
    private static event Action<string>? InternalMessageReceived;

    static TRILNativeMessageReceiver() => StaticState.Cleared += static () => InternalMessageReceived = null;

    public event Action<string>? MessageReceived;

    /// <summary>Passes a text to all existing receivers, as if the module had sent it.</summary>
    public static void ReceiveMessage(string message) => InternalMessageReceived?.Invoke(message);

    public void OnMessageReceived(string msg) => MessageReceived?.Invoke(msg);

    protected override void Created()
    {
        InternalMessageReceived += OnMessageReceived;
        // ModuleEvents.Tell spells this name as a plain text, so a rename of the method must be
        // repeated there.
        Scenes.Answer(this, nameof(OnMessageReceived), OnMessageReceived);
    }

    /// <summary>
    /// The static event would otherwise keep the destroyed receiver in memory and go on calling it.
    /// </summary>
    protected override void Destroyed() => InternalMessageReceived -= OnMessageReceived;
}

internal static class TRILNativeMessageReceiverFactory
{
    private static TRILNativeMessageReceiver? receiver;

    static TRILNativeMessageReceiverFactory() => StaticState.Cleared += static () => receiver = null;

    public static TRILNativeMessageReceiver Create()
    {
        // A destroyed receiver does not count, so a new one is made then.
        if (receiver.Exists()) return receiver;
        var home = new SceneObject(nameof(TRILNativeMessageReceiver));
        Scenes.Keep(home);
        return receiver = home.Add<TRILNativeMessageReceiver>();
    }
}
