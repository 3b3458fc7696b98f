using Engine.Controls;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Buttons;

/// <summary>Moves parts of a button along curves while it is pressed, and back when it is released.</summary>
public sealed class ButtonAnimation : Component, ITakesPresses
{
    /// <summary>Height and size of one part, over a time from 0 (free) to 1 (pressed).</summary>
    public sealed record AnimationGroup(SceneObject Target, Curve YPosition, Curve Scale)
    {
        [field: Designed] public SceneObject Target { get; init; } = Target;

        public void Show(float time)
        {
            Target.Place.LocalScale = new(Scale.At(time));
            Target.Place.LocalPosition = Target.Place.LocalPosition with { Y = YPosition.At(time) };
        }
    }

    private Button button = null!;
    private Routine? animationRoutine;

    /// <summary>Raised at every press that the button takes.</summary>
    public event Action? OnPointerDownEvent;

    /// <summary>In seconds.</summary>
    [field: Designed] public float AnimationLength { get; set; } = MotionStyle.Press;
    [field: Designed] public AnimationGroup[] AnimationGroups { get; set; } = [];

    void ITakesPresses.Pressed(Pointer pointer)
    {
        if (!button.Usable) return;
        animationRoutine?.Stop();
        animationRoutine = Run(CurveTimer.Forward(AnimationLength, Show));
        OnPointerDownEvent?.Invoke();
    }

    void ITakesPresses.Released(Pointer pointer)
    {
        // A button that was switched off while pressed still returns to its free position.
        if (animationRoutine is null) return;
        animationRoutine.Stop();
        animationRoutine = Run(CurveTimer.Backward(AnimationLength, Show));
    }

    protected override void Created() => button = Get<Button>()!;

    protected override void Disabled()
    {
        if (animationRoutine is null) return;
        animationRoutine.Stop();
        animationRoutine = null;
        Show(0);
    }

    private void Show(float time)
    {
        foreach (var group in AnimationGroups) group.Show(time);
    }
}
