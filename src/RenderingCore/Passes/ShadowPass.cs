using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using RenderingCore.FrameData;
using RenderingCore.Lighting;
using RenderingCore.Quality;
using RenderingCore.Settings;

namespace RenderingCore.Passes;

/// <summary>
/// Draws the model's depth as seen from the main light, from which later passes calculate the shadows. For the averaged pictures of a still
/// view the light moves a little, which softens the shadows.
/// </summary>
public sealed class ShadowPass : IRenderPass
{
    private const float LightSize = 7; // degrees

    private static readonly string[] directionalFilterKeywords = ["_DIRECTIONAL_PCF3", "_DIRECTIONAL_PCF5", "_DIRECTIONAL_PCF7"];

    public RenderPassType GetPassType() => RenderPassType.Shadows;
    public string GetPassShaderKeywordToggle() => "_ZEKO_ENABLE_SHADOWS";

    public bool IsEnabledAndSupported(CameraFrame frame) =>
        frame is { Persistent: not null, ZrpCamera.ShadowStrength: > float.Epsilon } && frame.StrengthOf(SrpGraphicsTier.High) > 0
            && frame.ZrpCamera.MainLight is { IsActiveAndOn: true, Shadows.Strength: > 0 } light && LightingUtils.IsLightVisible(light);

    public TransientRenderPassData AddRenderPass(CameraFrame frame)
    {
        var (light, settings, persistent) = (frame.ZrpCamera.MainLight!, frame.Settings.ShadowParameters, frame.Persistent!);
        var size = (int)settings.AtlasSize;
        var map = persistent.TakeShadowMap(size);
        Painter.Into(null, map);
        Painter.Clear(null);

        var count = Math.Clamp(settings.CascadeCount, 1, ShadowSampleData.MaxCascades);
        var filter = light.Shadows.AreSoft ? settings.Filter : ShadowFilter.PCF2x2;
        var split = count == 1 ? 1 : 2;
        var spread = frame.Sample is { } number ? CameraFrame.Spread(number) * LightSize : Vector2.Zero;
        var turn = light.Place.Rotation * Turn.FromAngles(spread.Y, spread.X, 0);
        Painter.DepthBias(1.5f, 2);
        for (var i = 0; i < count; i++) DrawCascade(frame, persistent.ShadowSampleData, i, count, turn, size / split, filter);
        Painter.DepthBias(0, 0);

        SetFilterKeyword(filter);
        // Most models are shown as a whole, from a distance at which shadows do not fade yet.
        Material.GlobalKeywords["_SHADOW_CASCADES"] = count > 1
            || FarthestShadow(frame) > settings.MaxDistance * (1 - settings.DistanceFade);
        var (global, data) = (Material.Global, persistent.ShadowSampleData);
        global.Set<Matrix4x4>("_ShadowMatrices", data.ShadowMatrices);
        global.Set<Vector4>("_CascadeCullingSpheres", data.CascadeCullingSpheres);
        global.Set<Vector4>("_CascadeData", data.CascadeData);
        global.Set("_CascadeCount", count);
        global.Set("_ShadowDistanceFade",
            new Vector4(1 / settings.MaxDistance, 1 / settings.DistanceFade,
                1 / (1 - (1 - settings.CascadeFade) * (1 - settings.CascadeFade)), 0));
        global.Set("_ShadowMap", map);
        global.Set("_ShadowParams",
            new Vector4(light.Shadows.Strength * frame.ZrpCamera.ShadowStrength * frame.StrengthOf(SrpGraphicsTier.High), 1f / size, 0, 0));
        return new() { ResultShadowMap = map };
    }

    /// <summary>Draws one cascade into its part of the shadow map, from far enough away to have the whole model in front.</summary>
    private static void DrawCascade(CameraFrame frame, ShadowSampleData data, int index, int count, Quaternion turn, int tileSize,
        ShadowFilter filter)
    {
        var (model, modelRadius) = (frame.Model.Center, RadiusOf(frame.Model));
        var (center, radius) = index == count - 1 ? (model, modelRadius) : SliceOf(frame, index);
        var way = Vector3.Transform(Vector3.UnitZ, turn);
        var eye = center - way * (Vector3.Dot(center - model, way) + modelRadius * 2);
        Matrix4x4.Invert(Matrix4x4.CreateFromQuaternion(turn) with { Translation = eye }, out var back);
        var view = back * Matrix4x4.CreateScale(1, 1, -1);
        var projection = Camera.Orthographic(radius, radius, modelRadius * 0.5f, modelRadius * 4);

        var (offset, split) = (new Vector2(index % 2, index / 2), count == 1 ? 1 : 2);
        Painter.Area(offset * tileSize, new(tileSize));
        frame.DrawCasters(view, projection);

        // Samples near the edge are left to the next cascade, because the filter would read beyond this one.
        var texel = 2 * radius / tileSize;
        var squared = MathF.Pow(MathF.Max(radius - texel * ((int)filter + 1), texel), 2);
        data.CascadeCullingSpheres[index] = new(center, squared);
        data.CascadeData[index] = new(1 / squared, 1.5f * texel, 0, 0);
        var tile = (offset + new Vector2(0.5f)) / split;
        data.ShadowMatrices[index] = view * projection * Matrix4x4.CreateScale(0.5f / split, 0.5f / split, 0.5f)
            * Matrix4x4.CreateTranslation(tile.X, tile.Y, 0.5f);
    }

    /// <summary>Returns the sphere around the visible area between two distances, if it is smaller than the model.</summary>
    private static (Vector3 Center, float Radius) SliceOf(CameraFrame frame, int index)
    {
        var camera = frame.Camera;
        var settings = frame.Settings.ShadowParameters;
        var middle = DistanceOf(frame);
        var radius = RadiusOf(frame.Model);
        var near = MathF.Max(middle - radius, camera.Near);
        var far = MathF.Min(MathF.Min(middle + radius, camera.Far), settings.MaxDistance);
        var (from, to) = (index == 0 ? near : At(index - 1), At(index));
        Span<Vector3> corners = stackalloc Vector3[8];
        var center = Vector3.Zero;
        for (var i = 0; i < corners.Length; i++)
            center += (corners[i] = camera.ViewportToWorld(new(i & 1, i >> 1 & 1, (i & 4) == 0 ? from : to))) / corners.Length;
        var reach = 0f;
        foreach (var corner in corners) reach = MathF.Max(reach, Vector3.Distance(corner, center));
        return reach < radius ? (center, reach) : (frame.Model.Center, radius);

        float At(int cascade) => near + MathF.Max(far - near, 0) * settings.CascadeRatios[cascade];
    }

    private static float RadiusOf(in Bounds model) => model.HalfSize.Length() + 0.1f;
    private static float DistanceOf(CameraFrame frame) =>
        Vector3.Dot(frame.Model.Center - frame.Camera.Place.Position, frame.Camera.Place.Forward);

    /// <summary>Returns the distance to the farthest shadow on the ground behind the model.</summary>
    private static float FarthestShadow(CameraFrame frame) => DistanceOf(frame) + 3 * RadiusOf(frame.Model);

    private static void SetFilterKeyword(ShadowFilter filter)
    {
        for (var i = 0; i < directionalFilterKeywords.Length; i++)
            Material.GlobalKeywords[directionalFilterKeywords[i]] = i == (int)filter - 1;
    }
}
