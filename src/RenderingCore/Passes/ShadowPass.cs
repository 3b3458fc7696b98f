using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Materials.Shaders;
using RenderingCore.Quality;

namespace RenderingCore.Passes;

/// <summary>
/// Draws the model as the main light sees it, from which later passes learn what lies in shadow. Among the pictures of a
/// still view the light moves a little, which makes the shadows soft.
/// </summary>
public sealed class ShadowPass : IRenderPass
{
    private const float LightSize = 7; // degrees

    private static readonly string[] directionalFilterKeywords = ["_DIRECTIONAL_PCF3", "_DIRECTIONAL_PCF5", "_DIRECTIONAL_PCF7"];

    public RenderPassType GetPassType() => RenderPassType.Shadows;
    public string GetPassShaderKeywordToggle() => "_ZEKO_ENABLE_SHADOWS";

    public bool IsEnabledAndSupported(CameraFrame frame) => frame is { Tier: SrpGraphicsTier.Ultra or SrpGraphicsTier.High, Persistent: not null, ZrpCamera.ShadowStrength: > float.Epsilon }
        && frame.ZrpCamera.MainLight is { IsActiveAndOn: true, Shadows.Strength: > 0 } light && LightingUtils.IsLightVisible(light);

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (light, settings, model) = (frame.ZrpCamera.MainLight!, frame.Settings.ShadowParameters, frame.Model);
        var size = (int)settings.AtlasSize;
        var map = frame.Persistent!.TakeShadowMap(size);
        Painter.Into(null, map);
        Painter.Clear(null);

        var radius = model.HalfSize.Length() + 0.1f;
        var spread = frame.Sample is { } number ? CameraFrame.Spread(number) * LightSize : Vector2.Zero;
        var turn = light.Place.Rotation * Turn.FromAngles(spread.Y, spread.X, 0);
        var eye = model.Center - Vector3.Transform(Vector3.UnitZ, turn) * radius * 2;
        Matrix4x4.Invert(Matrix4x4.CreateFromQuaternion(turn) with { Translation = eye }, out var back);
        var (view, projection) = (back * Matrix4x4.CreateScale(1, 1, -1), Camera.Orthographic(radius, radius, radius * 0.5f, radius * 4));

        Painter.DepthBias(1.5f, 2);
        frame.Draw(new DrawFilter(BrickShaders.Shadow, ModelSurvey.Casters, 0, 2999) { OnlyShadowCasters = true }, view, projection);
        Painter.DepthBias(0, 0);

        SetFilterKeyword(light.Shadows.AreSoft ? settings.Filter : ShadowFilter.PCF2x2);
        var global = Material.Global;
        global.Set("_ShadowMatrix", view * projection);
        global.Set("_ShadowMap", map);
        var strength = light.Shadows.Strength * frame.ZrpCamera.ShadowStrength * frame.StrengthOf(SrpGraphicsTier.High);
        global.Set("_ShadowParams", new Vector4(strength, 1f / size, light.Shadows.Bias, 3 * radius / size));
        return new() { ResultShadowMap = map };
    }

    private static void SetFilterKeyword(ShadowFilter filter)
    {
        for (var i = 0; i < directionalFilterKeywords.Length; i++) Material.GlobalKeywords[directionalFilterKeywords[i]] = i == (int)filter - 1;
    }
}
