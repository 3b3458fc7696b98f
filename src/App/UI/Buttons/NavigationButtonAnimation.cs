using Engine;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Buttons;

/// <summary>Enlarges the button of the open tab. The animation continues while the bar with the button is switched off.</summary>
public sealed class NavigationButtonAnimation : Component
{
    private Routine? animationRoutine;
    private bool isActive;

    /// <summary>In seconds.</summary>
    [field: Designed] public float AnimationLength { get; set; } = MotionStyle.PopIn;
    [field: Designed] public SceneObject? Target { get; set; }

    /// <summary>The size over a time from 0 (closed) to 1 (open).</summary>
    [field: Designed] public Curve Scale { get; set; } = Curve.Line(from: 1, to: 1);

    public void Active() => Turn(true);
    public void Inactive() => Turn(false);

    private void Turn(bool active)
    {
        if (isActive == active) return;
        isActive = active;
        animationRoutine?.Stop();
        animationRoutine = Routine.Start(active ? CurveTimer.Forward(AnimationLength, Show) : CurveTimer.Backward(AnimationLength, Show));
    }

    private void Show(float time)
    {
        if (Target.Exists()) Target.Place.LocalScale = new(Scale.At(time));
    }
}
