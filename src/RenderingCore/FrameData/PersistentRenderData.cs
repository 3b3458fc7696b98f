using Engine.ThreeD;
using RenderingCore.Cameras;

namespace RenderingCore.FrameData;

/// <summary>The data of the step's camera that are kept between frames.</summary>
public sealed class PersistentRenderData : IDisposable
{
    private readonly RenderTarget[] means = [new(1, 1) { Name = "PersistentMean0" }, new(1, 1) { Name = "PersistentMean1" }];
    private int newest;

    public RenderTarget ColorBuffer { get; } = new(1, 1) { Name = "PersistentColor" };

    /// <summary>The marks of the bricks; the outline runs between different marks.</summary>
    public RenderTarget MarkTex { get; } = new(1, 1) { Name = "PersistentMarkTex" };
    public RenderTarget DepthBuffer { get; } = new(1, 1, TargetKind.Depth) { Name = "PersistentMainDepth" };
    public RenderTarget? ShadowMap { get; private set; }
    public ShadowSampleData ShadowSampleData { get; } = new();
    public (int Width, int Height) RenderResolution { get; private set; }

    /// <summary>The finished picture, while it is valid. Its opacity contains the outline's coverage of each pixel.</summary>
    public RenderTarget? Kept { get; set; }

    /// <summary>The camera and the view that <see cref="Kept"/> shows.</summary>
    internal (ZRPCamera? Camera, int Changes) View { get; set; }

    /// <summary>The number of pictures in <see cref="Mean"/>.</summary>
    public int GatheredPictures { get; private set; }
    public RenderTarget Mean => means[newest];

    /// <summary>Adapts the targets to the resolution. Returns true if it has changed, in which case the kept pictures are lost.</summary>
    public bool CreateOrUpdate((int Width, int Height) resolution)
    {
        if (resolution == RenderResolution) return false;
        foreach (var target in (ReadOnlySpan<RenderTarget>)[ColorBuffer, MarkTex, DepthBuffer, .. means])
            target.Resize(resolution.Width, resolution.Height);
        RenderResolution = resolution;
        Forget();
        return true;
    }

    /// <summary>Returns the square target for shadows.</summary>
    public RenderTarget TakeShadowMap(int size)
    {
        ShadowMap ??= new(size, size, TargetKind.Shadow) { Name = "PersistentShadowMap" };
        ShadowMap.Resize(size, size);
        return ShadowMap;
    }

    /// <summary>Discards the kept pictures, because the view has changed.</summary>
    public void Forget() => (Kept, GatheredPictures) = (null, 0);

    /// <summary>Returns the target for the next mean.</summary>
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
