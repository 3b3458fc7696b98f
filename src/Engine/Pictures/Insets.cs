namespace Engine.Pictures;

/// <summary>Distances from the four edges.</summary>
public readonly record struct Insets(float Left, float Bottom, float Right, float Top)
{
    public static implicit operator Insets(float all) => new(all, all, all, all);
}
