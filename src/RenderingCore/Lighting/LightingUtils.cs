/*
 * Packs the scene's lights into three parallel arrays, one slot per light, and publishes them as
 * global shader values. A camera gets either all lights through SetupRealtimeLighting or only its
 * own through SetupCameraLights. Both start with Begin, fill slots from zero upwards and finish in
 * SetupLightBuffer. The arrays, the visible lights and their count are static, so the latest setup
 * also decides what IsLightVisible answers.
 */
using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.ThreeD;
using RenderingCore.Cameras;

namespace RenderingCore.Lighting;

/// <summary>Passes the scene's lights to all shaders, eight at most. The lights of the camera drawn last stay in effect.</summary>
public static class LightingUtils
{
    public const int lightCount = 8;

    private const float DirectionalKind = -1, PointKind = -2, SoftEdge = 0.71875f;

    private static readonly Vector4[] data = new Vector4[lightCount], colors = new Vector4[lightCount], spots = new Vector4[lightCount];
    private static readonly Light?[] visible = new Light?[lightCount];
    /// <summary>
    /// Only this many entries of the visible array are current. Begin leaves older lights behind
    /// them, so a search must stop here.
    /// </summary>
    private static int visibleCount;

    static LightingUtils() => StaticState.Cleared += static () =>
    {
        Array.Clear(data);
        Array.Clear(colors);
        Array.Clear(spots);
        Array.Clear(visible);
        visibleCount = 0;
    };

    /// <summary>Whether the light affected the last picture.</summary>
    public static bool IsLightVisible(Light light) => Array.IndexOf(visible, light, 0, visibleCount) >= 0;

    /// <summary>Uses all lights of the scene.</summary>
    public static void SetupRealtimeLighting()
    {
        // The count is fixed before the loop, which uses it as its bound. With ten lights, the
        // first eight in list order get slots.
        Begin(Math.Min(Light.All.Count, lightCount));
        Light? first = null;
        for (var i = 0; i < visibleCount; i++)
        {
            var light = visible[i] = Light.All[i];
            if (light.Kind == LightKind.Directional) first = light;
            HandleLight(i, light);
        }
        SetupLightBuffer(first);
    }

    /// <summary>Uses only the lights on the camera's object and below it; each acts as a distant light.</summary>
    public static void SetupCameraLights(ZRPCamera zrpCamera)
    {
        // The count starts at zero and grows only with matching lights, so slots have no gaps: if
        // lights 0 and 3 match, they take slots 0 and 1.
        Begin(0);
        Light? first = null;
        for (var i = 0; i < Light.All.Count && visibleCount < lightCount; i++)
        {
            var light = Light.All[i];
            if (!IsBelow(light, zrpCamera)) continue;
            if (light.Kind == LightKind.Directional) first ??= light;
            data[visibleCount] = new(-light.Direction, 0);
            colors[visibleCount] = (light.Color.AsVector * light.Intensity) with { W = DirectionalKind };
            visible[visibleCount++] = light;
        }
        SetupLightBuffer(first);
    }

    /// <summary>
    /// Whole arrays are uploaded, so slots without a light must be zero, or lights of the previous
    /// camera would remain in them.
    /// </summary>
    private static void Begin(int count)
    {
        Array.Clear(data);
        Array.Clear(colors);
        Array.Clear(spots);
        visibleCount = count;
    }

    private static bool IsBelow(Light light, ZRPCamera camera)
    {
        for (var at = light.Object; at is not null; at = at.Parent)
            if (at == camera.Object) return true;
        return false;
    }

    /// <summary>
    /// The last component of the position data differs by kind: 0 for directional, the range for
    /// point, and the reciprocal of the squared range for spot, so a range of 10 gives 0.01.
    /// </summary>
    private static void HandleLight(int slot, Light light)
    {
        var color = light.Color.AsVector * light.Intensity;
        switch (light.Kind)
        {
            case LightKind.Directional:
                (data[slot], colors[slot]) = (new(-light.Direction, 0), color with { W = DirectionalKind });
                break;
            case LightKind.Point:
                (data[slot], colors[slot]) = (new(light.Place.Position, light.Range), color with { W = PointKind });
                break;
            case LightKind.Spot:
                var outer = light.SpotAngle / 2 * Turn.ToRadians;
                // Scales the cosine so that cosine * cone + W is 0 at the outer edge and 1 at the
                // inner one. A spot angle of 60 gives cosines of about 0.866 and 0.924, hence a
                // cone of about 17.4 and a W of about -15. The lower limit caps the cone at 1000
                // for very narrow spots.
                var cone = 1 / MathF.Max(MathF.Cos(MathF.Atan(MathF.Tan(outer) * SoftEdge)) - MathF.Cos(outer), 0.001f);
                data[slot] = new(light.Place.Position, 1 / MathF.Max(light.Range * light.Range, 0.00001f));
                (colors[slot], spots[slot]) = (color with { W = -MathF.Cos(outer) * cone }, new(-light.Direction, cone));
                break;
        }
    }

    private static void SetupLightBuffer(Light? firstDirectional)
    {
        var global = Material.Global;
        global.Set<Vector4>("_LightDataArray", data);
        global.Set<Vector4>("_LightColorArray", colors);
        global.Set<Vector4>("_LightSpotDirArray", spots);
        // Without a directional light, zero and black replace what an earlier camera set.
        global.Set("_WorldSpaceLightPos0", firstDirectional is null ? Vector4.Zero : new(-firstDirectional.Direction, 0));
        global.Set("_LightColor0", firstDirectional is null
            ? Color.Black
            : Color.From(firstDirectional.Color.AsVector * firstDirectional.Intensity));
    }
}
