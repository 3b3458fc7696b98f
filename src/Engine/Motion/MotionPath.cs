/*
 * Turns a part from 0 to 1 into a position on a path that runs from a given start through the
 * points. Each leg between neighbouring points takes an equal share of the part, whatever its
 * length.
 */
using System.Numerics;
using Engine.Maths;

namespace Engine.Motion;

/// <summary>Points to pass, connected by straight lines or a smooth curve. The path starts at the position of the moved object.</summary>
public sealed class MotionPath(IReadOnlyList<Vector3> points, bool isSmooth = true)
{
    public IReadOnlyList<Vector3> Points => points;

    public Vector3 At(Vector3 start, float part)
    {
        if (points.Count == 0) return start;
        var whole = Math.Clamp(part, 0, 1) * points.Count;
        // The cap keeps part 1 on the last leg: with 4 points, leg is 3 and t is 1.
        var leg = Math.Min((int)whole, points.Count - 1);
        var t = whole - leg;
        var (a, b) = (Point(start, leg), Point(start, leg + 1));
        if (!isSmooth) return Vector3.Lerp(a, b, t);
        var (before, after) = (Point(start, leg - 1), Point(start, leg + 2));
        // A Catmull-Rom curve, which passes through a at t 0 and b at t 1.
        return 0.5f * (2 * a + (b - before) * t + (2 * before - 5 * a + 4 * b - after) * (t * t)
            + (3 * a - before - 3 * b + after) * (t * t * t));
    }

    public Vector3 Direction(Vector3 start, float part) =>
        Near.Unit(At(start, Math.Min(1, part + 0.001f)) - At(start, Math.Min(1, part + 0.001f) - 0.001f));

    /// <summary>
    /// Indices beyond either end repeat the end point, which gives the curve its missing
    /// neighbours.
    /// </summary>
    private Vector3 Point(Vector3 start, int index) => index <= 0 ? start : points[Math.Min(index, points.Count) - 1];
}
