using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Materials.Shaders;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>
/// Ends a picture: draws the outline, refines a still view, keeps the result, and brings it to the camera's target. Of a
/// kept picture it does the last alone.
/// </summary>
public sealed class FinalRenderPass : IRenderPass
{
    /// <summary>To each side.</summary>
    private const int MostTaps = 24;

    private static readonly int stickers = Layers.Mask(RenderConstants.STICKER_OPAQUE_SELECTION_LAYER);

    private readonly Material outline = new(ScreenShaders.Outline), gather = new(ScreenShaders.Gather), final = new(ScreenShaders.Final), blur = new(ScreenShaders.Blur);

    public RenderPassType GetPassType() => RenderPassType.Final;
    public bool IsEnabledAndSupported(CameraFrame frame) => true;

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var camera = frame.ZrpCamera;
        var hasOutline = camera.EnableOutline && camera.CameraType != ZRPCameraType.SimpleBypassCamera && frame.Persistent is not null;
        var picture = frame.IsReused ? frame.Persistent!.Kept! : Finish(frame, hasOutline);
        var isBlurred = camera is { EnableFinalBlur: true, FinalBlurSize: >= 1 };

        // The outline would be smeared over the whole picture.
        final.Keywords["_WITH_OUTLINE"] = hasOutline && !isBlurred;
        final.Keywords["_WITHOUT_OUTLINE"] = hasOutline && isBlurred;
        final.Keywords["_SMOOTH_EDGES"] = !frame.IsReused && frame.Sample is null;
        final.Set("_OutlineColor", camera.GetOutlineColor());
        final.Set("_TexelSize", Vector2.One / picture.Size);
        if (isBlurred)
        {
            var sharp = frame.Take("FinalBlur1");
            Painter.Into(sharp, sharp.Depth);
            Painter.Cover(final, picture);
            DrawOrdinaryThings(frame);
            Blur(frame, sharp);
        }
        else
        {
            frame.IntoCameraTarget();
            Painter.Cover(final, picture);
            if (camera.IsDebugVisualizationEnabled && camera.GetDebugVisualizationMaterial() is { } debug)
            {
                camera.SetupDebugVisualizationData();
                Painter.Cover(debug, picture);
            }
            DrawOrdinaryThings(frame);
        }
        return new() { ResultColorBuffer = picture };
    }

    private RenderTarget Finish(CameraFrame frame, bool hasOutline)
    {
        var picture = frame.Results.ResultColorBuffer!;
        if (hasOutline) picture = DrawOutline(frame, picture);
        if (frame.Persistent is not { } persistent) return picture;
        if (frame.Sample is { } number)
        {
            gather.Set("_Before", persistent.Mean);
            gather.Set("_Number", number);
            var mean = persistent.NextMean();
            Painter.Into(mean);
            Painter.Cover(gather, picture);
            return persistent.Kept = mean;
        }
        if (!frame.ZrpCamera.ShouldCacheCurrentResults) return picture;
        if (picture != persistent.ColorBuffer) Painter.Copy(picture, persistent.ColorBuffer);
        return persistent.Kept = persistent.ColorBuffer;
    }

    private RenderTarget DrawOutline(CameraFrame frame, RenderTarget picture)
    {
        var marks = frame.Persistent!.MarkTex;
        Painter.Into(marks, frame.Persistent.DepthBuffer);
        frame.Draw(DrawFilter.Opaque(BrickShaders.StickerFill, stickers));
        var factor = picture.Height / frame.Camera.PixelSize.Y;
        outline.Set("_MarkTex", marks);
        outline.Set("_HalfWidth", MathF.Max(frame.ZrpCamera.GetOutlineThickness(), 2) * factor);
        var with = picture.Height == frame.RenderResolution.Height ? frame.Take("Outline") : frame.TakePresented("Outline");
        Painter.Into(with);
        Painter.Cover(outline, picture);
        return with;
    }

    private static void DrawOrdinaryThings(CameraFrame frame)
    {
        if (!frame.ZrpCamera.RenderNonOverlayUI) return;
        if (frame.ZrpCamera.ClearDepthBeforeDefaultAndNonOverlay) Painter.Clear(null);
        Painter.See(frame.View, frame.Camera.Projection);
        frame.Draw(DrawFilter.Opaque(ZRPConstants.DefaultPassName));
        frame.Draw(DrawFilter.SeeThrough(ZRPConstants.DefaultPassName));
    }

    private void Blur(CameraFrame frame, RenderTarget sharp)
    {
        var (size, half) = (frame.ZrpCamera.FinalBlurSize, frame.Take("FinalBlur2", divisor: 2));
        blur.Set("_Taps", Math.Clamp(MathF.Ceiling(size), 4, MostTaps));
        blur.Set("_BlurOffset", new Vector2(size / (frame.Camera.PixelSize.X * 0.5f), 0));
        Painter.Into(half);
        Painter.Cover(blur, sharp);
        blur.Set("_BlurOffset", new Vector2(0, size / (frame.Camera.PixelSize.Y * 0.5f)));
        frame.IntoCameraTarget();
        Painter.Cover(blur, half);
    }
}
