/*
 * Receives texts from native modules on a scene object and distributes them by identifier. The
 * builder finds or creates the one shared component, the component takes the engine's message, and
 * the plain receiver inside it looks up the callback and runs it synchronously.
 */
using Engine;
using Engine.Objects;

namespace Bridges.Permissions;

public interface INativeCallbackReceiver
{
    /// <summary>Returns false if the identifier already has a callback; the existing one stays.</summary>
    bool TryAddCallbackMethod(string id, Action<string> callback);
}

/// <summary>Passes the texts of native modules, "identifier|data", to the callback that is registered for the identifier.</summary>
internal sealed class NativeCallbackReceiver : INativeCallbackReceiver
{
    private readonly Dictionary<string, Action<string>> methodCallbacks = [];

    public bool TryAddCallbackMethod(string id, Action<string> callback) => methodCallbacks.TryAdd(id, callback);

    public void OnNativeMessageReceived(string text)
    {
        // Only the first '|' separates, so "OnFeatureChanged|x|false" passes "x|false" on whole. A
        // text without '|' gives the callback an empty string, and an unknown identifier is
        // ignored.
        var parts = text.Split('|', count: 2);
        if (methodCallbacks.TryGetValue(parts[0], out var callback)) callback(parts.Length > 1 ? parts[1] : "");
    }
}

internal sealed class NativeCallbackBehaviour : Component, INativeCallbackReceiver
{
    private readonly NativeCallbackReceiver receiver = new();

    public bool TryAddCallbackMethod(string id, Action<string> callback) => receiver.TryAddCallbackMethod(id, callback);

    public void OnNativeMessageReceived(string text) => receiver.OnNativeMessageReceived(text);

    protected override void Created() => Scenes.Answer(this, nameof(OnNativeMessageReceived), OnNativeMessageReceived);
}

internal static class NativeCallbackReceiverBuilder
{
    private static NativeCallbackBehaviour? nativeCallbackReceiver;

    static NativeCallbackReceiverBuilder() => StaticState.Cleared += static () => nativeCallbackReceiver = null;

    public static NativeCallbackBehaviour GetDefault()
    {
        // If the component has been destroyed, a new one is made, and it starts without callbacks.
        if (nativeCallbackReceiver.Exists()) return nativeCallbackReceiver;
        // The native module addresses its messages to this object name and to
        // OnNativeMessageReceived, so renaming either type or method cuts the connection.
        var home = new SceneObject(nameof(NativeCallbackReceiver));
        Scenes.Keep(home);
        return nativeCallbackReceiver = home.Add<NativeCallbackBehaviour>();
    }
}
