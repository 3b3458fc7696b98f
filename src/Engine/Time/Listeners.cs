namespace Engine.Time;

/// <summary>Raises events so that a listener that throws affects neither the other listeners nor the caller.</summary>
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
