using Engine.Motion;
using Engine.Objects;

namespace InstructionsPlatform.Agents;

/// <summary>
/// Plays one motion forwards to hide a panel and backwards to show it again. What interrupts a movement turns it round
/// where it stands; the interrupted one's callback is never called.
/// </summary>
public sealed class ShowHideAnimator : Component
{
    private Tween? hideSequence;
    private Action? hidden, shown;

    /// <summary>Seconds of a movement that says nothing else.</summary>
    public float HideDuration { get; set; } = 0.5f;

    /// <summary>One second long, paused and kept: its start is the panel shown, its end the panel hidden. A new one ends the old.</summary>
    public Tween? HideSequence
    {
        get => hideSequence;
        set
        {
            if (hideSequence == value) return;
            hideSequence?.Kill();
            hideSequence = value?.WhenCompleted(() => hidden?.Invoke()).WhenRewound(() => shown?.Invoke());
        }
    }

    /// <param name="duration">Seconds; 0 is at once, a negative one stands for <see cref="HideDuration"/>.</param>
    public void AnimateHide(Action? onComplete = null, float duration = -1)
    {
        if (duration == 0)
        {
            (hidden, shown) = (null, null);
            hideSequence?.Rewind();
            hideSequence?.Complete();
        }
        if (hideSequence is null or { IsComplete: true })
        {
            onComplete?.Invoke();
            return;
        }
        hidden = onComplete;
        hideSequence.Speed = SpeedFor(duration);
        hideSequence.PlayForwards();
    }

    /// <inheritdoc cref="AnimateHide"/>
    public void AnimateShow(Action? onComplete = null, float duration = -1)
    {
        if (duration == 0)
        {
            (hidden, shown) = (null, null);
            hideSequence?.Complete();
            hideSequence?.Rewind();
        }
        if (hideSequence is null or { Elapsed: 0 })
        {
            hideSequence?.Pause(); // it may have been told to hide in this very frame
            onComplete?.Invoke();
            return;
        }
        shown = onComplete;
        hideSequence.Speed = SpeedFor(duration);
        hideSequence.PlayBackwards();
    }

    public bool IsShowing() => hideSequence is null or { IsPlaying: true } or { Elapsed: 0 };
    public bool IsHidden() => hideSequence is { IsComplete: true };

    protected override void Destroyed() => hideSequence?.Kill();

    private float SpeedFor(float duration) => 1 / (duration < 0 ? HideDuration : duration);
}
