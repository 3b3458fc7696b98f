namespace App.Start.Tutorial;

/// <summary>All tutorial steps in their order.</summary>
public sealed record TutorialStepCollection(params IReadOnlyList<TutorialBaseStep> AvailableSteps);

/// <summary>Something that is shown to each new user once. The step decides when it is shown and when it is completed.</summary>
public abstract class TutorialBaseStep(string id)
{
    /// <summary>The step's identifier. It is stored in the user's file and must never change.</summary>
    public string ID => id;

    /// <summary>Raised with the step's identifier when it is completed.</summary>
    public event Action<string>? OnStepResolved;

    /// <summary>Starts listening for the events that show the step.</summary>
    public abstract void Configure();

    /// <summary>Stops listening.</summary>
    public abstract void ResetStep();

    protected void TellResolved() => OnStepResolved?.Invoke(id);

    public override string ToString() => GetType().Name;
}
