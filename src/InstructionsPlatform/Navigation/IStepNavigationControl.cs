using Engine.Objects;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>The bar below the model, with the buttons for the previous and the next step and the slider through all steps.</summary>
public interface IStepNavigationControl : IControl, IShowHideControl, IInputLockable
{
    void Setup(int currentSliderIndex, int maxSliderIndex, int currentBookmarkIndex, bool shouldBackButtonBeInteractableInFirstStep);
    void SetSliderIndex(int index);

    /// <summary>Marks the steps at which bags are opened.</summary>
    void ShowBags(IReadOnlyList<(int Step, int Bag)> bags);
    void SetNextButtonLook(NextButtonLook look);
    void SetNextButtonText(string? text);
    void SetNextButtonVisibility(bool isVisible);
    void SetPreviousButtonVisibility(bool isVisible);
    void SetSliderVisibility(bool isVisible);

    /// <summary>Shows a spinner on the next button, which then does not react to clicks.</summary>
    void SetWaitOnNextButton(bool enableWait);

    /// <summary>Sends the clicks of the next button to this callback instead of the view; null ends that.</summary>
    void SetNextButtonOverride(Action? callback);
    void SetBackButtonOverride(Action? callback);

    /// <summary>
    /// Reserves the bar for a card or a moment. Disposing the result restores the bar, with all changes that were made
    /// meanwhile. Before each change of step the view ends reservations that are still open.
    /// </summary>
    IDisposable Take(NavigationTaken taken);
    void TakeBack();

    UiRect GetNextButtonRect();
    UiRect GetPreviousButtonRect();

    /// <summary>The height in pixels that the bar covers.</summary>
    float ComputeBottomOffset();
    void SetOccluded(StepNavigationOcclusionSettings occluded);
    void SetNextButtonEnabled(bool enabled);
    void SetPreviousButtonEnabled(bool enabled);
    void SetNextButtonLocked(bool locked);
    void SetPreviousButtonLocked(bool locked);
}

/// <summary>The changes of the bar while a card or a moment uses it.</summary>
public sealed record NavigationTaken
{
    public static NavigationTaken All { get; } = new() { Slider = true, Previous = true, Next = true };

    // The elements that are hidden.
    public bool Slider { get; init; }
    public bool Previous { get; init; }
    public bool Next { get; init; }

    // The replaced actions of the buttons.
    public Action? OnPrevious { get; init; }
    public Action? OnNext { get; init; }
}

/// <summary>The kind of progress display beside the buttons.</summary>
public enum ProgressVisuals { None, ProgressBar, ProgressSlider }

/// <summary>The icon of the next button: an arrow, or a tick when everything is done.</summary>
public enum NextButtonLook { Classic, Complete }

/// <summary>Tells which buttons are covered by another panel.</summary>
public readonly record struct StepNavigationOcclusionSettings(bool PreviousOccluded, bool NextOccluded);

/// <param name="CanSlideForward">Whether the slider reaches all steps; otherwise only those that the builder has visited.</param>
public sealed record CreateStepNavigationOptions(bool CanSlideForward, ProgressVisuals ProgressVisuals);

public sealed class BackButtonClickedEventArgument : EventArgument;

public sealed class NextButtonClickedEventArgument : EventArgument;

/// <summary>The slider's handle has been dragged to another step.</summary>
public sealed class SliderDragEventArgument : EventArgument
{
    public int SliderIndex { get; init; }
}

public sealed class SliderReleaseEventArgument : EventArgument;
