using System.Numerics;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.UI.Decorations;

/// <summary>A wheel that turns while something is busy.</summary>
public sealed class CogwheelAnimation : Component
{
    private const float Step = 2;

    private Tween? rotationTween;

    [field: Designed] public UiRect GearIcon { get; set; } = null!;
    [field: Designed] public bool RotateClockwise { get; set; } = true;

    /// <summary>Seconds per two degrees.</summary>
    [field: Designed] public float Duration { get; set; } = 0.05f;

    /// <summary>Continues from the current angle.</summary>
    public void StartAnimation()
    {
        StopAnimation();
        // Whole turns, so that the angle stays exact over hours.
        var (start, turn) = (GearIcon.LocalRotation, RotateClockwise ? -360 : 360);
        rotationTween = Tween.Over(Duration * 360 / Step, part => GearIcon.LocalRotation = start * Turn.About(Vector3.UnitZ, turn * part))
            .With(Ease.Linear).Loop(-1).On(GearIcon.Object);
    }

    public void StopAnimation() => rotationTween?.Kill();

    protected override void Enabled() => StartAnimation();
    protected override void Disabled() => StopAnimation();
}
