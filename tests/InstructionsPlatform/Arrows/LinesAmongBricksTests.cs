using System.Numerics;
using Engine.Maths;
using Engine.Time;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Tests.StepView;
using ModelToolkit.Rendering;

namespace InstructionsPlatform.Tests.Arrows;

public sealed class LinesAmongBricksTests : StepViewTest
{
    private const float UnitPixels = 37.3f;

    private static readonly Color blue = new(0, 0, 1);

    [Fact]
    public void A_line_runs_behind_the_bricks_or_before_all_that_belongs_to_them()
    {
        Picture.Resize(640, 400);
        View.ApplyOutline(Bricks, [], null);
        var lines = new LineController(new("Lines"), "Lines");
        Vector3 from = new(-4, 0, 0.2f), to = new(4, 0, 0.2f); // the line runs through the bricks, nearer to their backs
        // The visible part of the line's 8 units: bricks and their outlines hide half of it, and dashes leave out two fifths.
        foreach (var (isAware, style, least, most) in ((bool, LineStyle, float, float)[])
            [(true, LineStyle.Solid, 0.4f, 0.6f), (false, LineStyle.Solid, 0.97f, 1.02f), (false, LineStyle.Dash, 0.57f, 0.65f)])
        {
            lines.Clear();
            lines.AddLine<LineConfigureRenderer>(this, new(from, to, from, to)
            {
                Size = 0.2f,
                Color = blue,
                Style = style,
                DepthAware = isAware,
            },
                isAware ? RenderConstants.LINE_LAYER : RenderConstants.TOP_LINE_LAYER);
            lines.Show(this);
            HandClock.Advance(6);
            var shown = Picture.ToTexture();
            var seen = Enumerable.Range(0, 640).Count(x => shown[x, 200] is { R: < 0.03f, G: < 0.03f, B: > 0.97f });
            Assert.InRange(seen / (8 * UnitPixels), least, most);
        }
    }
}
