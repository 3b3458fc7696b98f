namespace Engine.Time;

/// <summary>How events are told where one who listens must keep neither the next one nor the caller from going on.</summary>
public static class Listeners
{
    public static void Call(this Action? listeners, object? owner = null)
    {
        if (listeners is not null) Guard.Run(listeners, owner);
    }

    public static void Call<T>(this Action<T>? listeners, T value, object? owner = null)
    {
        if (listeners is not null) Guard.Run(listeners, value, owner);
    }
}
