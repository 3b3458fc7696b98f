using System.Numerics;
using Engine.Devices;
using Engine.Objects;

namespace Engine.Layout;

public enum ScaleKind
{
    /// <summary>A fixed factor; by default the device's density, so that the canvas is measured in points.</summary>
    Fixed,

    /// <summary>Scaled so that a design of a given size fills the canvas.</summary>
    Design,

    /// <summary>One unit is 1/72 inch on the device's screen.</summary>
    Physical,
}

/// <summary>Sets the number of pixels per unit of the canvas on the same object.</summary>
public sealed class CanvasScale : Component
{
    [field: Designed] public ScaleKind Kind { get; set; }
    [field: Designed] public float Factor { get; set; } = Device.Density;

    /// <summary>The canvas size for which the user interface was designed.</summary>
    [field: Designed] public Vector2 DesignSize { get; set; } = new(1280, 800);

    /// <summary>How the design is fitted: 0 keeps its width, 1 its height; values between blend the two.</summary>
    [field: Designed] public float HeightPart { get; set; }

    /// <summary>Pixels per unit at the canvas's present size.</summary>
    public float Scale => Of(Get<Canvas>()?.Pixels ?? Device.Pixels);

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
