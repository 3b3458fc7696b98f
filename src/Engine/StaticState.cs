namespace Engine;

/// <summary>What types keep in static fields, which must not pass from one run of the engine to the next.</summary>
public static class StaticState
{
    /// <summary>
    /// Raised before and after each run. Every type that keeps state in static fields subscribes in its static constructor, and resets the
    /// fields to their initial values. The subscriptions stay.
    /// </summary>
    [OutlivesRun("its listeners are types")]
    public static event Action? Cleared;

    internal static void Clear()
    {
        // In reverse order, so that dependent types are cleared before those they depend on.
        foreach (var listener in Cleared?.GetInvocationList().Reverse() ?? [])
        {
            try { ((Action)listener)(); }
            catch (Exception error) { EngineLog.Error(error, listener.Target ?? listener.Method.DeclaringType); }
        }
    }
}
