/*
 * Draws lines and arrows into a picture of the step view and measures them by counting pixels of
 * their colour. UnitPixels turns these counts into lengths in units, so the expected bounds do not
 * speak of pixels. Both tests set the same picture size, advance the clock and then read the
 * picture.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Tests.StepView;
using ModelToolkit.Rendering;
using static InstructionsLibrary.Instructions.FunctionArrow;

namespace InstructionsPlatform.Tests.Arrows;

public sealed class LinesAmongBricksTests : StepViewTest
{
    /// <summary>
    /// Pixels for one unit at the camera distance of these tests, in a picture of 640 by 400;
    /// another size needs another value.
    /// </summary>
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
            // The line of the round before would otherwise be counted as well.
            lines.Clear();
            // The tangent points coincide with the ends, which keeps the line straight. The flag
            // and the layer go together: a line that bricks may hide is on LINE_LAYER, the others
            // on TOP_LINE_LAYER.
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
            // Row 200 is the middle of the picture, where y = 0. The narrow limits count only
            // pixels of nearly pure blue.
            var seen = Enumerable.Range(0, 640).Count(x => shown[x, 200] is { R: < 0.03f, G: < 0.03f, B: > 0.97f });
            // The whole line covers 8 * 37.3 = 298 pixels, so the half-hidden one must show about
            // 119 to 179.
            Assert.InRange(seen / (8 * UnitPixels), least, most);
        }
    }

    [Theory]
    [InlineData(TipStyle.Pointed, TipStyle.Flat)]
    [InlineData(TipStyle.Flat, TipStyle.Pointed)]
    [InlineData(TipStyle.Pointed, TipStyle.Pointed)]
    public void An_arrow_points_only_where_it_has_a_tip(TipStyle head, TipStyle tail)
    {
        Picture.Resize(640, 400);
        // Only the arrow may remain, as bricks could hide it or add red pixels.
        View.HideBricks(0);
        var arrows = new FunctionArrowsManager(new("Arrows"));
        // It stands upright before the camera, with its head below.
        arrows.CreateFunctionArrows([new StraightFunctionArrow
        {
            // The turn sets the arrow's length upright. Beginning at y = -3 with length 6 it
            // reaches to 3, so the rows at -2.9 and 2.9 lie just inside its ends.
            Transformation = new(new Vector3(0, -3, 0), Turn.About(Vector3.UnitX, 90)),
            WidthScale = 2, Length = 6, HeadTip = head, TailTip = tail,
        }]);
        HandClock.Advance(6);
        var shown = Picture.ToTexture();
        Assert.Equal((head, tail), (TipAt(-2.9f), TipAt(2.9f)));
        arrows.DestroyFunctionArrows();
        // The mesh objects carry the name of the arrow's class, by which leftovers can be found.
        Assert.DoesNotContain(Scenes.FindAll<MeshView>(), static one => one.Object.Name == nameof(StraightFunctionArrow));

        TipStyle TipAt(float height)
        {
            // Rows are counted upwards: -2.9 gives row 91 and 2.9 gives row 308.
            var y = (int)(200 + height * UnitPixels);
            var units = Enumerable.Range(0, 640).Count(x => shown[x, y] is { R: > 0.6f, G: < 0.1f, B: < 0.2f }) / UnitPixels;
            // Without the lower bound, about two pixels, an arrow that is missing altogether would
            // pass for a pointed one.
            Assert.InRange(units, 0.05f, 1.1f);
            return units < 0.5f ? TipStyle.Pointed : TipStyle.Flat;
        }
    }
}
