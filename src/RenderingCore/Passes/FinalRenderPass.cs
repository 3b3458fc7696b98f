using System.Numerics;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Shaders;
using RenderingCore.Cameras;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>
/// Completes a picture: draws the outline, averages the pictures of a still view, keeps the result, and copies it to the camera's target.
/// For a kept picture only the last step is done.
/// </summary>
public sealed class FinalRenderPass : IRenderPass
{
    /// <summary>The largest number of samples on each side of a pixel.</summary>
    private const int MostTaps = 24;

    private const float GoldenRatio = 0.618034f;

    /// <summary>The distance in pixels from an edge up to which its smoothing and the outline change the picture.</summary>
    private const float EdgeReach = 8;

    /// <summary>
    /// The layers in front of the whole model, which are not affected by ambient occlusion, transparent bricks or the outline.
    /// </summary>
    internal static readonly int OnTop = Layers.Mask(RenderConstants.TOP_LINE_LAYER, RenderConstants.TOP_BILLBOARD_LAYER);

    private static readonly int stickers = Layers.Mask(RenderConstants.STICKER_OPAQUE_SELECTION_LAYER);

    private readonly Material outline = new(ScreenShaders.Outline), gather = new(ScreenShaders.Gather), blur = new(ScreenShaders.Blur);
    private readonly Material final = new(ScreenShaders.Final), smooth = new(ScreenShaders.Final);

    public FinalRenderPass() => smooth.Keywords["_SMOOTH_EDGES"] = true;

    public RenderPassType GetPassType() => RenderPassType.Final;
    public bool IsEnabledAndSupported(CameraFrame frame) => true;

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var camera = frame.ZrpCamera;
        var hasOutline = camera.EnableOutline && camera.CameraType != ZRPCameraType.SimpleBypassCamera && frame.Persistent is not null;
        var picture = frame.IsReused ? frame.Persistent!.Kept! : Finish(frame, hasOutline);
        var isBlurred = camera is { EnableFinalBlur: true, FinalBlurSize: >= 1 };

        foreach (var material in (ReadOnlySpan<Material>)[final, smooth])
        {
            // The blur would smear the outline over the whole picture.
            material.Keywords["_WITH_OUTLINE"] = hasOutline && !isBlurred;
            material.Keywords["_WITHOUT_OUTLINE"] = hasOutline && isBlurred;
            material.Set("_OutlineColor", camera.GetOutlineColor());
            material.Set("_TexelSize", Vector2.One / picture.Size);
        }
        smooth.Keywords["_SOFT"] = frame.Persistent is not null;
        smooth.Keywords["_CONTOUR"] = camera.PictureGround.A > 0;
        smooth.Set("_Ground", camera.PictureGround);
        if (isBlurred)
        {
            var sharp = frame.Take("FinalBlur1");
            Painter.Into(sharp, sharp.Depth);
            Show(frame, picture);
            DrawOrdinaryThings(frame);
            Blur(frame, sharp);
        }
        else
        {
            frame.IntoCameraTarget();
            Show(frame, picture);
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
        if (hasOutline && !frame.Marked.IsEmpty) DrawOutline(frame, picture);
        if (frame.Persistent is not { } persistent) return picture;
        Painter.Into(picture);
        frame.Draw(DrawFilter.Opaque(BrickShaders.Lit, OnTop));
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

    private void DrawOutline(CameraFrame frame, RenderTarget picture)
    {
        var marks = frame.Persistent!.MarkTex;
        Painter.Into(marks, frame.Persistent.DepthBuffer);
        frame.Draw(DrawFilter.Opaque(BrickShaders.StickerFill, stickers));
        var halfWidth = frame.ZrpCamera.GetOutlineThickness() * picture.Height / frame.Camera.PixelSize.Y;
        // The outline ends between whole pixels. The pictures of a still view take turns, so that their mean has the exact width.
        if (frame.Sample is { } number) halfWidth += (number + 0.5f) * GoldenRatio % 1 - 0.5f;
        halfWidth = MathF.Max(halfWidth, 0.5f);
        outline.Set("_MarkTex", marks);
        outline.Set("_HalfWidth", halfWidth);
        Painter.Into(picture);
        frame.Marked.GrownBy(new Vector2(halfWidth + 1) / picture.Size).Cover(outline);
    }

    /// <summary>Smooths edges only where there are objects, and only in a moving picture; a still one is smooth already.</summary>
    private void Show(CameraFrame frame, RenderTarget picture)
    {
        var uneven = frame.IsReused || frame.Sample is not null
            ? ScreenPart.Nothing
            : frame.Drawn.With(frame.Marked).GrownBy(frame.Pixels(EdgeReach));
        uneven.CoverRest(final, picture);
        uneven.Cover(smooth, picture);
        Painter.Within(Vector2.Zero, Vector2.One);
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
