using App.UI.Texts;
using Engine.Controls;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.Field.Training.Lessons;

/// <summary>A short text on an exercise's picture. If it invites the user to begin, the picture pulsates.</summary>
public sealed class GetStartedView : Component
{
    private const float GetStartedScaleMultiplier = 1.1f;
    private const double GetStartedDuration = 0.3, GetStartedDelay = 3;
    private Tween? pulse;
    private bool isPulsing;

    [field: Designed] public Shape Indicator { get; set; } = null!;
    [field: Designed] public Localize Text { get; set; } = null!;

    public void SetGetStarted(bool show)
    {
        Indicator.Object.Active = isPulsing = show;
        if (show) Text.SetTerm("MOSK_TRAINING/Start Here");
        PulseAnimate();
    }

    /// <summary>Shows the exercise's own text, in its own colour if it has one.</summary>
    public void SetLabel(string localisationKey, Color color)
    {
        Indicator.Object.Active = true;
        Text.SetTerm(localisationKey);
        if (color.A > 0) Indicator.Tint = color;
    }

    protected override void Enabled() => PulseAnimate();

    protected override void Disabled() => Stop();

    private void PulseAnimate()
    {
        Stop();
        if (isPulsing && IsActiveAndOn)
            pulse = Place.ScaleTo(GetStartedScaleMultiplier, GetStartedDuration).With(Ease.OutQuint).Loop(2, LoopKind.Yoyo)
                .After(GetStartedDelay).On(this);
    }

    private void Stop()
    {
        if (pulse is null) return;
        pulse.Kill();
        pulse = null;
        Place.LocalScale = System.Numerics.Vector3.One;
    }
}
