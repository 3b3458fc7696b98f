using Engine.Time;

namespace Engine.Controls;

internal static class Listeners
{
    /// <summary>Calls them one by one in their order; a failing one does not stop the next.</summary>
    public static void Call(this Action? listeners, object owner)
    {
        if (listeners is not null) Guard.Run(listeners, owner);
    }

    public static void Call<T>(this Action<T>? listeners, T value, object owner)
    {
        if (listeners is not null) Guard.Run(listeners, value, owner);
    }
}
