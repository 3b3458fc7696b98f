using System.Numerics;
using SkiaSharp;

namespace Engine.Pictures;

public enum Wrap { Clamp, Repeat }

/// <summary>A picture that can be shown on a rectangle or a mesh: a texture, or a target that cameras draw into.</summary>
public abstract class AnyTexture : IMortal, IDisposable
{
    public string Name { get; set; } = "";
    public abstract int Width { get; }
    public abstract int Height { get; }
    public Vector2 Size => new(Width, Height);

    public Wrap WrapX { get; set; }
    public Wrap WrapY { get; set; }

    /// <summary>Whether neighbouring pixels are blended; if not, each one is a sharp square.</summary>
    public bool IsSmooth { get; set; } = true;

    public bool IsGone { get; private set; }

    internal virtual SKSamplingOptions Sampling => IsSmooth ? new(SKFilterMode.Linear, SKMipmapMode.Linear) : new(SKFilterMode.Nearest);

    /// <summary>The picture for the user interface; null if there is nothing to show.</summary>
    internal abstract SKImage? Image { get; }

    /// <summary>OpenGL's name of the texture, for meshes; the first row of pixels is the lowest.</summary>
    internal abstract uint GpuName { get; }

    public void Dispose()
    {
        if (IsGone) return;
        IsGone = true;
        Release();
    }

    public override string ToString() => Name.Length > 0 ? Name : GetType().Name;

    private protected abstract void Release();
}
