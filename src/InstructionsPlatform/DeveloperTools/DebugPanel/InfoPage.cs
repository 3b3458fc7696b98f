/*
 * Shows facts about the open instructions, rendering figures and the elements of the current step.
 * Created makes three cards, and each Refresh fills them from the panel's data and from
 * SceneSurvey, which walks the bricks in the scene. The frame rate is an average between two
 * refreshes, so the page remembers the clock readings of the last one. Surveying the scene costs
 * time, but it happens only when this page is refreshed.
 */
using System.Globalization;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using static InstructionsPlatform.DeveloperTools.DebugPanel.DebugConstants;

namespace InstructionsPlatform.DeveloperTools.DebugPanel;

/// <summary>Shows the current set and step, the amount of graphics data, and the frame rate.</summary>
internal sealed class InfoPage : DebugPage
{
    private FactList instructions = null!, picture = null!;
    private Label elements = null!;
    /// <summary>
    /// Clock readings at the previous call of FramesASecond. They start at zero, so the first
    /// result is an average since the clock began.
    /// </summary>
    private double lastTime;
    private long lastFrame;

    public override void Refresh()
    {
        instructions.Show(
            ("Set", Data.TextOf(BI_SkuId)), ("Instruction", Data.TextOf(BI_ID)), ("Platform", Data.TextOf(BI_Platform)),
            ("Last modified", Data.TextOf(BI_LastModifiedDate)),
            ("Revision", Data.TextOf(BI_Revision)), ("Maturity", Data.TextOf(BI_Maturity)), ("Path", Data.TextOf(BI_CurrentPath)),
            ("Step", Data.Step is { } step
                ? string.Create(CultureInfo.InvariantCulture, $"{step.ChronologicalIndex + 1}  {step.Name}")
                : ""));
        var (triangles, vertices) = SceneSurvey.CountShown();
        picture.Show(
            [
                ("FPS", FramesASecond().ToString("0.0", CultureInfo.InvariantCulture)),
                ("Memory", string.Create(CultureInfo.InvariantCulture,
                    $"{GC.GetTotalMemory(false) / 1_000_000} / {Environment.WorkingSet / 1_000_000} MB")),
                ("Triangles", triangles.FormatNumberSuffix(2)), ("Vertices", vertices.FormatNumberSuffix(2)),
                .. Data.Values.Where(static one => !one.Key.StartsWith(BI_Prefix, StringComparison.Ordinal))
                    .Select(static one => (one.Key, $"{one.Value}")),
            ]);
        elements.Text = string.Join('\n', ElementsAndStickers());
    }

    protected override void Created()
    {
        (instructions, picture) = (new(PutCard("Instructions")), new(PutCard("Picture")));
        elements = PutText(PutCard("Elements of this step"), "Elements");
    }

    private double FramesASecond()
    {
        // With 24 frames in 0.4 seconds the result is 60. After the page has been out of sight,
        // the first value covers that whole time. If no time has passed, the result is zero rather
        // than a division by zero.
        var (frames, seconds) = (Clock.Frame - lastFrame, Clock.RealNow - lastTime);
        (lastFrame, lastTime) = (Clock.Frame, Clock.RealNow);
        return seconds > 0 ? frames / seconds : 0;
    }

    private IEnumerable<string> ElementsAndStickers()
    {
        foreach (var sheet in Data.StickerSheetIds) yield return $"Sticker sheet {sheet}";
        // Equal ids become one line with their count, such as "3 × 3001". The normal maps are read
        // from the first brick of the group and stand for all of it.
        foreach (var same in (Data.Step?.Bricks ?? []).GroupBy(static brick => brick.Id))
        {
            var maps = string.Concat(SceneSurvey.NormalMapsOf(same.First()).Select(static map => $"\n      {map}"));
            yield return string.Create(CultureInfo.InvariantCulture, $"{same.Count()} × {same.Key}{maps}");
        }
    }
}

/// <summary>Measures the graphics data of the visible bricks.</summary>
internal static class SceneSurvey
{
    /// <summary>
    /// Counts each renderer's mesh, so a mesh used by ten visible bricks counts ten times.
    /// </summary>
    public static (long Triangles, long Vertices) CountShown()
    {
        var (triangles, vertices) = (0L, 0L);
        foreach (var brick in Scenes.FindAll<SceneBrick>())
        {
            if (brick.IsHidden) continue;
            foreach (var view in brick.Renderers)
                if (view.Mesh is { } mesh)
                {
                    // Three indices form a triangle: parts with 24 and 12 indices give 36 / 3 = 12
                    // triangles.
                    triangles = triangles + mesh.Parts.Sum(static part => part.Length) / 3;
                    vertices = vertices + mesh.Positions.Length;
                }
        }
        return (triangles, vertices);
    }

    /// <summary>Returns a text with name and size for each normal map.</summary>
    public static IEnumerable<string> NormalMapsOf(SceneBrick brick) =>
        from view in brick.Renderers
        let map = view.Material?.Texture(ModelToolkit.Settings.Constants.SHADER_BUMP_MAP)
        where map is not null
        select string.Create(CultureInfo.InvariantCulture, $"{map.Name} - {map.Width}x{map.Height}");
}
