/*
 * Forwards engine messages to one logger, at a level chosen by their kind, once
 * LogManager.ListenOnEngineExceptions has subscribed HandleLog.
 */
using Engine;

namespace Foundation.Logging;

/// <summary>Passes the engine's messages to this log.</summary>
internal static class EngineLogListener
{
    public static readonly ILog Logger = LogManager.GetLogger(typeof(EngineLogListener));

    public static void HandleLog(LogEntry entry)
    {
        switch (entry.Kind)
        {
            // Engine information ranks lowest here, so a root level of DEBUG already drops it.
            case LogKind.Info: Logger.Verbose(entry.Text); break;
            case LogKind.Warning: Logger.Warn(entry.Text); break;
            case LogKind.Error: Logger.Error(entry.Text); break;
            // The stack travels as part of the text, so the length limit can split it.
            case LogKind.Exception: Logger.Fatal(entry.Text + "\n" + entry.Stack); break;
        }
    }
}
