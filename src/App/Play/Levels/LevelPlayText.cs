using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.Levels;

/// <summary>A text large enough to be read from across the room.</summary>
public sealed class LevelPlayText : Component
{
    private const double TextShownDuration = 2.5, TextFadeDuration = 0.5, TextMoveInDuration = 0.75, TextMoveOutDuration = 0.5;

    private Sequence? running;

    [field: Designed] public Label Text { get; set; } = null!;
    [field: Designed] public UiGroup Group { get; set; } = null!;

    /// <summary>As a fraction of the screen's height.</summary>
    [field: Designed] public float ShownPosition { get; set; }

    /// <summary>Behind the nearer edge, so that the text never crosses a figure or a flag.</summary>
    private float HiddenPosition => ShownPosition > 0.5f ? 1.1f : -0.1f;

    private float Height
    {
        get => Rect.AnchorLow.Y;
        set => Rect.AnchorLow = Rect.AnchorHigh = new(0.5f, value);
    }

    public Sequence ShowTextAnimation(string localizationTerm, bool shouldHideTextOnFinish)
    {
        running?.Kill();
        Prepare();
        Text.ShowComposed(() => localizationTerm.Localize());
        running = new Sequence().Append(Fade(1))
            .Join(Tween.To(() => Height, value => Height = value, ShownPosition, TextMoveInDuration).With(Ease.OutBack));
        if (shouldHideTextOnFinish) running.AppendInterval(TextShownDuration).Append(Hiding());
        return running;
    }

    public Sequence HideTextAnimation()
    {
        running?.Kill();
        return running = Hiding();
    }

    /// <summary>Does nothing if no text is shown.</summary>
    public Sequence HideTextAnimationWhenAlreadyAnimating() => running is { IsActive: true } ? HideTextAnimation() : new();

    protected override void Enabled() => Prepare();

    private void Prepare() => (Group.Opacity, Height) = (0, HiddenPosition);
    private Tween Fade(float opacity) => Tween.To(() => Group.Opacity, value => Group.Opacity = value, opacity, TextFadeDuration);
    private Sequence Hiding() =>
        new Sequence().Append(Tween.To(() => Height, value => Height = value, HiddenPosition, TextMoveOutDuration)).Join(Fade(0));

    internal static LevelPlayText Put(SceneObject parent, string name, float shownAt) => Lifecycle.Build(() =>
    {
        var (height, size) = Device.IsTablet ? (96, 64) : (60, 40);
        var pill = parent.Put<Shape>(name, shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 8));
        pill.Rect.Pin(new(0.5f), default, new(300, height));
        pill.Object.Add<Row>(row => (row.Padding, row.Align) = (new(size * 4 / 5, 0, size * 4 / 5, 0), Align.Middle));
        pill.Object.Add<FitContent>(fit => fit.Width = Fit.Preferred);
        var label = pill.Object.PutLabel("Text", "", size, 700);
        (label.Tint, label.Wraps, label.Stand) = (ColorLibrary.DarkBlue, false, TextStand.Capitals);
        var group = pill.Object.Add<UiGroup>(made => made.CatchesTouches = false);
        return pill.Object.Add<LevelPlayText>(text => (text.Text, text.Group, text.ShownPosition) = (label, group, shownAt));
    });
}
