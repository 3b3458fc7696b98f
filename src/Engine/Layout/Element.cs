using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>Something that a canvas draws. Elements draw in the order of their objects, later ones in front.</summary>
public abstract class Element : Component
{
    [Designed] private Color tint = Color.White;

    public Color Tint
    {
        get => tint;
        set
        {
            if (tint == value) return;
            tint = value;
            Redraw.Ask();
        }
    }

    /// <summary>Whether touches end here; if not, they go through to what lies behind.</summary>
    [field: Designed] public bool CatchesTouches { get; set; } = true;

    /// <summary>
    /// Draws into its own rectangle: 0,0 is the top left corner, y points down, as Skia has it. The opacity of the
    /// groups above is in <paramref name="opacity"/>.
    /// </summary>
    protected internal abstract void Draw(SKCanvas canvas, Vector2 size, float opacity);

    /// <summary>Whether a point of the rectangle, in the same coordinates, belongs to it.</summary>
    protected internal virtual bool Covers(Vector2 point, Vector2 size) => true;

    /// <summary>
    /// Cuts the canvas to the element's outline. False where it has none that can be given as a path; a mask then
    /// draws it.
    /// </summary>
    protected internal virtual bool Clip(SKCanvas canvas, Vector2 size) => false;
}
