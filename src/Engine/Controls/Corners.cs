namespace Engine.Controls;

/// <summary>The radius of each corner; one number stands for all four.</summary>
public readonly record struct Corners(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    /// <summary>Half the height, whatever it is; makes a square a circle.</summary>
    public static readonly Corners Pill = float.PositiveInfinity;

    public static Corners Top(float radius) => new(radius, radius, 0, 0);
    public static Corners Bottom(float radius) => new(0, 0, radius, radius);

    public bool AreAlike => TopLeft == TopRight && TopLeft == BottomRight && TopLeft == BottomLeft;

    public static implicit operator Corners(float all) => new(all, all, all, all);
}
