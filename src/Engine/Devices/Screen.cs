using System.Numerics;
using Engine.Layout;
using Engine.Time;
using Silk.NET.OpenGL;
using SkiaSharp;

namespace Engine.Devices;

/// <summary>
/// The picture on the device's glass: cameras draw into it, then canvases. It may have more or fewer pixels than the
/// device says, so that it is sharp at the size in which the window shows it.
/// </summary>
internal sealed class Screen : IDisposable
{
    public const uint Rgba8 = (uint)SizedInternalFormat.Rgba8;

    private readonly GL gl = Gpu.Gl;
    private readonly uint frame;
    private readonly uint color;
    private readonly uint depth;
    private readonly GRBackendRenderTarget target;
    private readonly GRBackendTexture texture;
    private readonly SKSurface surface;

    public Screen(int width, int height)
    {
        (Width, Height) = (width, height);
        color = gl.CreateTexture(TextureTarget.Texture2D);
        gl.TextureStorage2D(color, 1, SizedInternalFormat.Rgba8, (uint)width, (uint)height);
        depth = gl.CreateRenderbuffer();
        gl.NamedRenderbufferStorage(depth, InternalFormat.Depth24Stencil8, (uint)width, (uint)height);
        frame = gl.CreateFramebuffer();
        gl.NamedFramebufferTexture(frame, FramebufferAttachment.ColorAttachment0, color, 0);
        gl.NamedFramebufferRenderbuffer(frame, FramebufferAttachment.DepthStencilAttachment, RenderbufferTarget.Renderbuffer, depth);
        Gpu.BackToSkia();

        target = new(width, height, 0, 8, new GRGlFramebufferInfo(frame, Rgba8));
        surface = SKSurface.Create(Gpu.Skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        texture = new(width, height, false, new GRGlTextureInfo((uint)TextureTarget.Texture2D, color, Rgba8));
        Picture = SKImage.FromTexture(Gpu.Skia, texture, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888, SKAlphaType.Premul);
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>What was drawn last, without a copy.</summary>
    public SKImage Picture { get; }

    public void Draw()
    {
        var canvas = surface.Canvas;
        canvas.Clear(SKColors.Black);
        canvas.Save();
        canvas.Scale(Width / Device.Pixels.X, Height / Device.Pixels.Y);
        Guard.Run(Canvases.DrawAll, canvas);
        canvas.RestoreToCount(1);
        surface.Flush();
    }

    public byte[] ToPng()
    {
        using var copy = surface.Snapshot();
        using var data = copy.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Dispose()
    {
        Picture.Dispose();
        texture.Dispose();
        surface.Dispose();
        target.Dispose();
        gl.DeleteFramebuffer(frame);
        gl.DeleteRenderbuffer(depth);
        gl.DeleteTexture(color);
    }
}
