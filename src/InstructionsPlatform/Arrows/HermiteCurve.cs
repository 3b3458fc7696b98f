/*
 * Evaluates a cubic Hermite curve and measures its length by numerically integrating the size of
 * its derivative.
 */
using System.Numerics;

namespace InstructionsPlatform.Arrows;

/// <summary>A smooth curve between two points with given tangents.</summary>
public readonly record struct HermiteCurve(Vector3 From, Vector3 FromTangent, Vector3 To, Vector3 ToTangent)
{
    /// <summary>
    /// Nodes and weights of five-point Gauss-Legendre quadrature on −1 to 1; the weights add up to
    /// 2.
    /// </summary>
    private static readonly (float At, float Weight)[] gauss =
        [(0, 0.5688889f), (-0.5384693f, 0.47862867f), (0.5384693f, 0.47862867f), (-0.90617985f, 0.23692688f), (0.90617985f, 0.23692688f)];

    /// <param name="t">From 0 to 1.</param>
    public Vector3 At(float t)
    {
        var (square, cube) = (t * t, t * t * t);
        return (2 * cube - 3 * square + 1) * From + (cube - 2 * square + t) * FromTangent + (3 * square - 2 * cube) * To
            + (cube - square) * ToTangent;
    }

    public float Length()
    {
        var length = 0f;
        // Maps each node to 0 to 1, so that −0.538 becomes about 0.231. Half the sum is returned
        // because that interval is half as long.
        foreach (var (at, weight) in gauss) length += weight * SpeedAt((at + 1) / 2).Length();
        return length / 2;
    }

    private Vector3 SpeedAt(float t) =>
        FromTangent + t * (6 * (To - From) - 4 * FromTangent - 2 * ToTangent) + t * t * (6 * (From - To) + 3 * (FromTangent + ToTangent));
}
