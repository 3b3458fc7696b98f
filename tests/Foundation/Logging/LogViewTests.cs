using Engine;
using Engine.Controls;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using Foundation.Logging.Appenders;

namespace Foundation.Tests.Logging;

public sealed class LogViewTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly HeardLog heard = new(LogLevel.VERBOSE);
    private readonly ILog log = LogManager.GetLogger<LogViewTests>(), other = LogManager.GetLogger<Version>();

    public void Dispose()
    {
        LogManager.RemoveAllAppenders();
        heard.Dispose();
        run.Dispose();
    }

    [Fact]
    public void The_view_holds_the_newest_lines_and_filters_by_level_class_and_text()
    {
        Window.Open("Log", offscreen: true);
        LogManager.UseRuntimeLogView(shownByDefault: false);
        var view = LogManager.GetAppender<RuntimeLogViewAppender>()!.Object;
        var rows = view.FindBelow<ScrollView>(Inactive.Include)!.Content!;
        IEnumerable<string> Shown() =>
            rows.Children.ToArray().Where(row => row.Active).Select(row => row.Get<Label>()!.Text.Split('\n')[1].Trim());

        for (var i = 0; i < 210; i++) log.Info($"line {i}");
        Assert.Equal((200, "line 209", "line 10"), (rows.ChildCount, Shown().First(), Shown().Last()));
        Assert.False(view.Active);

        other.Warn("Careful with line 7");
        var thread = new Thread(() => other.Error("from another thread"));
        thread.Start();
        thread.Join();
        HandClock.Advance(0.1);
        var (context, content) = (view.Child("Bar/Context")!.Get<TextInput>()!, view.Child("Bar/Content")!.Get<TextInput>()!);
        context.Text = "VERSION";
        Assert.Equal(["from another thread", "Careful with line 7"], Shown());
        content.Text = "careful";
        Assert.Equal(["Careful with line 7"], Shown());
        (context.Text, content.Text) = ("", "");
        view.FindBelow<DropDown>(Inactive.Include)!.Value = (int)LogLevel.WARN;
        Assert.Equal(2, Shown().Count());
        Assert.Equal(LogLevel.WARN, LogManager.RootLevel);

        log.Fatal("the end");
        Assert.True(view.Active);
        view.Child("Bar/Close")!.Get<Button>()!.Click();
        Assert.False(view.Active);
    }

    [Fact]
    public void The_console_opens_itself_once_and_drops_old_lines_ten_at_a_time()
    {
        var console = new SceneObject("Console").Add<InAppLogAppender>();
        for (var i = 0; i < 101; i++) log.Warn($"{i}");
        log.Info("below its level");
        Assert.Equal((91, "10", true), (console.Messages.Count, console.Messages[0].Text, console.IsShown));
        console.Object.Active = false;
        log.Warn("unheard");
        Assert.Equal(91, console.Messages.Count);
    }

    [Fact]
    public void Other_systems_get_lines_in_their_own_form()
    {
        var system = new SystemLog();
        var told = new List<string>();
        LogManager.AddAppender(new AndroidAdbLogAppender(system));
        LogManager.AddAppender(new TPALogAppender(told.Add) { LevelFilter = LogLevel.WARN });
        log.Verbose("too mild");
        log.Debug("a");
        log.Warn("b {0}");
        log.Fatal("c");
        Assert.Equal(["i Foundati a", "w Foundati b {0}", "e Foundati c"], system.Lines);
        Assert.Equal([$"WARN\t{log.Name}\tb {{{{0}}}}", $"FATAL\t{log.Name}\tc"], told);
    }

    private sealed class SystemLog : ISystemLog
    {
        public List<string> Lines { get; } = [];
        public void Print(char method, string tag, string line) => Lines.Add($"{method} {tag} {line.Split('\t')[2]}");
    }
}
