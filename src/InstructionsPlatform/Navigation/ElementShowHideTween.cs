using System.Numerics;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>
/// Shows an element of the bar with a jump into its place, or fades it out. Only the last command in a frame counts, because a
/// step change may hide an element and show it again at once.
/// </summary>
public sealed class ElementShowHideTween : Component
{
    private const double Duration = 0.75;

    private Tween? currentTween;
    private Vector2? startPosition;
    private bool hasBeenDrawn;

    [field: Designed] internal UiGroup FadeGroup { get; set; } = null!;

    /// <summary>
    /// The wanted visibility. The animation starts at the end of the frame; an element that has not been drawn yet needs none.
    /// </summary>
    public bool IsVisible
    {
        get;
        set
        {
            field = value;
            if (hasBeenDrawn) return;
            FadeGroup.Usable = FadeGroup.CatchesTouches = value;
            FadeGroup.Opacity = value ? 1 : 0;
        }
    } = true;

    /// <summary>Whether it goes, or has only begun to come. An element that looks ready counts as there.</summary>
    public bool IsAnimating => IsVisible != FadeGroup.Usable
        || currentTween is { IsActive: true } && !(IsVisible && FadeGroup.Opacity > 0.5f);

    protected override void Late()
    {
        hasBeenDrawn = true;
        if (IsVisible == FadeGroup.Usable) return;
        var wasMoving = currentTween is { IsActive: true };
        currentTween?.Kill();
        FadeGroup.Usable = FadeGroup.CatchesTouches = IsVisible;
        currentTween = IsVisible ? Show() : Hide(wasMoving);
        var moving = Object.FindAbove<Presentation>()?.BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        currentTween.On(this).WhenEnded(() => moving?.Dispose());
    }

    private Sequence Show()
    {
        startPosition ??= Rect.Position2;
        FadeGroup.Opacity = 0;
        Rect.Position2 = startPosition.Value - new Vector2(0, Rect.Height);
        return new Sequence().Append(FadeTo(1)).Join(Rect.SlideTo(startPosition.Value, Duration).With(Ease.OutBack));
    }

    private Tween Hide(bool wasMoving)
    {
        if (!wasMoving) FadeGroup.Opacity = 1;
        return FadeTo(0);
    }

    private Tween FadeTo(float opacity) => Tween.To(() => FadeGroup.Opacity, value => FadeGroup.Opacity = value, opacity, Duration);
}
