using System.Numerics;

namespace Engine.ThreeD;

/// <summary>The engine's own pipeline: draws solid objects, then transparent ones, with up to four lights.</summary>
public sealed class PlainPipeline : Pipeline
{
    private const int MostLights = 4;

    private readonly DrawList solid = new(), seeThrough = new();
    private readonly Vector4[] places = new Vector4[MostLights], colors = new Vector4[MostLights];

    public override void Draw(IReadOnlyList<Camera> cameras)
    {
        SetLights();
        for (var i = 0; i < cameras.Count; i++) Draw(cameras[i]);
    }

    private void Draw(Camera camera)
    {
        Painter.Into(camera.Target, camera.Target?.Depth);
        Painter.Area(camera.PixelLow, camera.PixelSize);
        if (camera.Clear != ClearMode.Nothing) Painter.Clear(camera.Clear == ClearMode.Color ? camera.Background : null);
        Painter.See(camera.View, camera.Projection);
        solid.Fill(camera, DrawFilter.Opaque(PlainShaders.Tag));
        Painter.Draw(solid);
        seeThrough.Fill(camera, DrawFilter.SeeThrough(PlainShaders.Tag));
        Painter.Draw(seeThrough);
    }

    private void SetLights()
    {
        Array.Clear(places);
        Array.Clear(colors);
        for (var i = 0; i < Math.Min(Light.All.Count, MostLights); i++)
        {
            var light = Light.All[i];
            places[i] = light.Kind == LightKind.Directional ? new(-light.Direction, 0) : new(light.Place.Position, 1);
            colors[i] = (light.Color.AsVector * light.Intensity) with { W = light.Range };
        }
        Material.Global.Set<Vector4>("_LightPlace", places);
        Material.Global.Set<Vector4>("_LightColor", colors);
        Material.Global.Set("_Ambient", Light.Ambient.AsVector * Light.AmbientStrength);
    }
}
