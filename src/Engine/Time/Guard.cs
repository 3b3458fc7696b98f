namespace Engine.Time;

/// <summary>Runs foreign code so that its failure is logged with its owner and ends nothing else.</summary>
public static class Guard
{
    public static void Run(Action action, object? owner = null)
    {
        try { action(); }
        catch (Exception error) { EngineLog.Error(error, owner ?? action.Target ?? action.Method.DeclaringType); }
    }

    public static void Run<T>(Action<T> action, T argument, object? owner = null)
    {
        try { action(argument); }
        catch (Exception error) { EngineLog.Error(error, owner ?? action.Target ?? action.Method.DeclaringType); }
    }
}
