using Engine.ThreeD;
using RenderingCore.Cameras;

namespace RenderingCore;

/// <summary>What the step's camera keeps from one frame to the next.</summary>
public sealed class PersistentRenderData : IDisposable
{
    private readonly RenderTarget[] means = [new(1, 1) { Name = "PersistentMean0" }, new(1, 1) { Name = "PersistentMean1" }];
    private int newest;

    public RenderTarget ColorBuffer { get; } = new(1, 1) { Name = "PersistentColor" };

    /// <summary>The marks between which the outline runs.</summary>
    public RenderTarget MarkTex { get; } = new(1, 1) { Name = "PersistentMarkTex" };
    public RenderTarget DepthBuffer { get; } = new(1, 1, TargetKind.Depth) { Name = "PersistentMainDepth" };
    public RenderTarget? ShadowMap { get; private set; }
    public ShadowSampleData ShadowSampleData { get; } = new();
    public (int Width, int Height) RenderResolution { get; private set; }

    /// <summary>The finished picture, for as long as it holds; the outline's share of each pixel is in its opacity.</summary>
    public RenderTarget? Kept { get; set; }

    /// <summary>What it shows: whose view, and which one.</summary>
    internal (ZRPCamera? Camera, int Changes) View { get; set; }

    /// <summary>From how many pictures the mean is.</summary>
    public int GatheredPictures { get; private set; }
    public RenderTarget Mean => means[newest];

    /// <summary>True if the pictures have another size now, and so are lost.</summary>
    public bool CreateOrUpdate((int Width, int Height) resolution)
    {
        if (resolution == RenderResolution) return false;
        foreach (var target in (ReadOnlySpan<RenderTarget>)[ColorBuffer, MarkTex, DepthBuffer, .. means]) target.Resize(resolution.Width, resolution.Height);
        RenderResolution = resolution;
        Forget();
        return true;
    }

    /// <summary>A square for shadows.</summary>
    public RenderTarget TakeShadowMap(int size)
    {
        ShadowMap ??= new(size, size, TargetKind.Shadow) { Name = "PersistentShadowMap" };
        ShadowMap.Resize(size, size);
        return ShadowMap;
    }

    /// <summary>The view has changed.</summary>
    public void Forget() => (Kept, GatheredPictures) = (null, 0);

    /// <summary>Where the next mean is to be drawn.</summary>
    public RenderTarget NextMean()
    {
        GatheredPictures++;
        return means[newest = 1 - newest];
    }

    public void Dispose()
    {
        ShadowMap?.Dispose();
        foreach (var target in (ReadOnlySpan<RenderTarget>)[ColorBuffer, MarkTex, DepthBuffer, .. means]) target.Dispose();
    }
}
