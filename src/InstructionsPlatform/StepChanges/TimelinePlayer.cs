using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepChanges;

public sealed class TimelinePlayer(IInstructionsTimeline timeline) : ITimelinePlayer
{
    private readonly Queue<Action> waiting = [];
    private TimelineStep? previouslyTransitionedToStep;
    private bool isChanging;

    public event Action<TimelineStep>? BeforeStepChange;
    public event Action<TimelineStep>? StepChanged;

    public ITransition? CurrentTransition { get; private set; }
    public bool IsEnding { get; private set; }

    public void Change(Action change)
    {
        waiting.Enqueue(change);
        if (isChanging) return;
        isChanging = true;
        try
        {
            while (waiting.TryDequeue(out var next)) next();
        }
        finally
        {
            isChanging = false;
            waiting.Clear(); // changes that waited for a failed one would start from the wrong step
        }
    }

    public void OnStepRequest(int stepIndex) => timeline.SetCursor(stepIndex);
    public void OnPreviousStep() => timeline.Previous();

    public void OnNextStep()
    {
        Cleanup();
        var left = timeline.GetCurrentStep();
        if (left is not null) BeforeStepChange?.Invoke(left);
        timeline.Next();
        // The builder may return before the next step is shown: that is a change, too.
        if (timeline.GetCurrentStep() != left) previouslyTransitionedToStep = null;
    }

    public void StartTransition(ITransition transition)
    {
        Cleanup();
        NotifyStepChanged();
        CurrentTransition = transition;
        transition.Execute();
    }

    public void Cleanup()
    {
        if (CurrentTransition is not { } transition) return;
        IsEnding = true;
        try
        {
            if (!transition.IsCompleted) transition.Complete();
        }
        finally
        {
            CurrentTransition = null; // an error in the clean-up must not block the next transition
            try { transition.Cleanup(); }
            finally { IsEnding = false; }
        }
    }

    private void NotifyStepChanged()
    {
        var step = timeline.GetCurrentStep();
        if (step == previouslyTransitionedToStep) return;
        previouslyTransitionedToStep = step;
        if (step is not null) StepChanged?.Invoke(step);
    }
}
