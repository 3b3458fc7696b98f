using System.Numerics;

namespace InstructionsPlatform.Utilities;

public static class VectorExtensions
{
    public static bool EqualsWithTolerance(this Vector2 one, Vector2 other, float tolerance) =>
        MathF.Abs(one.X - other.X) < tolerance && MathF.Abs(one.Y - other.Y) < tolerance;

    /// <summary>Rounds each component; halves are rounded to the even neighbour.</summary>
    public static Vector3 Round(this Vector3 vector, int decimalPlaces)
    {
        var factor = MathF.Pow(10, Math.Max(0, decimalPlaces));
        return new Vector3(MathF.Round(vector.X * factor), MathF.Round(vector.Y * factor), MathF.Round(vector.Z * factor)) / factor;
    }
}

/// <summary>
/// Compares rotations with a tolerance. Quaternions with all signs inverted are equal, because they describe the same rotation.
/// </summary>
public sealed class ToleranceQuaternionEqualityComparer(float tolerance) : IEqualityComparer<Quaternion>
{
    public bool Equals(Quaternion a, Quaternion b) => MathF.Abs(Quaternion.Dot(a, b)) >= 1 - tolerance;

    /// <summary>All rotations have the same hash code, because similar ones must be compared with each other.</summary>
    public int GetHashCode(Quaternion rotation) => 0;
}
