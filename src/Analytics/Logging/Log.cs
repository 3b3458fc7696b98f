using Engine;

namespace Analytics.Logging;

public interface ILogBridge
{
    void Error(string message);
    void Debug(string message);
    void Verbose(string message);
}

/// <summary>The tracker's log gate: 1 lets errors through, 2 debug lines too, 3 everything; 0 is silence.</summary>
public static class Log
{
    private static readonly ILogBridge silence = new Silence();
    private static ILogBridge logBridge = silence;
    private static int level;

    static Log() => StaticState.Cleared += static () => (logBridge, level) = (silence, 0);

    public static void SetBridge(ILogBridge? bridge) => logBridge = bridge ?? silence;
    public static void SetLogLevel(int newLevel) => level = newLevel;

    public static bool WantsVerbose => level > 2;

    public static void Error(string message)
    {
        if (level > 0) logBridge.Error(message);
    }

    public static void Debug(string message)
    {
        if (level > 1) logBridge.Debug(message);
    }

    public static void Verbose(string message)
    {
        if (level > 2) logBridge.Verbose(message);
    }

    private sealed class Silence : ILogBridge
    {
        public void Error(string message) { }
        public void Debug(string message) { }
        public void Verbose(string message) { }
    }
}

/// <summary>Leads the tracker's log to the engine's.</summary>
public sealed class LogBridge : ILogBridge
{
    public void Error(string message) => EngineLog.Error(message);
    public void Debug(string message) => EngineLog.Info(message);
    public void Verbose(string message) => EngineLog.Info(message);
}
