using System.Numerics;
using Engine.Maths;

namespace Foundation.Numbers;

public static class MathExtensions
{
    /// <summary>Whether two numbers differ by at most <paramref name="epsilon"/>.</summary>
    public static bool Equals(float a, float b, float epsilon) => MathF.Abs(a - b) <= epsilon;

    /// <summary>Clamps the size to 0 to 1; the corner stays.</summary>
    public static (Vector2 Low, Vector2 Size) Clamp01(this (Vector2 Low, Vector2 Size) rect) =>
        (rect.Low, Vector2.Clamp(rect.Size, Vector2.Zero, Vector2.One));

    /// <summary>Whether any component is NaN.</summary>
    public static bool IsNaN(this Vector3 value) => float.IsNaN(value.X) || float.IsNaN(value.Y) || float.IsNaN(value.Z);

    /// <summary>Swaps x and y.</summary>
    public static Vector2 Flip(this Vector2 value) => new(value.Y, value.X);
}

public static class EnumExtensions
{
    /// <summary>Returns a random member of the enum, all with the same probability.</summary>
    public static T RandomEnum<T>() where T : struct, Enum => Chance.OneOf(Enum.GetValues<T>());
}
