using App.UI.Tweeners;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Figures.Connecting.Screens;

/// <summary>An illustration of a phone between two figures, shown until the first real figure is found.</summary>
public sealed class BluetoothAdvertising : Component
{
    private const double ActiveMovementDuration = 0.5, FadeDuration = 1.2;

    [Designed] public UiGroup twoFigureConnectIllustration = null!;
    [Designed] public UiRect phone = null!;
    [Designed] public PivotTweener leftFigureSilhouette = null!, rightFigureSilhouette = null!;
    private Tween? motion;

    public void ShowTwoFigureIllustration(bool shouldShow)
    {
        var illustration = twoFigureConnectIllustration;
        motion?.Kill(); // the end of an older motion would hide the illustration that is shown again
        if (shouldShow)
        {
            illustration.Object.Active = true;
            leftFigureSilhouette.TweenIn();
            rightFigureSilhouette.TweenIn();
        }
        else if (illustration.Object.ActiveInScene)
        {
            leftFigureSilhouette.TweenOut(setInactiveWhenOut: false);
            rightFigureSilhouette.TweenOut(setInactiveWhenOut: false);
        }
        motion = new Sequence()
            .Join(Tween.To(() => illustration.Opacity, opacity => illustration.Opacity = opacity, shouldShow ? 1 : 0, FadeDuration / 2))
            .Join(phone.ScaleTo(shouldShow ? 1 : 0, ActiveMovementDuration))
            .WhenCompleted(() => illustration.Object.Active = shouldShow).On(this);
    }
}
