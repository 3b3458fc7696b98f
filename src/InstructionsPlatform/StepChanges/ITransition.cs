namespace InstructionsPlatform.StepChanges;

/// <summary>
/// Changes the view from one step to the next. It can be completed at any time; the final state is the same as after the full
/// animation.
/// </summary>
public interface ITransition
{
    /// <summary>Raised once when the final state has been reached.</summary>
    event Action<ITransition>? OnComplete;

    bool IsCompleted { get; }

    void Execute();

    /// <summary>Jumps to the final state.</summary>
    void Complete();

    /// <summary>Removes everything that must not remain after the step, and stops all animations of the transition.</summary>
    void Cleanup();
}
