using Engine.Time;
using Foundation.Logging;
namespace Journeys;
internal sealed class DebugLog : ILogAppender
{
    public LogLevel LevelFilter { get; set; }
    public void Print(LogMessage message) => Console.WriteLine($"LOG {Clock.Now:0.00} {message.Text}");
    public static void Start() { Engine.EngineLog.Reported += e => { if (e.Kind is Engine.LogKind.Error or Engine.LogKind.Exception) Console.WriteLine("LOG ENGINE " + e.Text + "\n" + e.Stack); }; LogManager.RootLevel = LogLevel.DEBUG; LogManager.AddAppender(new DebugLog()); }
}
