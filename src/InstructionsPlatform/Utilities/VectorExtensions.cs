using System.Numerics;

namespace InstructionsPlatform.Utilities;

public static class VectorExtensions
{
    public static bool EqualsWithTolerance(this Vector2 one, Vector2 other, float tolerance) =>
        MathF.Abs(one.X - other.X) < tolerance && MathF.Abs(one.Y - other.Y) < tolerance;

    /// <summary>Halves go to the even neighbour.</summary>
    public static Vector3 Round(this Vector3 vector, int decimalPlaces)
    {
        var factor = MathF.Pow(10, Math.Max(0, decimalPlaces));
        return new Vector3(MathF.Round(vector.X * factor), MathF.Round(vector.Y * factor), MathF.Round(vector.Z * factor)) / factor;
    }
}

/// <summary>Takes rotations for the same that differ by less than can be seen, and those written with all signs turned.</summary>
public sealed class ToleranceQuaternionEqualityComparer(float tolerance) : IEqualityComparer<Quaternion>
{
    public bool Equals(Quaternion a, Quaternion b) => MathF.Abs(Quaternion.Dot(a, b)) >= 1 - tolerance;

    /// <summary>The same for all: neighbours must meet.</summary>
    public int GetHashCode(Quaternion rotation) => 0;
}
