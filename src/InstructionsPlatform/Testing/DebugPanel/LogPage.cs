/*
 * Fills three text cards of the debug panel. Created makes the labels and Refresh sets their
 * texts, so Created has to run first.
 */
using Engine.Controls;
using Engine.Objects;
using ModelToolkit.Model;

namespace InstructionsPlatform.Testing.DebugPanel;

/// <summary>Shows the log, the tracked events, and the normal maps of all bricks.</summary>
internal sealed class LogPage : DebugPage
{
    private Label console = null!, tracking = null!, normalMaps = null!;

    public override void Refresh()
    {
        (console.Text, tracking.Text) = (Data.Log.TrimEnd(), Data.Tracked.TrimEnd());
        // Bricks that share an id are listed once, through the first one found. A brick with two
        // maps gives two lines, one without maps none.
        normalMaps.Text = string.Join('\n',
            Scenes.FindAll<SceneBrick>().DistinctBy(static brick => brick.Id).OrderBy(static brick => brick.Id)
                .SelectMany(static brick => SceneSurvey.NormalMapsOf(brick).Select(map => $"Brick {brick.Id}  {map}")));
    }

    protected override void Created()
    {
        console = PutText(PutCard("Console"), "Lines");
        tracking = PutText(PutCard("Tracking"), "Lines");
        normalMaps = PutText(PutCard("Normal maps"), "Lines");
    }
}
