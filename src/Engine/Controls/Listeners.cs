using Engine.Time;

namespace Engine.Controls;

internal static class Listeners
{
    /// <summary>Calls them one by one in their order; a failing one does not stop the next.</summary>
    public static void Call(this Action? listeners, object owner)
    {
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, owner);
    }

    public static void Call<T>(this Action<T>? listeners, T value, object owner)
    {
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, value, owner);
    }
}
