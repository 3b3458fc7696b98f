using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using SkiaSharp;

namespace Engine.Layout;

/// <summary>Base of everything that a canvas draws. Elements are drawn in the order of their objects, later ones in front.</summary>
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
            Redraw.Ask(Object);
        }
    }

    /// <summary>
    /// Replaces the way in which the element is drawn, for all elements that share the material; null for the element's own drawing.
    /// </summary>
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

    /// <summary>The material of this element alone: a copy, made on first access.</summary>
    public UiMaterial? OwnMaterial
    {
        get
        {
            if (material is null || hasOwnMaterial) return material;
            hasOwnMaterial = true;
            return material = material.Copy();
        }
    }

    /// <summary>Whether touches end at this element; if not, they go through to the elements behind.</summary>
    [field: Designed] public bool CatchesTouches { get; set; } = true;

    /// <summary>Whether touches reach the element where nothing lies in front of it.</summary>
    internal bool IsTouchable =>
        CatchesTouches && Object.FindAbove<Canvas>() is not { CatchesTouches: false } && UiGroup.AllCatchTouches(Object);

    /// <summary>
    /// Draws the element into its rectangle: 0,0 is the top left corner and y points down, as in Skia. <paramref name="opacity"/> contains
    /// the opacity of the groups above.
    /// </summary>
    protected internal abstract void Draw(SKCanvas canvas, Vector2 size, float opacity);

    /// <summary>Draws the element without its material; called by the material's own routine.</summary>
    public void DrawPlain(SKCanvas canvas, Vector2 size, float opacity) => Draw(canvas, size, opacity);

    internal void DrawWithMaterial(SKCanvas canvas, Vector2 size, float opacity)
    {
        if (material?.Routine is { } routine) routine(canvas, this, material, size, opacity);
        else Draw(canvas, size, opacity);
    }

    /// <summary>Whether a point of the rectangle, in the same coordinates, belongs to the element.</summary>
    protected internal virtual bool Covers(Vector2 point, Vector2 size) => true;

    /// <summary>
    /// Clips the canvas to the element's outline. Returns false if the outline cannot be given as a path; a mask then draws the element
    /// instead.
    /// </summary>
    protected internal virtual bool Clip(SKCanvas canvas, Vector2 size) => false;

    /// <summary>
    /// Erases everything drawn so far that the element would not cover. Returns false if one draw call cannot do this, because the element
    /// does not fill its rectangle.
    /// </summary>
    protected internal virtual bool Cut(SKCanvas canvas, Vector2 size) => false;
}
