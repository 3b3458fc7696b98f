using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using InstructionsLibrary.Instructions;

namespace InstructionsPlatform.Arrows;

/// <summary>
/// A band of vertex pairs along a function arrow. Bent arrows begin at −z and turn towards +x; beyond the bend the tips go
/// straight on. The picture's first axis runs across the band, the second from the head to the tail.
/// </summary>
internal static class FunctionArrowMesh
{
    /// <summary>The length of a tip for an arrow of width 1.</summary>
    public const float TipLength = 0.6f;

    private const int FUNCTION_ARROW_SEGMENT_COUNT = 128;

    public static float LengthOf(FunctionArrow arrow) => arrow switch
    {
        StraightFunctionArrow straight => (float)straight.Length,
        ArcFunctionArrow arc => (float)(arc.Radius * MathF.PI * arc.SweepAngle / 180),
        BarrelFunctionArrow barrel => (float)(barrel.Radius * MathF.PI * barrel.SweepAngle / 180),
        _ => 0,
    };

    public static Mesh Create(FunctionArrow arrow)
    {
        Vector3[] vertices = arrow switch
        {
            ArcFunctionArrow arc => Bend(arc, (float)arc.Radius, (float)arc.SweepAngle, new(0, 0, -1)),
            BarrelFunctionArrow barrel => Bend(barrel, (float)barrel.Radius, (float)barrel.SweepAngle, new(0, -1, 0)),
            _ => Straight(arrow.WidthScale / 2, LengthOf(arrow)),
        };
        var triangles = new int[3 * vertices.Length - 6];
        for (var pair = 0; pair < vertices.Length / 2 - 1; pair++)
        {
            var (at, first) = (pair * 6, pair * 2);
            (triangles[at], triangles[at + 1], triangles[at + 2]) = (first, first + 1, first + 2);
            (triangles[at + 3], triangles[at + 4], triangles[at + 5]) = (first + 2, first + 1, first + 3);
        }
        var mesh = new Mesh(arrow.GetType().Name) { Positions = vertices, Triangles = triangles };
        mesh.SetUv(0, arrow is StraightFunctionArrow ? [new(1, 0), new(0, 0), new(1, 1), new(0, 1)] : UvAlong(arrow, vertices.Length / 2));
        mesh.RecalculateNormals();
        return mesh;
    }

    private static Vector3[] Straight(float half, float length) =>
        [new(-half, 0, 0), new(half, 0, 0), new(-half, 0, -length), new(half, 0, -length)];

    /// <param name="across">
    /// The direction from one edge of the band to the other at its start: outwards for an arc, down for a barrel.
    /// </param>
    private static Vector3[] Bend(FunctionArrow arrow, float radius, float sweep, Vector3 across)
    {
        var (width, tip) = (arrow.WidthScale, arrow.WidthScale * TipLength);
        var tailTips = HasTailTip(arrow) ? 1 : 0;
        var tipAngle = tip / (radius * Turn.ToRadians);
        var (pairs, bodyAngle) = (FUNCTION_ARROW_SEGMENT_COUNT - tailTips, sweep - tipAngle * (tailTips + 1));
        var start = new Vector3(0, 0, -radius) - across * width / 2;

        var vertices = new List<Vector3>(2 * FUNCTION_ARROW_SEGMENT_COUNT + 2);
        if (tailTips > 0) AddPair(-tipAngle, -tip);
        for (var i = 0; i < pairs; i++) AddPair(-tipAngle * tailTips - bodyAngle / pairs * i, 0);
        AddPair(-tipAngle * tailTips - bodyAngle / pairs * (pairs - 1), tip);
        vertices.Reverse();
        return [.. vertices];

        // Adds a pair at this angle of the bend, moved by <c>onwards</c> along the tangent.
        void AddPair(float angle, float onwards)
        {
            var turn = Turn.About(Vector3.UnitY, angle);
            var at = Vector3.Transform(start, turn) + Vector3.Transform(Vector3.UnitX, turn) * onwards;
            vertices.Add(at);
            vertices.Add(at + Vector3.Transform(across, turn) * width);
        }
    }

    private static Vector2[] UvAlong(FunctionArrow arrow, int pairs)
    {
        var tip = arrow.WidthScale * TipLength / LengthOf(arrow);
        var hasTailTip = HasTailTip(arrow);
        var body = pairs - (hasTailTip ? 2 : 1);
        var end = hasTailTip ? 1 - tip : 1;
        var uvs = new List<Vector2>(2 * pairs);
        Add(0);
        for (var i = 0; i < body; i++) Add(tip + (end - tip) * i / (body - 1));
        if (hasTailTip) Add(1);
        return [.. uvs];

        void Add(float along) => uvs.AddRange([new(0, along), new(1, along)]);
    }

    private static bool HasTailTip(FunctionArrow arrow) => arrow.TailTip == FunctionArrow.TipStyle.Pointed;
}
