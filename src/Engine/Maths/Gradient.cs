namespace Engine.Maths;

/// <summary>Colours along a line from 0 to 1, interpolated between their keys or constant up to the next one.</summary>
public sealed class Gradient(params Gradient.Key[] keys)
{
    public readonly record struct Key(float At, Color Color);

    private readonly Key[] keys = [.. keys.OrderBy(key => key.At)];

    public IReadOnlyList<Key> Keys => keys;

    /// <summary>Whether each colour is constant up to its key, instead of blending into the next.</summary>
    public bool IsStepped { get; init; }

    public Color this[float at]
    {
        get
        {
            if (keys.Length == 0) return Color.White;
            var next = Array.FindIndex(keys, key => key.At >= at);
            if (next < 0) return keys[^1].Color;
            if (next == 0 || IsStepped) return keys[next].Color;
            var (low, high) = (keys[next - 1], keys[next]);
            return Color.Blend(low.Color, high.Color, (at - low.At) / (high.At - low.At));
        }
    }
}
