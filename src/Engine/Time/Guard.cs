namespace Engine.Time;

/// <summary>
/// Calls listeners one by one. An exception is logged with its owner and does not affect the other listeners or the caller.
/// </summary>
public static class Guard
{
    public static void Run(Action action, object? owner = null)
    {
        if (!action.HasSingleTarget)
        {
            foreach (var one in Delegate.EnumerateInvocationList(action)) Run(one, owner);
            return;
        }
        try { action(); }
        catch (Exception error) { EngineLog.Error(error, owner ?? action.Target ?? action.Method.DeclaringType); }
    }

    public static void Run<T>(Action<T> action, T argument, object? owner = null)
    {
        if (!action.HasSingleTarget)
        {
            foreach (var one in Delegate.EnumerateInvocationList(action)) Run(one, argument, owner);
            return;
        }
        try { action(argument); }
        catch (Exception error) { EngineLog.Error(error, owner ?? action.Target ?? action.Method.DeclaringType); }
    }
}
