using Engine.Time;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

/// <summary>Something that takes its time, and then lets the next thing begin.</summary>
public delegate void Phase(Action next);

/// <summary>
/// What all transitions share. Each is played once, brought to its end once and put away once, at any moment; an animation
/// that answers twice or too late changes nothing any more.
/// </summary>
public abstract class TransitionHandler(TransitionTools tools) : ITransition
{
    private Stage stage;

    public event Action<ITransition>? OnComplete;

    public bool IsCompleted { get; private set; }
    protected TransitionTools Tools => tools;

    /// <summary>Comes before the way into the step, which is chosen anew afterwards; so nobody hears that the step stands.</summary>
    protected virtual bool IsInterlude => false;

    public void Execute()
    {
        if (stage != Stage.Waiting) return;
        stage = Stage.Running;
        Open();
        Run();
    }

    public void Complete()
    {
        if (stage != Stage.Running) return;
        stage = Stage.Finished;
        Finish();
        IsCompleted = true;
        var listeners = OnComplete;
        OnComplete = null;
        if (!IsInterlude) listeners?.Invoke(this);
    }

    public void Cleanup()
    {
        if (stage == Stage.Over) return;
        stage = Stage.Over;
        OnComplete = null;
        End();
    }

    /// <summary>Prepares the view for the step.</summary>
    protected abstract void Open();

    /// <summary>What is to be seen on the way.</summary>
    protected abstract void Run();

    /// <summary>Shows the final state, wherever the way has been left.</summary>
    protected abstract void Finish();

    /// <summary>Gives back all that is still held.</summary>
    protected abstract void End();

    /// <summary>
    /// Plays one phase after the other, and then completes the transition. Completing it earlier ends this; what begins after
    /// that goes on until the step is left.
    /// </summary>
    protected void Play(params Phase[] phases)
    {
        var begun = stage;
        Go(0);

        void Go(int at)
        {
            if (stage != begun || stage == Stage.Over) return;
            if (at == phases.Length)
            {
                Complete();
                return;
            }
            phases[at](Once(() => Go(at + 1)));
        }
    }

    /// <summary>Begins all at the same time, and is over with the last of them.</summary>
    protected static Phase Together(params Phase[] phases) => next =>
    {
        var left = phases.Length;
        foreach (var phase in phases)
            phase(Once(() =>
            {
                if (--left == 0) next();
            }));
    };

    protected static Phase Wait(float seconds) => next => WaitThen(seconds, next).Unawaited();

    /// <summary>A step may have a look of its own.</summary>
    protected void ApplyTheme(TimelineStep step)
    {
        if (step.StyledThemeOverride is { } theme) tools.FranchiseManager?.SetFranchiseData(theme);
        else tools.FranchiseManager?.RevertToDefaultFranchise();
    }

    private static Action Once(Action action)
    {
        var isDone = false;
        return () =>
        {
            if (isDone) return;
            isDone = true;
            action();
        };
    }

    private static async Task WaitThen(float seconds, Action next)
    {
        await Frames.Delay(seconds);
        next();
    }

    private enum Stage { Waiting, Running, Finished, Over }
}
