using Engine.Motion;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.StepView;

/// <summary>
/// An animation in the step's picture, one at a time. While it runs, it requests a high refresh rate. However it ends, the
/// request is released and the callback is called exactly once.
/// </summary>
internal sealed class Effect(Presentation presentation)
{
    private Tween? running;
    private IDisposable? quickPictures;
    private Action? onComplete;

    public bool IsRunning => running is not null;

    /// <summary>Whether <see cref="Finish"/> is skipping the rest: what happens meanwhile is not heard.</summary>
    public bool IsSkipping { get; private set; }

    /// <summary>Starts an animation. A previous one must have been ended by <see cref="Stop"/> or <see cref="Finish"/>.</summary>
    public void Run(Tween motion, Action? onComplete = null)
    {
        quickPictures = presentation.BeginHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        this.onComplete = onComplete;
        running = motion.On(presentation).WhenEnded(() => End(motion));
    }

    /// <summary>Ends the animation in its present state.</summary>
    public void Stop()
    {
        // The callback may start the next animation of a sequence, which is stopped too.
        while (running is { } motion)
        {
            motion.Kill();
            End(motion); // an animation whose end is already being reported cannot be killed any more
        }
    }

    /// <summary>Ends the animation in its final state.</summary>
    public void Finish()
    {
        IsSkipping = true;
        while (running is { } motion)
        {
            motion.CompleteAll();
            End(motion);
        }
        IsSkipping = false;
    }

    /// <summary>Pauses the animation, and releases the request for a high refresh rate.</summary>
    public void Pause()
    {
        running?.Pause();
        quickPictures?.Dispose();
    }

    public void Resume()
    {
        if (running is not { IsPlaying: false } motion) return;
        quickPictures = presentation.BeginHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        motion.Play();
    }

    private void End(Tween motion)
    {
        if (running != motion) return;
        running = null;
        quickPictures?.Dispose();
        var answer = onComplete;
        onComplete = null;
        answer?.Invoke();
    }
}
