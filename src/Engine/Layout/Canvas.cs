using System.Numerics;
using Engine.Devices;
using Engine.Objects;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>
/// The root of a part of the user interface. Its world coordinates are device pixels from the bottom left of the screen, so an element's
/// world position is its place on the screen. Inside another canvas it is drawn in its place among the children, unless it has an
/// <see cref="Order"/>.
/// </summary>
public sealed class Canvas : Component
{
    private readonly DrawingOrder elements;
    [Designed] private int? order;
    [Designed] private Vector2? pictureSize;
    private float opacity = 1;

    public Canvas() => elements = new(this);

    /// <summary>
    /// Canvases with higher numbers are drawn in front. If null, the canvas counts as 0, or as a part of the canvas around it.
    /// </summary>
    public int? Order
    {
        get => order;
        set
        {
            if (order == value) return;
            order = value;
            Redraw.AskInNewOrder();
        }
    }

    /// <summary>If false, touches go through all elements on the canvas.</summary>
    [field: Designed] public bool CatchesTouches { get; set; } = true;

    /// <summary>
    /// The size in pixels of a picture to draw into instead of the screen. Such a canvas is drawn only by <see cref="DrawOn"/>.
    /// </summary>
    public Vector2? PictureSize
    {
        get => pictureSize;
        set
        {
            if (pictureSize == value) return;
            pictureSize = value;
            Redraw.AskInNewOrder();
            Fit();
        }
    }

    /// <summary>
    /// Fades a canvas that is drawn by itself, as one picture. In a <see cref="UiGroup"/>, each element would show what is behind it.
    /// </summary>
    public float Opacity
    {
        get => opacity;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (opacity == value) return;
            opacity = value;
            Object.IsClear = value == 0;
            Redraw.Ask();
        }
    }

    /// <summary>The size of the canvas in pixels.</summary>
    public Vector2 Pixels => pictureSize ?? Device.Pixels;

    /// <summary>The size of the canvas in its own units.</summary>
    public Vector2 Size => Rect.Size;

    /// <summary>Whether the canvas is drawn by itself and not as a part of the canvas around it.</summary>
    internal bool IsApart => order is not null || pictureSize is not null || IsRoot;

    private bool IsRoot => Object.Parent?.FindAbove<Canvas>() is null;

    /// <summary>Makes a canvas on a new object, filling the screen.</summary>
    public static Canvas New(string name, int? order = null) =>
        SceneObject.NewUi(name).Add<Canvas>(canvas => canvas.order = order);

    /// <summary>Updates all sizes and positions before it returns.</summary>
    public static void UpdateAll() => Canvases.Update();

    /// <summary>Draws only this canvas, onto a surface with the same number of pixels.</summary>
    public void DrawOn(SKCanvas surface)
    {
        if (opacity == 0) return;
        Fit();
        if (opacity == 1) surface.Save();
        else
        {
            using var faded = new SKPaint { ColorF = new(1, 1, 1, opacity) };
            surface.SaveLayer(faded);
        }
        var upright = SKMatrix.CreateScaleTranslation(1, -1, 0, Pixels.Y);
        elements.Draw(surface, surface.TotalMatrix.PreConcat(upright));
        surface.Restore();
    }

    protected override void Enabled()
    {
        Canvases.Add(this);
        Fit();
    }

    protected override void Disabled() => Canvases.Remove(this);

    internal Element? At(Vector2 pixel) => CatchesTouches ? elements.At(pixel) : null;

    /// <summary>Fits a root canvas to its pixels.</summary>
    internal void Fit()
    {
        if (!IsRoot) return;
        var scale = Get<CanvasScale>() is { IsActiveAndOn: true } own ? own.Of(Pixels) : 1;
        Rect.Pivot = Vector2.Zero;
        Rect.LocalScale = new(scale, scale, 1);
        Rect.ExtraSize = Pixels / scale;
        Rect.AnchoredPosition = default;
    }
}
