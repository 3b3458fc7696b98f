using Engine.Layout;
using Engine.Maths;
using Engine.Objects;

namespace UiTools.Layout;

/// <summary>
/// Gives its object the size of its contents, or a size between a base size and that. Animating the two factors lets a panel grow to its
/// contents, whatever their size.
/// </summary>
public sealed class ContentSizeFitterTweenable : Component, IFitter
{
    public enum FitMode { Unconstrained = 0, MinSize = 1, PreferredSize = 2 }

    [Designed] private FitMode horizontalFit, verticalFit;
    [Designed] private float baseWidth, baseHeight, minWidth, minHeight, maxWidth, maxHeight;
    [Designed] private float widthLerp = 1, heightLerp = 1;
    [Designed] private bool limitWidth, limitHeight;

    public FitMode HorizontalFit { get => horizontalFit; set => Set(ref horizontalFit, value); }
    public FitMode VerticalFit { get => verticalFit; set => Set(ref verticalFit, value); }

    /// <summary>0 for the base size, 1 for the size of the contents.</summary>
    public float WidthLerp { get => widthLerp; set => Set(ref widthLerp, value); }
    public float HeightLerp { get => heightLerp; set => Set(ref heightLerp, value); }

    /// <summary>Changing it keeps the current size: the factor is adapted.</summary>
    public float BaseWidth { get => baseWidth; set => SetBaseSize(Axis.Horizontal, ref baseWidth, ref widthLerp, value); }
    public float BaseHeight { get => baseHeight; set => SetBaseSize(Axis.Vertical, ref baseHeight, ref heightLerp, value); }

    public float MinWidth { get => minWidth; set => Set(ref minWidth, value); }
    public float MinHeight { get => minHeight; set => Set(ref minHeight, value); }

    /// <summary>Used only with <see cref="LimitWidth"/>.</summary>
    public float MaxWidth { get => maxWidth; set => Set(ref maxWidth, value); }
    public float MaxHeight { get => maxHeight; set => Set(ref maxHeight, value); }
    public bool LimitWidth { get => limitWidth; set => Set(ref limitWidth, value); }
    public bool LimitHeight { get => limitHeight; set => Set(ref limitHeight, value); }

    /// <summary>The size that its object gets.</summary>
    public float LerpedWidth => float.Lerp(baseWidth, GetFittedSize(Axis.Horizontal), widthLerp);
    public float LerpedHeight => float.Lerp(baseHeight, GetFittedSize(Axis.Vertical), heightLerp);

    /// <summary>The preferred size of the contents, within the limits.</summary>
    public float GetFittedSize(Axis axis)
    {
        var isWidth = axis == Axis.Horizontal;
        var size = FitOf(axis) switch
        {
            FitMode.PreferredSize => Rect.WishFor(axis).Preferred,
            FitMode.MinSize => Rect.WishFor(axis).Minimum,
            _ => isWidth ? Rect.ExtraSize.X : Rect.ExtraSize.Y,
        };
        if (isWidth ? limitWidth : limitHeight) size = Math.Min(size, isWidth ? maxWidth : maxHeight);
        return Math.Max(size, isWidth ? minWidth : minHeight);
    }

    public void SetDirty()
    {
        if (Object is not null && IsActiveAndOn) Rect.MarkLayout();
    }

    void IFitter.Fit(Axis axis)
    {
        if (FitOf(axis) == FitMode.Unconstrained) return;
        if (axis == Axis.Horizontal) Rect.SetWidth(LerpedWidth);
        else Rect.SetHeight(LerpedHeight);
    }

    protected override void Enabled() => SetDirty();
    protected override void SizeChanged() => SetDirty();
    protected override void SettingChanged() => SetDirty();
    protected override void Disabled() => Rect.MarkLayout();

    private FitMode FitOf(Axis axis) => axis == Axis.Horizontal ? horizontalFit : verticalFit;

    private void SetBaseSize(Axis axis, ref float from, ref float factor, float to)
    {
        if (Object is null || FitOf(axis) == FitMode.Unconstrained)
        {
            from = to;
            return;
        }
        SetDirty();
        var fitted = GetFittedSize(axis);
        if (Near.Equal(fitted, from)) return;
        var shown = float.Lerp(from, fitted, factor);
        from = to;
        // If the base size equals the fitted size, every factor gives the same size.
        if (!Near.Equal(fitted, to)) factor = (shown - to) / (fitted - to);
    }
}
