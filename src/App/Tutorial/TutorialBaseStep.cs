namespace App.Tutorial;

/// <summary>All steps in their order.</summary>
public sealed record TutorialStepCollection(params IReadOnlyList<TutorialBaseStep> AvailableSteps);

/// <summary>Something that a new user is shown once. It decides itself when to show, and when it has been understood.</summary>
public abstract class TutorialBaseStep(string id)
{
    /// <summary>It stands in the user's file, so it never changes.</summary>
    public string ID => id;

    /// <summary>With the step's id.</summary>
    public event Action<string>? OnStepResolved;

    /// <summary>Begins to watch for its moment.</summary>
    public abstract void Configure();

    /// <summary>Stops watching.</summary>
    public abstract void ResetStep();

    protected void TellResolved() => OnStepResolved?.Invoke(id);

    public override string ToString() => GetType().Name;
}
