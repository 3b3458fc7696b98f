using System.Numerics;
using Engine.Devices;
using Engine.Objects;

namespace Engine.Layout;

public enum ScaleKind
{
    /// <summary>By a factor; unless set, the device's density, so that the canvas is measured in points.</summary>
    Fixed,

    /// <summary>So that a design of a given size fills the canvas.</summary>
    Design,

    /// <summary>One unit is 1/72 inch of the glass.</summary>
    Physical,
}

/// <summary>How many pixels one unit of the canvas beside it is.</summary>
public sealed class CanvasScale : Component
{
    [field: Designed] public ScaleKind Kind { get; set; }
    [field: Designed] public float Factor { get; set; } = Device.Density;

    /// <summary>The size for which the canvas was designed.</summary>
    [field: Designed] public Vector2 DesignSize { get; set; } = new(1280, 800);

    /// <summary>0 keeps the design's width, 1 its height; between, a part of each.</summary>
    [field: Designed] public float HeightPart { get; set; }

    /// <summary>Pixels a unit, as the canvas stands now.</summary>
    public float Scale => Of(Get<Canvas>()?.Pixels ?? Canvases.ScreenPixels);

    internal float Of(Vector2 pixels)
    {
        var scale = Kind switch
        {
            ScaleKind.Fixed => Factor,
            ScaleKind.Design => MathF.Pow(pixels.X / DesignSize.X, 1 - HeightPart) * MathF.Pow(pixels.Y / DesignSize.Y, HeightPart),
            _ => Device.Dpi / 72,
        };
        return float.IsFinite(scale) && scale > 0 ? scale : 1;
    }

    protected override void Enabled() => Get<Canvas>()?.Fit();
    protected override void Disabled() => Get<Canvas>()?.Fit();
}
