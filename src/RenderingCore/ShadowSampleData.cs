using System.Numerics;

namespace RenderingCore;

/// <summary>
/// Where shaders find a place in the map of shadows. It may hold several maps side by side, the first of which show what is
/// nearest, and show it most finely. The last shows all.
/// </summary>
public sealed class ShadowSampleData
{
    public const int MaxCascades = 4;

    /// <summary>From the world to each one's part of the map, 0 to 1.</summary>
    public Matrix4x4[] ShadowMatrices { get; } = new Matrix4x4[MaxCascades];

    /// <summary>What lies within is found there: centre and squared radius.</summary>
    public Vector4[] CascadeCullingSpheres { get; } = new Vector4[MaxCascades];

    /// <summary>The squared radius's reciprocal, and how far off its surface to look, so that none shades itself.</summary>
    public Vector4[] CascadeData { get; } = new Vector4[MaxCascades];
}
