using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using static App.Configuration.DebugStateUtility;

namespace App.Debugging;

/// <summary>Shows the newest lines of the engine's log in the developers' menu. Switches choose the kinds of lines.</summary>
public sealed class ConsoleView : Component
{
    private const int MaxLines = 100;
    private const float Height = 220;

    private readonly Queue<Label> lines = [];
    private ScrollView scroll = null!;
    private bool mustScroll;

    public void ClearLog()
    {
        foreach (var line in lines) line.Object.Destroy();
        lines.Clear();
    }

    protected override void Created()
    {
        scroll = Object.PutScrollView("Lines");
        scroll.Object.Add<SizeHints>(static hints => (hints.MinHeight, hints.Height) = (Height, Height));
        EngineLog.Reported += Hear;
    }

    protected override void Destroyed() => EngineLog.Reported -= Hear;

    /// <summary>Scrolls one frame after a new line, when the line has its place.</summary>
    protected override void EachFrame()
    {
        if (!mustScroll) return;
        mustScroll = false;
        Loop.Next(Phase.EndOfFrame, () =>
        {
            if (this.Exists()) scroll.Position = default;
        });
    }

    private void Hear(LogEntry entry)
    {
        if (Loop.IsMainThread) Show(entry);
        else Loop.Post(() => Show(entry));
    }

    private void Show(LogEntry entry)
    {
        var states = GetInstance();
        var (wanted, color) = entry.Kind switch
        {
            LogKind.Info => (FeatureFlipType.INCLUDE_INFO_IN_LOG, Look.Now.Ink),
            LogKind.Warning => (FeatureFlipType.INCLUDE_WARNINGS_IN_LOG, Color.Hex("9A6800")),
            _ => (FeatureFlipType.INCLUDE_ERRORS_IN_LOG, Color.Hex("D02020")),
        };
        if (!this.Exists() || states.GetState(wanted) == 0) return;
        if (lines.Count == MaxLines) lines.Dequeue().Object.Destroy();
        var line = scroll.Content!.PutLabel("Line", entry.Text, SmallBuilding.TextSize);
        line.Tint = color;
        lines.Enqueue(line);
        mustScroll |= states.GetState(FeatureFlipType.AUTO_SCROLL_LOG) != 0;
    }
}
