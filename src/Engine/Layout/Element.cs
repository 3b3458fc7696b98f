using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>Something that a canvas draws. Elements draw in the order of their objects, later ones in front.</summary>
public abstract class Element : Component
{
    [Designed] private Color tint = Color.White;
    [Designed] private UiMaterial? material;
    private bool hasOwnMaterial;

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

    /// <summary>Another way to draw it, shared with all elements that have it; none for its own.</summary>
    public UiMaterial? Material
    {
        get => material;
        set
        {
            if (material == value) return;
            material = value;
            hasOwnMaterial = false;
            Redraw.Ask();
        }
    }

    /// <summary>The material for this element alone: a copy, made when first asked for.</summary>
    public UiMaterial? OwnMaterial
    {
        get
        {
            if (material is null || hasOwnMaterial) return material;
            hasOwnMaterial = true;
            return material = material.Copy();
        }
    }

    /// <summary>Whether touches end here; if not, they go through to what lies behind.</summary>
    [field: Designed] public bool CatchesTouches { get; set; } = true;

    /// <summary>
    /// Draws into its own rectangle: 0,0 is the top left corner, y points down, as Skia has it. The opacity of the
    /// groups above is in <paramref name="opacity"/>.
    /// </summary>
    protected internal abstract void Draw(SKCanvas canvas, Vector2 size, float opacity);

    /// <summary>As it looks without its material; for the material's own routine.</summary>
    public void DrawPlain(SKCanvas canvas, Vector2 size, float opacity) => Draw(canvas, size, opacity);

    internal void DrawWithMaterial(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (material?.Routine is { } routine) routine(canvas, this, material, size, opacity);
        else Draw(canvas, size, opacity);
    }

    /// <summary>Whether a point of the rectangle, in the same coordinates, belongs to it.</summary>
    protected internal virtual bool Covers(Vector2 point, Vector2 size) => true;

    /// <summary>
    /// Cuts the canvas to the element's outline. False where it has none that can be given as a path; a mask then
    /// draws it.
    /// </summary>
    protected internal virtual bool Clip(SKCanvas canvas, Vector2 size) => false;

    /// <summary>
    /// Leaves of what was drawn only as much as the element would cover. False where one stroke cannot do it, because
    /// the element does not fill its rectangle.
    /// </summary>
    protected internal virtual bool Cut(SKCanvas canvas, Vector2 size) => false;
}
