using System.Numerics;

namespace RenderingCore.FrameData;

/// <summary>
/// The parameters with which shaders read the shadow map. It may contain several cascades side by side: the first ones show the nearest
/// area in the finest detail, the last one shows everything.
/// </summary>
public sealed class ShadowSampleData
{
    public const int MaxCascades = 4;

    /// <summary>For each cascade, the matrix from the world to its part of the shadow map, from 0 to 1.</summary>
    public Matrix4x4[] ShadowMatrices { get; } = new Matrix4x4[MaxCascades];

    /// <summary>For each cascade, the sphere that it covers: centre and squared radius.</summary>
    public Vector4[] CascadeCullingSpheres { get; } = new Vector4[MaxCascades];

    /// <summary>
    /// For each cascade, the reciprocal of the squared radius, and the offset from a surface that keeps it from shading itself.
    /// </summary>
    public Vector4[] CascadeData { get; } = new Vector4[MaxCascades];
}
