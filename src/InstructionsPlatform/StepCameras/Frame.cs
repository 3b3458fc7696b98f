using System.Numerics;
using Engine.Maths;

namespace InstructionsPlatform.StepCameras;

/// <summary>The screen area for a camera in pixels, with the padding to keep free at the left, bottom, right and top.</summary>
internal readonly record struct Frame(int Width, int Height, Vector4 Padding)
{
    /// <summary>Finds the camera position from which all points are visible in the middle of the frame and as large as possible.</summary>
    /// <param name="points">The points in the rotation of the camera.</param>
    /// <param name="fov">The vertical field of view in degrees.</param>
    /// <param name="minDistance">The smallest distance to the nearest point.</param>
    /// <param name="fixedDepth">If it is set, the depth of the camera, unless the points need a larger distance.</param>
    /// <returns>The position, and the wanted depth, which may be nearer.</returns>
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

    /// <summary>Finds the position along one axis from which the outermost points touch the edges of the frame.</summary>
    /// <param name="low">
    /// The offset of the lower edge from the middle at distance 1; <paramref name="high"/> is that of the upper edge.
    /// </param>
    private static (float Depth, float Across) Touch(IReadOnlyList<Vector3> points, int axis, float low, float high)
    {
        var (least, most) = (points.Min(point => point[axis] - low * point.Z), points.Max(point => point[axis] - high * point.Z));
        var depth = (least - most) / (high - low);
        return (depth, least + low * depth);
    }

    /// <summary>Centres the points for a camera that is farther away than necessary.</summary>
    private static float Center(IReadOnlyList<Vector3> points, int axis, float depth, float across, float shift)
    {
        // Each move can change which points are the outermost ones, so the result is refined.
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
