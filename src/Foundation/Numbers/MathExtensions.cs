using System.Numerics;
using Engine.Maths;

namespace Foundation.Numbers;

public static class MathExtensions
{
    /// <summary>Whether they are no further apart than that.</summary>
    public static bool Equals(float a, float b, float epsilon) => MathF.Abs(a - b) <= epsilon;

    /// <summary>Keeps the corner and brings the size between 0 and 1.</summary>
    public static (Vector2 Low, Vector2 Size) Clamp01(this (Vector2 Low, Vector2 Size) rect) => (rect.Low, Vector2.Clamp(rect.Size, Vector2.Zero, Vector2.One));

    /// <summary>Whether any of its parts is no number.</summary>
    public static bool IsNaN(this Vector3 value) => float.IsNaN(value.X) || float.IsNaN(value.Y) || float.IsNaN(value.Z);

    /// <summary>With its numbers changed over.</summary>
    public static Vector2 Flip(this Vector2 value) => new(value.Y, value.X);
}

public static class EnumExtensions
{
    /// <summary>Any of the declared values, each as likely as the others.</summary>
    public static T RandomEnum<T>() where T : struct, Enum => Chance.OneOf(Enum.GetValues<T>());
}
