using System.Numerics;
using Engine.Devices;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.Recap;

/// <summary>The car from which the cards of a race appear.</summary>
internal sealed class WexlinRecap : Component, IRecapPlayTypeElement
{
    private static readonly RevealPace pace = new(RevealStart: 0.7, Card: 0.3, RevealEnd: 0.75, Ease.Linear);

    public RevealPace Pace => pace;
    private static Vector2 Away => new(-Device.Points.X / 2, 0);

    public void Prepare(StartPortalConfig config) => Rect.Position2 = Away;
    public void StartShowAnimation() => Rect.SlideTo(Vector2.Zero, pace.RevealStart).With(Ease.OutBack);
    public void SetAnimationTriggerSpit() { } // the car stands still while the cards appear
    public void SetAnimationTriggerHide() => Rect.SlideTo(Away, pace.RevealStart).With(Ease.InBack);
}
