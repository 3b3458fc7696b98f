using Engine.Layout;
using Engine.Objects;
using SkiaSharp;

namespace InstructionsPlatform.Media;

/// <summary>
/// Rounds the corners of the element on the same object. An element that already has the material for it keeps its own one.
/// </summary>
public sealed class ImageWithRoundedCorners : Component
{
    private const string ShaderName = "UI/RoundedCorners", ValuesName = "_WidthHeightRadius";

    [Designed] private float radius = 80;
    private UiMaterial? material;
    private bool _destroyMaterial;

    static ImageWithRoundedCorners() => UiMaterial.Register(ShaderName, static (canvas, element, material, size, opacity) =>
    {
        var values = material.Vector(ValuesName);
        var rounding = MathF.Min(values.Z, MathF.Min(values.X, values.Y) / 2);
        canvas.Save();
        using var outline = new SKRoundRect(new(0, 0, values.X, values.Y), rounding);
        canvas.ClipRoundRect(outline, SKClipOperation.Intersect, true);
        element.DrawPlain(canvas, size, opacity);
        canvas.Restore();
    });

    /// <summary>The radius in points.</summary>
    public float Radius
    {
        get => radius;
        set
        {
            radius = value;
            Refresh();
        }
    }

    protected override void Created()
    {
        if (Get<Element>() is not { } element) return;
        _destroyMaterial = element.Material?.Shader != ShaderName;
        if (_destroyMaterial) element.Material = new(ShaderName, "RoundedCornersMaterial");
        material = element.Material;
        Refresh();
    }

    protected override void SizeChanged() => Refresh();

    protected override void Destroyed()
    {
        if (_destroyMaterial && Get<Element>() is { } element && element.Material == material) element.Material = null;
    }

    private void Refresh() => material?.Set(ValuesName, new System.Numerics.Vector4(Rect.Size, radius, 0));
}
