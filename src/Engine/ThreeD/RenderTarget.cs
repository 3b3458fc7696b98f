using Engine.Devices;
using Engine.Graphics;
using Engine.Layout;
using Engine.Pictures;
using Engine.Time;
using Silk.NET.OpenGL;
using SkiaSharp;
using Texture = Engine.Pictures.Texture;

namespace Engine.ThreeD;

/// <summary>The content of a target's pixels.</summary>
public enum TargetKind
{
    /// <summary>Four bytes, stored as they are written.</summary>
    Color,
    /// <summary>32 bits of depth.</summary>
    Depth,
    /// <summary>Depth for comparisons in shaders.</summary>
    Shadow,
    Float,
    TwoBytes,
}

/// <summary>
/// A texture that cameras draw into; the user interface shows it without copying it. Its memory is allocated at first use.
/// </summary>
public sealed class RenderTarget : AnyTexture
{
    private int width, height;
    private GpuThing? onCard;
    private SKImage? image;
    private GRBackendTexture? forSkia;
    private SKSurface? surface;
    private RenderTarget? depth;

    public RenderTarget(int width, int height, TargetKind kind = TargetKind.Color)
    {
        Kind = kind;
        IsSmooth = kind is TargetKind.Color or TargetKind.Shadow;
        Resize(width, height);
    }

    public TargetKind Kind { get; }
    public override int Width => width;
    public override int Height => height;

    /// <summary>The depth buffer that belongs to this colour target, created on first access.</summary>
    public RenderTarget Depth => depth ??= new(width, height, TargetKind.Depth) { Name = Name + " depth" };

    /// <summary>Changes the size; the content is lost.</summary>
    public void Resize(int newWidth, int newHeight)
    {
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(newWidth);
        ArgumentOutOfRangeException.ThrowIfNegativeOrZero(newHeight);
        ArgumentOutOfRangeException.ThrowIfGreaterThan(Math.Max(newWidth, newHeight), Texture.LongestSide);
        if ((newWidth, newHeight) == (width, height)) return;
        GiveBack();
        (width, height) = (newWidth, newHeight);
        depth?.Resize(newWidth, newHeight);
    }

    /// <summary>Frees the memory; drawing into the target allocates it again.</summary>
    public void GiveBack()
    {
        onCard?.Dispose();
        onCard = null;
        surface = null;
        image = null;
        forSkia = null;
        depth?.GiveBack();
    }

    /// <summary>Draws only the screen's canvases, scaled to the target, on a transparent ground.</summary>
    public void TakeCanvases()
    {
        var canvas = Surface.Canvas;
        canvas.Clear(SKColors.Transparent);
        canvas.Save();
        canvas.Scale(Width / Device.Pixels.X, Height / Device.Pixels.Y);
        Guard.Run(Canvases.DrawAll, canvas);
        canvas.RestoreToCount(1);
        Surface.Flush();
    }

    /// <summary>Copies a part of the target, starting at its lower left corner, to the lower left corner of the texture.</summary>
    public unsafe void ReadInto(Texture texture, int left = 0, int low = 0)
    {
        if (Kind != TargetKind.Color) throw new InvalidOperationException($"{this} holds no colours.");
        var (wide, high) = (Math.Min(texture.Width, width - left), Math.Min(texture.Height, height - low));
        if (wide <= 0 || high <= 0) return;
        Gpu.Skia.Flush();
        var part = new Pixel[wide * high];
        fixed (Pixel* start = part)
            Gpu.Gl.GetTextureSubImage(GpuName, 0, left, low, 0, (uint)wide, (uint)high, 1, PixelFormat.Rgba, PixelType.UnsignedByte,
                (uint)part.Length * 4, start);
        texture.Edit(pixels =>
        {
            for (var y = 0; y < high; y++) part.AsSpan(y * wide, wide).CopyTo(pixels.AsSpan(y * texture.Width));
        });
    }

    public Texture ToTexture()
    {
        var texture = new Texture(width, height) { Name = Name };
        ReadInto(texture);
        return texture;
    }

    /// <summary>Copies another target of the same kind and size. Without a window, there is none.</summary>
    public void CopyFrom(RenderTarget other)
    {
        if (!Gpu.IsThere) return;
        Gpu.Gl.CopyImageSubData(other.GpuName, CopyImageSubDataTarget.Texture2D, 0, 0, 0, 0,
            GpuName, CopyImageSubDataTarget.Texture2D, 0, 0, 0, 0, (uint)width, (uint)height, 1);
    }

    internal override SKSamplingOptions Sampling => new(IsSmooth ? SKFilterMode.Linear : SKFilterMode.Nearest);

    internal override SKImage? Image
    {
        get
        {
            if (IsGone || Kind != TargetKind.Color || !Gpu.IsThere) return null;
            var shown = ForSkia; // read first, because it drops an image that belonged to an earlier window
            return image ??= onCard!.With(SKImage.FromTexture(Gpu.Skia, shown, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888,
                SKAlphaType.Premul));
        }
    }

    /// <summary>The surface with which the user interface is drawn into the target.</summary>
    internal SKSurface Surface
    {
        get
        {
            var shown = ForSkia;
            return surface ??= onCard!.With(SKSurface.Create(Gpu.Skia, shown, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888));
        }
    }

    internal override uint GpuName
    {
        get
        {
            if (onCard is { IsThere: true }) return onCard.Name;
            ObjectDisposedException.ThrowIf(IsGone, this);
            (surface, image, forSkia) = (null, null, null);
            var gl = Gpu.Gl;
            onCard = Gpu.Keep(GpuKind.Texture, gl.CreateTexture(TextureTarget.Texture2D));
            gl.TextureStorage2D(onCard.Name, 1, Kind switch
            {
                TargetKind.Color => SizedInternalFormat.Rgba8,
                TargetKind.Float => SizedInternalFormat.R32f,
                TargetKind.TwoBytes => SizedInternalFormat.RG8,
                _ => SizedInternalFormat.DepthComponent32f,
            }, (uint)width, (uint)height);
            return onCard.Name;
        }
    }

    private GRBackendTexture ForSkia
    {
        get
        {
            var info = new GRGlTextureInfo((uint)TextureTarget.Texture2D, GpuName, (uint)SizedInternalFormat.Rgba8);
            return forSkia ??= onCard!.With(new GRBackendTexture(width, height, false, info));
        }
    }

    private protected override void Release()
    {
        GiveBack();
        depth?.Dispose();
    }
}
