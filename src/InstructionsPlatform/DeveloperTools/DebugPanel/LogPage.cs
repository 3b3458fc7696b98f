using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using ModelToolkit.Model;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Shows the log, the tracked events, and the normal maps of all bricks.</summary>
internal sealed class LogPage : DebugPage
{
    private const float ConsoleHeight = 160;

    private ScrollView lines = null!;
    private Label console = null!, tracking = null!, normalMaps = null!;

    public override void Refresh()
    {
        tracking.Text = Data.Tracked.TrimEnd();
        normalMaps.Text = string.Join('\n',
            Scenes.FindAll<SceneBrick>().DistinctBy(static brick => brick.Id).OrderBy(static brick => brick.Id)
                .SelectMany(static brick => SceneSurvey.NormalMapsOf(brick).Select(map => $"Brick {brick.Id}  {map}")));
        if (console.Text == Data.Log.TrimEnd()) return;
        console.Text = Data.Log.TrimEnd();
        Canvas.UpdateAll();
        lines.Position = default; // the newest line
    }

    protected override void Created()
    {
        lines = PutCard("Console").PutScrollView("Console lines");
        lines.Object.Add<SizeHints>(static hints => (hints.MinHeight, hints.Height) = (ConsoleHeight, ConsoleHeight));
        console = PutText(lines.Content!, "Lines");
        tracking = PutText(PutCard("Tracking"), "Lines");
        normalMaps = PutText(PutCard("Normal maps"), "Lines");
    }
}
