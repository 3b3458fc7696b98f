using Engine.ThreeD;
using Foundation.Logging;
using RenderingCore.Cameras;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Makes a picture that was drawn small as large as it will be shown.</summary>
public sealed class UpscalingPass : IRenderPass
{
    private const float UsualSharpness = 0.92f;

    private readonly Material scale = new(ScreenShaders.ImageScaling), enlarge = new(ScreenShaders.EdgeAdaptiveUpsampling), sharpen = new(ScreenShaders.Sharpening);
    private UpscalingMode previous = UpscalingMode.None;

    public RenderPassType GetPassType() => RenderPassType.Upscaling;

    /// <summary>The upscaler that looks at earlier frames too needs motion vectors and a program of its own, which nobody here has.</summary>
    public static bool IsSupported(UpscalingMode mode) => mode != UpscalingMode.FSR2;

    public bool IsEnabledAndSupported(CameraFrame frame)
    {
        var mode = frame.ZrpCamera.upscaling.mode;
        if (mode != previous && !IsSupported(mode)) ZEKOLogger.LogWarning("RenderingCore", $"The upscaling mode {mode} is not supported on this device.");
        previous = mode;
        return mode != UpscalingMode.None && IsSupported(mode) && frame.RenderResolution != frame.PresentationResolution;
    }

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (settings, picture, result) = (frame.ZrpCamera.upscaling, frame.Results.ResultColorBuffer!, frame.TakePresented("UpscalingResult"));
        if (settings.mode == UpscalingMode.FSR)
        {
            var worker = frame.TakePresented("UpscalingWorker");
            Painter.Into(worker);
            Painter.Cover(enlarge, picture);
            var sharpness = settings.fsrOverrideSharpnessValue <= 0 ? 0 : settings.fsrOverrideSharpness ? settings.fsrOverrideSharpnessValue : UsualSharpness;
            sharpen.Set("_Sharpness", sharpness);
            Painter.Into(result);
            Painter.Cover(sharpen, worker);
        }
        else
        {
            scale.Set("_Mode", (float)settings.imageScalingMode);
            Painter.Into(result);
            Painter.Cover(scale, picture);
        }
        return new() { ResultColorBuffer = result };
    }
}

public static class UpscalingUtility
{
    /// <summary>The part of the screen's width and height at which the camera is drawn.</summary>
    public static float GetRenderScaleForCamera(ZRPCamera? zrpCamera) => zrpCamera is null ? 1
        : zrpCamera.rendering.renderScale / (zrpCamera.upscaling.mode is UpscalingMode.FSR or UpscalingMode.FSR2 ? DivisorOf(zrpCamera.upscaling.quality) : 1);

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
