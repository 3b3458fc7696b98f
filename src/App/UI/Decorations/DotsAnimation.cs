using System.Collections;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Decorations;

/// <summary>Repeatedly shows one, two and three dots while something loads.</summary>
public sealed class DotsAnimation : Component
{
    private static readonly string[] texts = ["", ".", "..", "..."];

    private Routine? animateDotsRoutine;

    [field: Designed] public Label Dots { get; set; } = null!;
    [field: Designed] public float SecondsPerDot { get; set; } = 0.4f;

    public void StartAnimationRoutines()
    {
        StopAnimationRoutines();
        animateDotsRoutine = Run(AnimateDots());
    }

    public void StopAnimationRoutines() => animateDotsRoutine?.Stop();

    protected override void Enabled() => StartAnimationRoutines();
    protected override void Disabled() => StopAnimationRoutines();

    private IEnumerator AnimateDots()
    {
        var wait = Wait.Seconds(SecondsPerDot);
        while (true)
            foreach (var text in texts)
            {
                Dots.Text = text;
                yield return wait;
            }
    }
}
