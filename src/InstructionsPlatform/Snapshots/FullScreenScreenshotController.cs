using Engine.Devices;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Utilities;
using RenderingCore.Cameras;

namespace InstructionsPlatform.Snapshots;

/// <summary>Captures the user interface of the whole screen without the pictures of the cameras behind it.</summary>
public sealed class FullScreenScreenshotController : SnapshotController, IDisposable
{
    private readonly RenderTarget picture;

    public FullScreenScreenshotController(ZRPCamera hostCamera, Camera? refCamera) : base(hostCamera, refCamera)
    {
        var (width, height) = Size;
        Config.TargetTexture = picture = new(width, height) { Name = nameof(FullScreenScreenshotController) };
        Config.TargetTextureSize = (width, height);
    }

    private static (int Width, int Height) Size => ((int)Device.Pixels.X, (int)Device.Pixels.Y);

    public RenderTarget GetRenderTexture() => picture;

    /// <summary>Saves the user interface at the end of the current frame as PNG.</summary>
    public async Task CaptureUiScreenshot(string filePath)
    {
        await Frames.Next();
        picture.Resize(Size.Width, Size.Height); // the screen's size may have changed
        picture.TakeCanvases();
        picture.SaveAsPNG(filePath);
    }

    public void Dispose() => picture.Dispose();
}
