/*
 * Turns line data into a visible line on a scene object. Data must be set before Show is called.
 * The Show of a derived class samples a Hermite curve, gives points and widths to Draw, and then
 * calls the base method, which sets up the material and switches the object on. The material
 * belongs to the renderer and is destroyed with it.
 */
using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using InstructionsLibrary.Bricks;
using ModelToolkit.Materials;

namespace InstructionsPlatform.Arrows;

/// <summary>Draws one curve when it is shown for the first time.</summary>
public abstract class BaseConfigureRenderer : Component
{
    protected const int NUMBER_OF_POINTS = 20;

    /// <summary>The smallest width relative to the picture's height, because large models are shown from afar.</summary>
    private const float LeastWidth = 0.005f;

    /// <summary>The render queue of lines that are visible through all bricks: they are drawn after them.</summary>
    internal const int AfterBricks = 2400;

    private readonly Material material = new(ArrowShaders.Line);

    public LineData Data { get; set; } = null!;

    /// <summary>
    /// Created by the first Draw, so a line that is never drawn has no view.
    /// </summary>
    private LineView View => field ??= Object.Add<LineView>(line =>
    {
        line.Material = material;
        line.CastsShadows = false;
        line.LeastShare = LeastWidth;
    });

    protected override void Destroyed() => material.Destroy();

    public virtual void Show()
    {
        material.SetMainColor(Data.Color);
        // Length in units of width, measured straight between the ends: a distance of 5 at size
        // 0.1 gives 50. The lower limit avoids a division by zero when no size is set.
        material.Set("_AspectRatio", Vector3.Distance(Data.Start, Data.End) / MathF.Max(Data.Size, 0.001f));
        material.Set("_Style", (float)Data.Style);
        material.Set(Material.DepthTestValue, Data.DepthAware ? 4f : 8f);
        material.Queue = Data.DepthAware ? ArrowShaders.Line.Queue : AfterBricks;
        Object.Active = true;
    }

    protected void Draw(IEnumerable<Vector3> points, params ReadOnlySpan<CurveKey> widths) =>
        (View.Points, View.WidthCurve) = ([.. points.Select(Place.PointToLocal)], new(widths));

    /// <summary>
    /// Dividing by 19 rather than 20 makes the last of the 20 points fall exactly on the end of the
    /// curve.
    /// </summary>
    protected static Vector3[] Sample(HermiteCurve curve) =>
        [.. Enumerable.Range(0, NUMBER_OF_POINTS).Select(i => curve.At(i / (NUMBER_OF_POINTS - 1f)))];
}

public sealed class LineConfigureRenderer : BaseConfigureRenderer
{
    public override void Show()
    {
        // The differences point away from the tangent points, so the curve leaves the start on the
        // side opposite its tangent point and reaches the end from the side of the other one.
        Draw(Sample(new(Data.Start, Data.Start - Data.StartTangent, Data.End, Data.End - Data.EndTangent)), new CurveKey(0, Data.Size),
            new CurveKey(1, Data.Size));
        base.Show();
    }
}

/// <summary>Draws an arrow. Its tips are cones, made by the varying width of the line.</summary>
public sealed class ArrowConfigureRenderer : BaseConfigureRenderer
{
    private const float ARROW_TIP_SIZE = 0.9f, ARROW_BASE_WIDTH = 0.35f, ROUNDNESS_PERCENT = 0.005f;

    /// <summary>The position of the head's tip in the scene.</summary>
    public Vector3 HeadTip => Data.Start;
    public Part? GetExplodedPart() => (Data as ArrowData)?.Part;

    public override void Show()
    {
        // A line used up by its offsets is not drawn, and its object is not switched on.
        if (Data is not ArrowData { IsLongEnough: true } arrow) return;
        var (startTangent, endTangent) = (arrow.Start - arrow.StartTangent, arrow.End - arrow.EndTangent);
        // Both vectors lead from the arrow's end into the curve. The end tangent points out of the
        // curve there, hence the minus.
        var (startTip, endTip) = (Near.Unit(startTangent) * ARROW_TIP_SIZE, Near.Unit(endTangent) * -ARROW_TIP_SIZE);
        var from = arrow.StartTip ? arrow.Start + startTip : arrow.Start;
        var to = arrow.EndTip ? arrow.End + endTip : arrow.End;
        var points = Sample(new(from, startTangent, to, endTangent)).ToList();
        var length = (arrow.StartTip ? ARROW_TIP_SIZE : 0) + (arrow.EndTip ? ARROW_TIP_SIZE : 0);
        for (var i = 1; i < points.Count; i++) length += Vector3.Distance(points[i - 1], points[i]);
        // Width keys are fractions of the whole length, cones included. A sampled curve of 7.2
        // with two tips of 0.9 gives a length of 9, a tip of 0.1 and a neck of 0.1005.
        var tip = ARROW_TIP_SIZE / length;
        var neck = tip * (1 + ROUNDNESS_PERCENT);
        List<CurveKey> widths = [];
        if (arrow.StartTip)
        {
            points.Insert(1, from + startTip * ROUNDNESS_PERCENT); // the curve starts behind the cone, which stays straight in any bend
            points.Insert(0, arrow.Start);
            widths.AddRange([Straight(0, 0, tip), Straight(tip, ARROW_BASE_WIDTH, tip), new(neck, arrow.Size)]);
        }
        else widths.Add(new(0, arrow.Size));
        if (arrow.EndTip)
        {
            // Mirrors the start: the extra point lies just inside the cone's base, so the width
            // can change from the base to the shaft over a very short stretch.
            points.Insert(points.Count - 1, to + endTip * ROUNDNESS_PERCENT);
            points.Add(arrow.End);
            widths.AddRange([new(1 - neck, arrow.Size), Straight(1 - tip, ARROW_BASE_WIDTH, -tip), Straight(1, 0, -tip)]);
        }
        else widths.Add(new(1, arrow.Size));
        Draw(points, [.. widths]);
        base.Show();

        // Gives both sides of a key the slope of the cone, so that its outline is straight. With a
        // tip of 0.1 the slope is 3.5, and −3.5 at the end, where the width falls to 0.
        static CurveKey Straight(float at, float width, float over) => new(at, width, ARROW_BASE_WIDTH / over, ARROW_BASE_WIDTH / over);
    }
}
