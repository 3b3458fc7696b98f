using System.Numerics;
using Engine.Maths;

namespace InstructionsPlatform.StepCameras;

/// <summary>The part of the screen in which a camera shows something: pixels, and those kept free at the left, bottom, right and top.</summary>
internal readonly record struct Frame(int Width, int Height, Vector4 Padding)
{
    /// <summary>Where a camera stands that shows all points in the middle of the frame, as large as they may be.</summary>
    /// <param name="points">As seen along the camera's own axes.</param>
    /// <param name="fov">Vertical, in degrees.</param>
    /// <param name="minDistance">To the nearest point.</param>
    /// <param name="fixedDepth">Stands there instead, or behind it if the points need more room.</param>
    /// <returns>The place, and the depth that was aimed at.</returns>
    public (Vector3 Position, float Depth) FindCamera(IReadOnlyList<Vector3> points, float fov, float minDistance, float? fixedDepth)
    {
        var focal = Height / (2 * MathF.Tan(fov * Turn.ToRadians / 2));
        var (left, right) = ((Padding.X - Width / 2f) / focal, (Width / 2f - Padding.Z) / focal);
        var (bottom, top) = ((Padding.Y - Height / 2f) / focal, (Height / 2f - Padding.W) / focal);
        var (side, upright) = (Touch(points, 0, left, right), Touch(points, 1, bottom, top));
        var depth = fixedDepth ?? MathF.Min(MathF.Min(side.Depth, upright.Depth), points.Min(static point => point.Z) - minDistance);
        if (side.Depth > depth) side = (depth, Center(points, 0, depth, side.Across, left + right));
        if (upright.Depth > depth) upright = (depth, Center(points, 1, depth, upright.Across, bottom + top));
        return (new(side.Across, upright.Across, MathF.Min(side.Depth, upright.Depth)), depth);
    }

    /// <summary>From where the outermost points lie on the edges of the frame.</summary>
    /// <param name="low">How far the edge is from the middle, at a distance of 1.</param>
    private static (float Depth, float Across) Touch(IReadOnlyList<Vector3> points, int axis, float low, float high)
    {
        var (least, most) = (points.Min(point => point[axis] - low * point.Z), points.Max(point => point[axis] - high * point.Z));
        var depth = (least - most) / (high - low);
        return (depth, least + low * depth);
    }

    /// <summary>Farther away there is room to spare: half of it goes to either side.</summary>
    private static float Center(IReadOnlyList<Vector3> points, int axis, float depth, float across, float shift)
    {
        // A move can bring other points to the edges.
        for (var i = 0; i < 3; i++)
        {
            var (first, last) = (points.MinBy(Seen), points.MaxBy(Seen));
            var (one, other) = (1 / (first.Z - depth), 1 / (last.Z - depth));
            across = (first[axis] * one + last[axis] * other - shift) / (one + other);
        }
        return across;

        float Seen(Vector3 point) => (point[axis] - across) / (point.Z - depth);
    }
}
