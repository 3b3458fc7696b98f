using System.Numerics;

namespace Engine.Maths;

/// <summary>Comparisons and operations that tolerate rounding errors.</summary>
public static class Near
{
    private const float SmallestSquare = 1e-10f;

    public static bool Equal(float a, float b) =>
        MathF.Abs(b - a) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);

    public static bool Equal(Vector2 a, Vector2 b) => (a - b).LengthSquared() < SmallestSquare;
    public static bool Equal(Vector3 a, Vector3 b) => (a - b).LengthSquared() < SmallestSquare;
    public static bool Equal(Vector4 a, Vector4 b) => (a - b).LengthSquared() < SmallestSquare;
    public static bool Equal(Color a, Color b) => Equal(a.AsVector, b.AsVector);

    public static bool Equal(in Matrix4x4 a, in Matrix4x4 b) =>
        Equal(a.X, b.X) && Equal(a.Y, b.Y) && Equal(a.Z, b.Z) && Equal(a.W, b.W);

    /// <summary>Compares rotations. A quaternion and its negative describe the same orientation, but do not count as equal.</summary>
    public static bool Equal(Quaternion a, Quaternion b) => Quaternion.Dot(a, b) > 0.999999f;

    /// <summary>Returns the vector normalised to length 1; zero if it is too short to have a direction.</summary>
    public static Vector3 Unit(Vector3 v)
    {
        var length = v.Length();
        return length > 1e-5f ? v / length : Vector3.Zero;
    }

    public static Vector2 Unit(Vector2 v)
    {
        var length = v.Length();
        return length > 1e-5f ? v / length : Vector2.Zero;
    }
}
