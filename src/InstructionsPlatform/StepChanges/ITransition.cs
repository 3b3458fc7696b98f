namespace InstructionsPlatform.StepChanges;

/// <summary>
/// Takes the view from one step to the next. It may be brought to its end at any moment: the final state is the same, whether
/// one has watched it or not.
/// </summary>
public interface ITransition
{
    /// <summary>Once, when the final state stands.</summary>
    event Action<ITransition>? OnComplete;

    bool IsCompleted { get; }

    void Execute();

    /// <summary>Jumps to the final state.</summary>
    void Complete();

    /// <summary>Takes away what must not outlive the step; nothing of it runs afterwards.</summary>
    void Cleanup();
}
