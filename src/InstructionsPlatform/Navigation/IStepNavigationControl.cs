using Engine.Layout;
using InstructionsPlatform.Agents;

namespace InstructionsPlatform.Navigation;

/// <summary>The bar below the model: back, the slider through all steps, and next.</summary>
public interface IStepNavigationControl : IControl, IShowHideControl, IInputLockable
{
    void Setup(int currentSliderIndex, int maxSliderIndex, int currentBookmarkIndex, bool shouldBackButtonBeInteractableInFirstStep);
    void SetSliderIndex(int index);

    /// <summary>Marks where bags are opened.</summary>
    void ShowBags(IReadOnlyList<(int Step, int Bag)> bags);
    void SetNextButtonLook(NextButtonLook look);
    void SetNextButtonText(string? text);
    void SetNextButtonVisibility(bool isVisible);
    void SetPreviousButtonVisibility(bool isVisible);
    void SetSliderVisibility(bool isVisible);

    /// <summary>The next button turns a wheel instead of taking clicks.</summary>
    void SetWaitOnNextButton(bool enableWait);

    /// <summary>Takes the clicks instead of the view; null gives them back.</summary>
    void SetNextButtonOverride(Action? callback);
    void SetBackButtonOverride(Action? callback);

    /// <summary>
    /// Lends the bar to a card or a moment. Disposing the answer gives it back, whatever has been set meanwhile; before each
    /// change of step the view takes back what is still lent.
    /// </summary>
    IDisposable Take(NavigationTaken taken);
    void TakeBack();

    UiRect GetNextButtonRect();
    UiRect GetPreviousButtonRect();

    /// <summary>The height that the bar covers, in pixels.</summary>
    float ComputeBottomOffset();
    void SetOccluded(StepNavigationOcclusionSettings occluded);
    void SetNextButtonEnabled(bool enabled);
    void SetPreviousButtonEnabled(bool enabled);
    void SetNextButtonLocked(bool locked);
    void SetPreviousButtonLocked(bool locked);
}

/// <summary>What a card or a moment does with the bar as long as it has it.</summary>
public sealed record NavigationTaken
{
    public static NavigationTaken All { get; } = new() { Slider = true, Previous = true, Next = true };

    // Those that are away meanwhile.
    public bool Slider { get; init; }
    public bool Previous { get; init; }
    public bool Next { get; init; }

    // What the buttons do instead.
    public Action? OnPrevious { get; init; }
    public Action? OnNext { get; init; }
}

/// <summary>What the bar shows beside its buttons.</summary>
public enum ProgressVisuals { None, ProgressBar, ProgressSlider }

/// <summary>An arrow, or that all is done.</summary>
public enum NextButtonLook { Classic, Complete }

/// <summary>Which buttons lie under another panel.</summary>
public readonly record struct StepNavigationOcclusionSettings(bool PreviousOccluded, bool NextOccluded);

/// <param name="CanSlideForward">To every step; otherwise only as far as the builder has been.</param>
public sealed record CreateStepNavigationOptions(bool CanSlideForward, ProgressVisuals ProgressVisuals);

public sealed class BackButtonClickedEventArgument : EventArgument;

public sealed class NextButtonClickedEventArgument : EventArgument;

/// <summary>The slider's handle stands over another step.</summary>
public sealed class SliderDragEventArgument : EventArgument
{
    public int SliderIndex { get; init; }
}

public sealed class SliderReleaseEventArgument : EventArgument;
