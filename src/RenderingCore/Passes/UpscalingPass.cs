using System.Numerics;
using Engine.ThreeD;
using RenderingCore.Cameras;
using RenderingCore.FrameData;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Enlarges a picture that was drawn at a reduced size to the size in which it will be shown.</summary>
public sealed class UpscalingPass : IRenderPass
{
    private const float UsualSharpness = 0.92f;

    // Two targets that take turns: each is drawn from the other one.
    private static readonly string[] together = ["UpscalingTogether0", "UpscalingTogether1"];

    private readonly Material scale = new(ScreenShaders.ImageScaling), enlarge = new(ScreenShaders.EdgeAdaptiveUpsampling),
        sharpen = new(ScreenShaders.Sharpening);
    private readonly Material gather = new(ScreenShaders.TemporalUpsampling);
    private (ZRPCamera? Camera, RenderTarget? Picture, Matrix4x4 ToClip) before;
    private int number;

    public RenderPassType GetPassType() => RenderPassType.Upscaling;

    /// <summary>Whether the picture is combined from several previous ones, each of which must be shifted a little.</summary>
    internal static bool LooksBack(CameraFrame frame) =>
        frame is { Persistent: not null, ZrpCamera.upscaling.mode: UpscalingMode.FSR2 }
            && frame.RenderResolution != frame.PresentationResolution;

    /// <summary>The number of shifted pictures after which all positions between the pixels have been covered.</summary>
    internal static int PhasesOf(CameraFrame frame)
    {
        var ratio = (float)frame.PresentationResolution.Width / frame.RenderResolution.Width;
        return Math.Max((int)(8 * ratio * ratio), 1);
    }

    public bool IsEnabledAndSupported(CameraFrame frame) =>
        frame.ZrpCamera.upscaling.mode != UpscalingMode.None && frame.RenderResolution != frame.PresentationResolution;

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var settings = frame.ZrpCamera.upscaling;
        var picture = frame.Results.ResultColorBuffer!;
        var result = frame.TakePresented("UpscalingResult");
        if (LooksBack(frame)) Sharpen(PutTogether(frame, picture), settings.fsrOverrideSharpness ? settings.fsrOverrideSharpnessValue : 0);
        else if (settings.mode is UpscalingMode.FSR or UpscalingMode.FSR2)
        {
            var worker = frame.TakePresented("UpscalingWorker");
            Painter.Into(worker);
            Painter.Cover(enlarge, picture);
            Sharpen(worker, settings.fsrOverrideSharpnessValue <= 0 ? 0
                : settings.fsrOverrideSharpness ? settings.fsrOverrideSharpnessValue
                : UsualSharpness);
        }
        else
        {
            scale.Set("_Mode", (float)settings.imageScalingMode);
            Painter.Into(result);
            Painter.Cover(scale, picture);
        }
        return new() { ResultColorBuffer = result };

        void Sharpen(RenderTarget blurred, float sharpness)
        {
            sharpen.Set("_Sharpness", sharpness);
            Painter.Into(result);
            Painter.Cover(sharpen, blurred);
        }
    }

    private RenderTarget PutTogether(CameraFrame frame, RenderTarget picture)
    {
        var toClip = frame.View * frame.Camera.Projection;
        Matrix4x4.Invert(toClip, out var back);
        var isKnown = before.Camera == frame.ZrpCamera && before.Picture is { IsGone: false } known
            && (known.Width, known.Height) == frame.PresentationResolution;
        var next = frame.TakePresented(together[number++ % 2]);
        gather.Set("_Before", isKnown ? before.Picture : null);
        gather.Set("_DepthTex", frame.Persistent!.DepthBuffer);
        gather.Set("_ToBefore", back * before.ToClip);
        gather.Set("_Jitter", new Vector4(frame.Jitter, isKnown ? 1 : 0, number % 64));
        Painter.Into(next);
        Painter.Cover(gather, picture);
        before = (frame.ZrpCamera, next, toClip);
        return next;
    }
}

public static class UpscalingUtility
{
    /// <summary>Returns the scale at which the camera is drawn, relative to the screen's width and height.</summary>
    public static float GetRenderScaleForCamera(ZRPCamera? zrpCamera) => zrpCamera is null ? 1
        : zrpCamera.rendering.renderScale
            / (zrpCamera.upscaling.mode is UpscalingMode.FSR or UpscalingMode.FSR2 ? DivisorOf(zrpCamera.upscaling.quality) : 1);

    private static float DivisorOf(UpscalingQuality quality) => quality switch
    {
        UpscalingQuality.UltraQuality => 1.3f,
        UpscalingQuality.Quality => 1.5f,
        UpscalingQuality.Balanced => 1.7f,
        UpscalingQuality.Performance => 2,
        UpscalingQuality.UltraPerformance => 3,
        _ => 1,
    };
}
