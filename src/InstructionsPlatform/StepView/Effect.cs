using Engine.Motion;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Something on the step's picture that takes time, one at a time. While it runs it asks for quick pictures; that, and whoever
/// waits for it, ends once, however it ends.
/// </summary>
internal sealed class Effect(Presentation presentation)
{
    private Tween? running;
    private IDisposable? quickPictures;
    private Action? onComplete;

    public bool IsRunning => running is not null;

    /// <summary>The one before must have been ended, in the way that suits it.</summary>
    public void Run(Tween motion, Action? onComplete = null)
    {
        quickPictures = presentation.BeginHighRefreshRate(HighRefreshRateType.ThreeDimensional);
        this.onComplete = onComplete;
        running = motion.On(presentation).WhenEnded(() => End(motion));
    }

    /// <summary>Everything stays as it is at this moment.</summary>
    public void Stop()
    {
        // An answer may begin the next one of its chain; that is cut short as well.
        while (running is { } motion)
        {
            motion.Kill();
            End(motion); // one that is about to say that it is over cannot be killed any more
        }
    }

    /// <summary>Jumps to the end.</summary>
    public void Finish()
    {
        while (running is { } motion)
        {
            motion.CompleteAll();
            End(motion);
        }
    }

    /// <summary>Stands still, and so can the picture.</summary>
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
