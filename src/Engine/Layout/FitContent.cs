using Engine.Objects;

namespace Engine.Layout;

public enum Fit { Free, Minimum, Preferred }

/// <summary>Makes its object as large as its contents prefer.</summary>
public sealed class FitContent : Component, IFitter
{
    [Designed] private Fit width, height;

    public Fit Width { get => width; set => Set(ref width, value); }
    public Fit Height { get => height; set => Set(ref height, value); }

    void IFitter.Fit(Axis axis)
    {
        var kind = axis == Axis.Horizontal ? width : height;
        if (kind == Fit.Free) return;
        var wish = Rect.WishFor(axis);
        var size = Math.Max(0, kind == Fit.Minimum ? wish.Minimum : wish.Preferred);
        if (axis == Axis.Horizontal) Rect.SetWidth(size);
        else Rect.SetHeight(size);
    }

    protected override void Enabled() => Rect.MarkLayout();
    protected override void SizeChanged() => Rect.MarkLayout();

    protected override void SettingChanged()
    {
        if (Object is not null) Rect.MarkLayout();
    }
}
