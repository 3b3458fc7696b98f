using App.UI;
using App.UI.Tweeners;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Figures.Connecting.Screens.Cards;

/// <summary>Fades a card in and slides it to its place when it is shown, and fades it out when its figure is gone.</summary>
public sealed class DeviceConnectionCardAnimation : Component
{
    private const double FadeDuration = 0.25;

    /// <summary>In seconds, in which the cards beside it give way.</summary>
    private const float Delay = 0.1f;

    [Designed] public UiGroup deviceConnectionCardGroup = null!;
    [Designed] public LocalPositionTweener deviceConnectionCardTweener = null!;
    private Tween? fading;

    /// <summary>Fades the card out where it was, while the others take its place.</summary>
    /// <param name="stage">Outside the list of cards.</param>
    public void Leave(SceneObject stage)
    {
        fading?.Kill();
        Get<RowFollower>()!.On = deviceConnectionCardGroup.CatchesTouches = false;
        Object.MoveUnderInPlace(stage);
        Fade(0, MotionStyle.PopOut).WhenCompleted(Object.Destroy);
    }

    protected override void Created()
    {
        deviceConnectionCardGroup.Opacity = 0;
        deviceConnectionCardTweener.SetOutPosition();
    }

    protected override void Enabled()
    {
        fading = Fade(1, FadeDuration).After(Delay);
        deviceConnectionCardTweener.TweenIn(Delay);
    }

    private Tween Fade(float opacity, double seconds) =>
        Tween.To(() => deviceConnectionCardGroup.Opacity, value => deviceConnectionCardGroup.Opacity = value, opacity, seconds).On(this);
}
