/*
 * Extracts the bright areas into a smaller target, blurs them in two directions, and combines them
 * with the picture in a new target. Two intermediate targets take turns as source and destination.
 * Only the colour buffer is returned, so merging leaves the frame's other targets as they were.
 */
using System.Numerics;
using Engine.ThreeD;
using RenderingCore.FrameData;
using RenderingCore.Quality;
using RenderingCore.Settings;
using RenderingCore.Shaders;

namespace RenderingCore.Passes;

/// <summary>Makes bright areas glow.</summary>
public sealed class BloomRenderPass : IRenderPass
{
    private readonly Material extract = new(ScreenShaders.BloomExtract), blur = new(ScreenShaders.Blur),
        combine = new(ScreenShaders.BloomUpsample);

    public RenderPassType GetPassType() => RenderPassType.Bloom;
    /// <summary>
    /// The strength also scales the intensity below, so at zero the pass would add nothing.
    /// </summary>
    public bool IsEnabledAndSupported(CameraFrame frame) =>
        frame.ZrpCamera.BloomIntensity > float.Epsilon && frame.StrengthOf(SrpGraphicsTier.High) > 0;

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var camera = frame.ZrpCamera;
        var picture = frame.Results.ResultColorBuffer;
        var texel = Vector2.One / new Vector2(frame.RenderResolution.Width, frame.RenderResolution.Height);
        var (bright, smooth) = (frame.Take("BloomBlur1", divisor: 2), frame.Take("BloomBlur2", divisor: 2));
        var threshold = ToLinear(camera.BloomTreshold);
        var knee = threshold * camera.BloomTresholdKnee;
        // With a linear threshold of 0.5 and a knee setting of 0.5, the knee is 0.25 and the
        // vector about (0.5, -0.25, 0.5, 1). The small addend prevents division by zero without a
        // knee.
        extract.Set("_BloomThreshold", new Vector4(threshold, knee - threshold, 2 * knee, 0.25f / (knee + 0.00001f)));
        Painter.Into(bright);
        Painter.Cover(extract, picture);
        Blur(bright, smooth, new(texel.X, 0));
        // The second blur ends in the first target again, which is therefore the one to combine.
        Blur(smooth, bright, new(0, texel.Y));

        combine.Set("_BloomTex", bright);
        combine.Set("_Intensity", camera.BloomIntensity * frame.StrengthOf(SrpGraphicsTier.High));
        var result = frame.IntoNew("BloomResult");
        Painter.Cover(combine, picture);
        return new() { ResultColorBuffer = result };

        void Blur(RenderTarget from, RenderTarget to, Vector2 way)
        {
            // The distance of the blur's outermost samples; the inner ones are half as far away.
            blur.Set("_Taps", 4);
            // The step is in pixels of the full resolution: a factor of 1 reaches four of them.
            blur.Set("_BlurOffset", way * camera.BloomBlurFactor * 4);
            Painter.Into(to);
            Painter.Cover(blur, from);
        }
    }

    /// <summary>
    /// Decodes the sRGB curve, which is linear near black; 0.5 becomes about 0.214.
    /// </summary>
    private static float ToLinear(float stored) => stored <= 0.04045f ? stored / 12.92f : MathF.Pow((stored + 0.055f) / 1.055f, 2.4f);
}
