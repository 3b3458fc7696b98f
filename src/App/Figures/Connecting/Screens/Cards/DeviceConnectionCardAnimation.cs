using App.UI.Tweeners;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Figures.Connecting.Screens.Cards;

/// <summary>Fades a card in and slides it to its place when it is shown.</summary>
public sealed class DeviceConnectionCardAnimation : Component
{
    private const double FadeDuration = 0.25;

    [Designed] public UiGroup deviceConnectionCardGroup = null!;
    [Designed] public LocalPositionTweener deviceConnectionCardTweener = null!;

    protected override void Created()
    {
        deviceConnectionCardGroup.Opacity = 0;
        deviceConnectionCardTweener.SetOutPosition();
    }

    protected override void Enabled()
    {
        Tween.To(() => deviceConnectionCardGroup.Opacity, opacity => deviceConnectionCardGroup.Opacity = opacity, 1, FadeDuration).On(this);
        deviceConnectionCardTweener.TweenIn();
    }
}
