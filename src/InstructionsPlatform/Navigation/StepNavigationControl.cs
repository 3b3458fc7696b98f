/*
 * Connects the previous and next buttons and the step slider with the rest of the app. User input
 * arrives through the presentation's events, is limited or redirected here, and goes to the parent
 * as a notification or to a callback that replaces it. The visibility of the three parts depends
 * on the has flags, on loans and on a running drag; ShowParts combines them and must run after a
 * change to any of these. Setup gives the range and the first step, and has to come before
 * SetSliderIndex can accept steps beyond 0.
 */
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using InstructionsPlatform.Tracking;

namespace InstructionsPlatform.Navigation;

internal sealed class StepNavigationAgent() : Agent<IStepNavigationControl, CreateStepNavigationOptions>(static (made, options) =>
    new StepNavigationControl(made.Presentation<StepNavigationPresentation>(), new(), made.Parent, made.Service<IAudioManager>(), options));

public sealed class StepNavigationControl : Control<StepNavigationPresentation, Abstraction>, IStepNavigationControl
{
    private const string NextButtonSound = "StepNavigation.nextButtonSound", BackButtonSound = "StepNavigation.backButtonSound",
        TimelineSound = "StepNavigation.timelineSound";

    private readonly IAudioManager audioManager;
    private readonly CreateStepNavigationOptions options;
    /// <summary>
    /// Parts that others have taken over, oldest first. The order matters, because the newest loan
    /// with a callback handles a click.
    /// </summary>
    private readonly List<Loan> loans = [];
    private bool hasSlider = true, hasPrevious = true, hasNext = true, isDragging, shouldBackButtonBeInteractableInFirstStep;
    /// <summary>
    /// maxHandleValue is the furthest step that dragging may reach; maxSliderIndex is the last step
    /// of the range.
    /// </summary>
    private int maxHandleValue, maxSliderIndex;
    private Action? nextButtonOverride, backButtonOverride;

    public StepNavigationControl(StepNavigationPresentation presentation, Abstraction abstraction, IMediator parent,
        IAudioManager audioManager, CreateStepNavigationOptions options)
        : base(presentation, abstraction, parent)
    {
        (this.audioManager, this.options) = (audioManager, options);
        presentation.SetProgressVisuals(options.ProgressVisuals);
        presentation.NextButtonClicked += OnNextButtonClicked;
        presentation.PreviousButtonClicked += OnBackButtonClicked;
        presentation.Slider.DragStarted += OnSliderDraggingStarted;
        presentation.Slider.OnProgressChanged += OnSliderDraggedValueChanged;
        presentation.Slider.DragEnded += OnSliderDraggingReleased;
    }

    public void Setup(int currentSliderIndex, int maxSliderIndex, int currentBookmarkIndex, bool shouldBackButtonBeInteractableInFirstStep)
    {
        this.shouldBackButtonBeInteractableInFirstStep = shouldBackButtonBeInteractableInFirstStep;
        // A drag from before the setup is dropped, and its release then sends nothing.
        isDragging = false;
        (maxHandleValue, this.maxSliderIndex) = (options.CanSlideForward ? maxSliderIndex : currentSliderIndex, maxSliderIndex);
        // The range comes first, so that the step set below lies within it.
        Presentation.SetStepRange(maxSliderIndex);
        // Progress bars are shown only for changes.
        if (options.ProgressVisuals == ProgressVisuals.ProgressSlider) SetSliderIndex(currentSliderIndex);
        Show();
    }

    public void SetSliderIndex(int index)
    {
        // Steps outside the range change neither the buttons nor the slider.
        if (index < 0 || index > maxSliderIndex) return;
        // Grows with the user's progress and does not shrink on the way back. If sliding forward
        // is not allowed and setup began at step 3, moving on to 4 raises the limit to 4, and
        // returning to 2 keeps it there.
        maxHandleValue = Math.Max(maxHandleValue, index);
        SetPreviousButtonEnabled(index != 0 || shouldBackButtonBeInteractableInFirstStep);
        Presentation.SetSliderIndex(index);
    }

    public void ShowBags(IReadOnlyList<(int Step, int Bag)> bags)
    {
        Presentation.Slider.ShowBags(bags);
        // Several bags may be opened at one step, which gets a single dot.
        Presentation.Slider.ShowBagsDots([.. bags.Select(static bag => bag.Step).Distinct()]);
    }

    public void SetNextButtonLook(NextButtonLook look)
    {
        Presentation.SetNextButton(look == NextButtonLook.Complete
            ? StepNavigationPresentation.CompletedLook
            : StepNavigationPresentation.NextLook);
        // Completing must be possible even if the button was disabled before. The other look
        // leaves the enabled state as it is.
        if (look == NextButtonLook.Complete) SetNextButtonEnabled(true);
    }

    /// <summary>
    /// Starts from the normal next look, so it also replaces the completed look. Null or an empty
    /// text removes the padding together with the text.
    /// </summary>
    public void SetNextButtonText(string? text) =>
        Presentation.SetNextButton(StepNavigationPresentation.NextLook with
        {
            Text = text ?? "",
            HasPadding = !string.IsNullOrEmpty(text),
        });

    public void SetNextButtonVisibility(bool isVisible) => SetVisible(hasSlider, hasPrevious, isVisible);
    public void SetPreviousButtonVisibility(bool isVisible) => SetVisible(hasSlider, isVisible, hasNext);
    public void SetSliderVisibility(bool isVisible) => SetVisible(isVisible, hasPrevious, hasNext);
    public void SetWaitOnNextButton(bool enableWait) => Presentation.NextButton.SetWaiting(enableWait);
    /// <summary>
    /// Null brings back the notification, also for the back button. A callback from a loan goes
    /// before this one.
    /// </summary>
    public void SetNextButtonOverride(Action? callback) => nextButtonOverride = callback;
    public void SetBackButtonOverride(Action? callback) => backButtonOverride = callback;

    /// <summary>
    /// Hides the taken parts and redirects clicks to the loan's callbacks until the result is
    /// disposed or TakeBack is called.
    /// </summary>
    public IDisposable Take(NavigationTaken taken)
    {
        var loan = new Loan(this, taken);
        loans.Add(loan);
        ShowParts();
        return loan;
    }

    public void TakeBack()
    {
        // Disposing one of these loans later has no effect, since it is no longer in the list.
        loans.Clear();
        ShowParts();
    }

    public UiRect GetNextButtonRect() => Presentation.NextButton.Rect;
    public UiRect GetPreviousButtonRect() => Presentation.PreviousButton.Rect;
    public float ComputeBottomOffset() => StepNavigationPresentation.GetCameraPadding(options.ProgressVisuals);

    /// <summary>Does nothing: the panels leave the buttons uncovered.</summary>
    public void SetOccluded(StepNavigationOcclusionSettings occluded) { }

    public void SetNextButtonEnabled(bool enabled) => Presentation.NextButton.SetEnabled(enabled);
    public void SetPreviousButtonEnabled(bool enabled) => Presentation.PreviousButton.SetEnabled(enabled);
    public void SetNextButtonLocked(bool locked) => Presentation.NextButton.SetLocked(locked);
    public void SetPreviousButtonLocked(bool locked) => Presentation.PreviousButton.SetLocked(locked);
    public void EnableInput() => Presentation.EnableInput();
    public void DisableInput() => Presentation.DisableInput();

    /// <summary>
    /// Loans are left out: a bar whose parts are all taken still counts as showing.
    /// </summary>
    public override bool IsShowing() => Presentation.IsShowing() && (hasSlider || hasPrevious || hasNext);
    public override bool IsHidden() => !IsShowing();
    public void ShowImmediate(Action? onComplete = null) => Show(onComplete);
    public void HideImmediate(Action? onComplete = null) => Hide(onComplete);

    /// <summary>
    /// Makes all three parts visible again, including those hidden one by one. The callback runs at
    /// once, without waiting for the parts' animation.
    /// </summary>
    public void Show(Action? onComplete = null)
    {
        SetVisible(true, true, true);
        onComplete?.Invoke();
    }

    public void Hide(Action? onComplete = null)
    {
        SetVisible(false, false, false);
        onComplete?.Invoke();
    }

    private void SetVisible(bool slider, bool previous, bool next)
    {
        (hasSlider, hasPrevious, hasNext) = (slider, previous, next);
        ShowParts();
    }

    /// <summary>Updates the visibility of the elements. The slider stays visible while it is being dragged.</summary>
    private void ShowParts()
    {
        // Hiding the slider under the finger would break off the drag, so a drag outweighs both
        // the flag and the loans.
        Presentation.Slider.Get<ElementShowHideTween>()!.IsVisible = isDragging
            || hasSlider && !loans.Exists(static loan => loan.Taken.Slider);
        Presentation.PreviousButton.Get<ElementShowHideTween>()!.IsVisible = hasPrevious
            && !loans.Exists(static loan => loan.Taken.Previous);
        Presentation.NextButton.Get<ElementShowHideTween>()!.IsVisible = hasNext && !loans.Exists(static loan => loan.Taken.Next);
    }

    private void OnSliderDraggingStarted(int index)
    {
        isDragging = true;
        ShowParts();
    }

    private void OnSliderDraggedValueChanged(int index)
    {
        // Compares the step before it is limited, so pulling beyond the limit makes no sound.
        if (index <= maxHandleValue) audioManager.PlaySfx(TimelineSound, shouldChangePitch: true);
        // With a limit of 4, dragging to 7 sets and reports step 4.
        index = Math.Min(index, maxHandleValue);
        SetSliderIndex(index);
        Notify(new SliderDragEventArgument { SliderIndex = index });
    }

    private void OnSliderDraggingReleased()
    {
        // False if Setup ran during the drag.
        if (!isDragging) return;
        isDragging = false;
        // Comes after isDragging is cleared, so that a slider hidden or taken during the drag
        // disappears now.
        ShowParts();
        Notify(new SliderReleaseEventArgument());
        Notify(TrackingEventFactory.SliderUsedEvent());
    }

    private void OnNextButtonClicked()
    {
        audioManager.PlaySfx(NextButtonSound);
        // Runs exactly one of three: the callback of the newest loan that has one, else the
        // override, else the notification. A newer loan without a callback for this button does
        // not hide an older one's.
        if ((loans.FindLast(static loan => loan.Taken.OnNext is not null)?.Taken.OnNext ?? nextButtonOverride) is { } instead) instead();
        else Notify(new NextButtonClickedEventArgument());
    }

    private void OnBackButtonClicked()
    {
        audioManager.PlaySfx(BackButtonSound);
        if ((loans.FindLast(static loan => loan.Taken.OnPrevious is not null)?.Taken.OnPrevious ?? backButtonOverride) is { } instead)
            instead();
        else Notify(new BackButtonClickedEventArgument());
    }

    private sealed class Loan(StepNavigationControl bar, NavigationTaken taken) : IDisposable
    {
        public NavigationTaken Taken => taken;

        public void Dispose()
        {
            // Remove returns false on a second Dispose or after TakeBack, and then the parts need
            // no update.
            if (bar.loans.Remove(this)) bar.ShowParts();
        }
    }
}
