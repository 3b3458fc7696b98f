using System.Numerics;
using Engine.Content;
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Play.Recap;

/// <summary>The start portal of a regular level. It swells with each card.</summary>
internal sealed class PortalRecap : Component, IRecapPlayTypeElement
{
    private const double GrowSeconds = 0.4, SpitSeconds = 0.25;

    public static readonly Ease Smooth = Ease.Of(new(new CurveKey(0, 0), new(1, 1)));
    private static readonly RevealPace pace = new(RevealStart: 0.5, Card: 0.5, RevealEnd: 1.25, Smooth);

    [field: Designed] public Picture Back { get; set; } = null!;

    public RevealPace Pace => pace;

    public void Prepare(StartPortalConfig config)
    {
        Back.Sprite = Packaged.Load<Sprite>(config.PortalBack);
        Rect.LocalScale = Vector3.Zero;
        Picture.PaintBelow(Object).Unawaited(); // drawn in advance, before the portal grows
    }

    public void StartShowAnimation() => Rect.ScaleTo(1, GrowSeconds).With(Ease.OutBack);

    public void SetAnimationTriggerSpit()
    {
        Rect.LocalScale = Vector3.One; // it may still have been growing
        Tween.Punch(() => Rect.LocalScale, value => Rect.LocalScale = value, new(0.08f, 0.05f, 0), SpitSeconds, vibrato: 2).On(this);
    }

    public void SetAnimationTriggerHide() => Rect.ScaleTo(0, GrowSeconds).With(Ease.InBack);
}
