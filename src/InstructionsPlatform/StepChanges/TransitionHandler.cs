using Engine.Time;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepChanges;

/// <summary>A phase of a transition. It calls <paramref name="next"/> when it has ended.</summary>
public delegate void Phase(Action next);

/// <summary>
/// The base of all transitions. Each one is executed, completed and cleaned up at most once, at any time. Animations that call
/// back twice or too late have no effect.
/// </summary>
public abstract class TransitionHandler(TransitionTools tools) : ITransition
{
    private Stage stage;

    public event Action<ITransition>? OnComplete;

    public bool IsCompleted { get; private set; }
    protected TransitionTools Tools => tools;

    /// <summary>
    /// Whether this is an interlude that reports its end, and the touches until then, in a way of its own. <see cref="OnComplete"/> is not
    /// raised then.
    /// </summary>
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

    /// <summary>Plays the animation.</summary>
    protected abstract void Run();

    /// <summary>Shows the final state, from any point of the animation.</summary>
    protected abstract void Finish();

    /// <summary>Releases everything that the transition still uses.</summary>
    protected abstract void End();

    /// <summary>
    /// Plays the phases one after the other and then completes the transition. Completing it earlier stops the phases. Phases
    /// that are started after the completion run until the step is left.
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

    /// <summary>Starts all phases at the same time and ends with the last of them.</summary>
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

    /// <summary>Applies the step's own theme, or the default one.</summary>
    protected void ApplyTheme(TimelineStep step)
    {
        if (step.StyledThemeOverride is { } theme) tools.FranchiseManager?.ApplyFranchiseData(theme);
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
