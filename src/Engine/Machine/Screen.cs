using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.ThreeD;
using Engine.Time;
using SkiaSharp;

namespace Engine.Machine;

/// <summary>
/// The picture on the device's screen: cameras draw into it, then canvases. It may have more or fewer pixels than the device reports, so
/// that it is sharp at the size in which the window shows it.
/// </summary>
internal sealed class Screen(int width, int height) : IDisposable
{
    private readonly RenderTarget target = new(width, height) { Name = "Screen" };

    public int Width => target.Width;
    public int Height => target.Height;

    /// <summary>The last frame, without copying it.</summary>
    public SKImage Picture => target.Image!;

    /// <summary>Whether a frame has been drawn.</summary>
    public bool HasFrame { get; private set; }

    public void Draw()
    {
        HasFrame = true;
        var canvas = target.Surface.Canvas;
        canvas.Clear(SKColors.Black);
        Pipeline.DrawFrame(target);
        // Cameras set values that ask for another frame, which would look the same. Only requests by canvases count.
        Redraw.Done();
        canvas.Save();
        canvas.Scale(Width / Device.Pixels.X, Height / Device.Pixels.Y);
        Guard.Run(Canvases.DrawAll, canvas);
        canvas.RestoreToCount(1);
        target.Surface.Flush();
    }

    /// <summary>Copies the last frame.</summary>
    public RenderTarget Copy()
    {
        var copy = new RenderTarget(Width, Height) { Name = "Last frame" };
        copy.CopyFrom(target);
        return copy;
    }

    public byte[] ToPng()
    {
        using var copy = target.Surface.Snapshot();
        using var data = copy.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    public void Dispose() => target.Dispose();
}
