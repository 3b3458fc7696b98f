/*
 * Rounds an element by giving it a material whose registered draw routine clips the canvas before
 * the element draws itself. The radius is kept both in the component and in the material, and
 * Enabled writes it to the material again before attaching it.
 */
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Layout;
using Engine.Objects;
using SkiaSharp;

namespace DesignSystem.Panels;

/// <summary>Rounds the corners of the element beside it.</summary>
public sealed class FigmaRoundedCorners : Component
{
    private const string ShaderName = "Figma/Sdf/FigmaCornerRounding", RadiusName = "_Rounding";

    private static readonly SKRoundRect outline = new();

    private readonly UiMaterial material = new(ShaderName);
    [Designed] private float radius;

    static FigmaRoundedCorners() => UiMaterial.Register(ShaderName, Draw);

    public void SetRounding(BorderRadius radius) => SetRounding((float)Border.Radius.values[radius]);

    public void SetRounding(float radius)
    {
        this.radius = radius;
        material.Set(RadiusName, radius);
    }

    protected override void Enabled()
    {
        material.Set(RadiusName, radius);
        if (Get<Element>() is { } element) element.Material = material;
    }

    protected override void Disabled()
    {
        // Takes off only its own material, so one that was set on the element in the meantime
        // stays.
        if (Get<Element>() is { } element && element.Material == material) element.Material = null;
    }

    private static void Draw(SKCanvas canvas, Element element, UiMaterial material, Vector2 size, float opacity)
    {
        // Half the shorter side is the limit: at 100 by 40, a radius of 30 becomes 20.
        var radius = MathF.Min(material.Float(RadiusName), MathF.Min(size.X, size.Y) / 2);
        canvas.Save();
        outline.SetRect(new(0, 0, size.X, size.Y), radius, radius);
        canvas.ClipRoundRect(outline, SKClipOperation.Intersect, true);
        element.DrawPlain(canvas, size, opacity);
        canvas.Restore();
    }
}
