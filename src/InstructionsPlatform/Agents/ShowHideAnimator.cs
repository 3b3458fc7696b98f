using Engine.Motion;
using Engine.Objects;

namespace InstructionsPlatform.Agents;

/// <summary>
/// Plays one animation forwards to hide a panel and backwards to show it again. A new command reverses a running animation from
/// its present position; the callback of the interrupted command is never called.
/// </summary>
public sealed class ShowHideAnimator : Component
{
    private Tween? hideSequence;
    private Action? hidden, shown;

    /// <summary>The default duration in seconds.</summary>
    public float HideDuration { get; set; } = 0.5f;

    /// <summary>
    /// The animation: one second long, paused and kept, from the shown panel to the hidden one. Setting a new one kills the old
    /// one.
    /// </summary>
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

    /// <param name="duration">In seconds; 0 applies the end state at once, a negative value stands for <see cref="HideDuration"/>.</param>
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
            hideSequence?.Pause(); // hiding may have been started in this very frame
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
