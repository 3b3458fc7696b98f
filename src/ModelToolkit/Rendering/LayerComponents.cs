using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Settings;
using ModelToolkit.Utilities;

namespace ModelToolkit.Rendering;

/// <summary>Puts an object among the solid or the see-through bricks when it starts.</summary>
public sealed class RenderingItem : Component
{
    public enum Type { opaque, transparent }

    [Designed] public Type itemType;
    [Designed] public bool updateChildren = true;

    protected override void Started() => UpdateItemType();

    public void UpdateItemType()
    {
        var layer = itemType switch
        {
            Type.transparent => RenderConstants.TRANSPARENT_LAYER.GetMask(),
            Type.opaque => RenderConstants.OPAQUE_LAYER.GetMask(),
            _ => 0,
        };
        if (updateChildren) Utils.SetLayer(Object, layer);
        else Object.Layer = layer;
    }
}

/// <summary>Holds its object on one layer, even when other code moves it.</summary>
public sealed class RenderingLayerHelper : Component
{
    private const int Unknown = -1;

    public int originalLayer { get; private set; } = Unknown;
    public int currentLayer { get; set; } = Unknown;

    protected override void EachFrame()
    {
        if (originalLayer == Unknown) originalLayer = Object.Layer;
        if (currentLayer == Unknown) currentLayer = originalLayer;
        if (Object.Layer != currentLayer) Object.Layer = currentLayer;
    }
}

/// <summary>Sets the light's direction, seen from the camera; other code can change it later.</summary>
public sealed class DefaultLightSetter : Component
{
    /// <summary>Degrees.</summary>
    [Designed] public Vector3 lightRotation = new(23, 0, 0);

    protected override void Started() => SetDefaultLight();

    public void SetDefaultLight() =>
        Material.Global.Set(Constants.SHADER_VIEW_SPACE_LIGHT_DIR,
            new Vector4(Vector3.Transform(Vector3.UnitZ, Turn.FromAngles(lightRotation)), 0));
}
