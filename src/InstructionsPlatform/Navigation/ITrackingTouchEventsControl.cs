using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>Counts taps and swipes that have no effect.</summary>
public interface ITrackingTouchEventsControl : IControl
{
    event Action? ReceivedInput;

    void Show(Action? onComplete = null);
    void Hide(Action? onComplete = null);
    void RestartTrackingEvents();
    int GetNumberOfSwipes();
    int GetNumberOfTaps();
}

/// <summary>The user has tapped or swiped while the view was busy.</summary>
public sealed class InputWithoutResponseEvent : EventArgument
{
    public string? SubModelName { get; init; }
    public string? PathName { get; init; }
    public string? StepName { get; init; }

    /// <summary>The activity that kept the view busy.</summary>
    public string? Context { get; init; }
    public int SwipeCount { get; init; }
    public int TapCount { get; init; }
}
