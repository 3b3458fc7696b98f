using System.Numerics;
using Engine;
using Engine.Objects;

namespace App.UI.Layout;

/// <summary>Copies its size to an element elsewhere, whenever it changes.</summary>
public sealed class UiElementRepresented : Component
{
    public enum RepresentationAxis { Horizontal = 0, Vertizal = 1, Both = 2 }

    /// <summary>Includes the scale, so that the other element is as large as this one appears.</summary>
    [field: Designed] public bool CloneScale { get; set; }
    [field: Designed] public RepresentationAxis Axis { get; set; }
    [field: Designed] public IUiSizeRepresentative? Representative { get; set; }

    public void UpdateRepresentative()
    {
        if (Representative is null || !Representative.Component.Exists()) return;
        var size = Rect.ExtraSize;
        if (CloneScale) size *= new Vector2(Rect.LocalScale.X, Rect.LocalScale.Y);
        if (Axis != RepresentationAxis.Vertizal) Representative.SetWidth(size.X);
        if (Axis != RepresentationAxis.Horizontal) Representative.SetHeight(size.Y);
    }

    protected override void Started() => UpdateRepresentative();
    protected override void SizeChanged() => UpdateRepresentative();
}
