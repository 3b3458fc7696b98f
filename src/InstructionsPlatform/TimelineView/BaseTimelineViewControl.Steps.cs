using System.Globalization;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.TimelineView;

// Changes the steps. However a change is requested, only one transition runs at a time, and it always belongs to the current
// step of the timeline.
public partial class BaseTimelineViewControl
{
    private const double LandingSeconds = 0.6;

    private IInstructionsTimeline? timeline;
    private TimelinePlayer? player;
    private TransitionSelector? selector;
    private TransitionTools? tools;
    private TimelineCompletedHandler completedHandler = null!;

    /// <summary>
    /// Whether the step covers the screen, or with a window some of it, in place of a model and its panels, which then replace it all at
    /// once.
    /// </summary>
    private bool isPageShown;

    /// <summary>Shows the step that the timeline has reached while <see cref="OnStepReached"/> delays it; otherwise null.</summary>
    private Action? showReachedStep;

    internal ITransition? Transition => player?.CurrentTransition;

    /// <summary>Whether the reached step appears only after the confetti.</summary>
    internal bool IsStepDelayed => showReachedStep is not null;

    /// <summary>Whether a card or pictures cover the step.</summary>
    internal bool IsStepCovered => closeCard is not null || endOptions is not null;

    protected internal IInstructionsTimeline Timeline => timeline!;
    private StepCameraData? CameraOfStep => (timeline!.GetCurrentStep() as BiStep)?.CurrentView.CameraData;

    public void OpenTimeline(IInstructionsTimeline timeline)
    {
        player?.Cleanup();
        this.timeline = timeline;
        var first = GetFirstStep(timeline);
        StepNavigation.Setup(first, timeline.StepCount - 1, -1, shouldBackButtonBeInteractableInFirstStep: options.HasPathBefore);
        StepNavigation.ShowBags([.. timeline.Timeline.OfType<BiStep>().SelectMany(static step => step.Bags,
            static (step, bag) => (step.IndexInCurrentTimeline, bag))
            .Where(static one => one.bag > 0).DistinctBy(static one => one.bag)]);
        player = new(timeline);
        player.StepChanged += OnStepChanged;
        tools = CreateTools(timeline);
        selector = new(CreateInstructionsTransitionSelector(tools, timeline, Continue), new NonBiTransitionSelector(tools));
        completedHandler = new(choiceMoment, options.Choices, StepNavigation, () => Notify(new PathCompleteEventArgument()));
        TellWhatIsShown(timeline, first);
        player.Change(() =>
        {
            player.OnStepRequest(first);
            HandleSelectTransition(isContinuationTransition: false);
        });
    }

    public void GoToStep(string stepName)
    {
        if (timeline is null)
        {
            ZEKOLogger.LogError(ZORVPlatformLogCategories.BiPlayer, "Not initialized yet!");
            return;
        }
        var found = int.TryParse(stepName, CultureInfo.InvariantCulture, out var number)
            ? timeline.Timeline.FirstOrDefault(step => step is BiStep building && building.ChronologicalIndex + 1 == number)
            : timeline.Timeline.FirstOrDefault(step => stepName.Equals(step.Name, StringComparison.OrdinalIgnoreCase)
                || ("Step " + stepName).Equals(step.Name, StringComparison.OrdinalIgnoreCase));
        if (found is not null) GoTo(found.IndexInCurrentTimeline);
        else ZEKOLogger.LogError(ZORVPlatformLogCategories.BiPlayer, $"Invalid step {stepName}");
    }

    protected virtual int GetFirstStep(IInstructionsTimeline timeline) => timeline.Cursor;

    protected virtual InstructionsTransitionSelector CreateInstructionsTransitionSelector(TransitionTools tools,
        IInstructionsTimeline timeline, Action continuation) =>
        new(tools, timeline, continuation);

    /// <summary>Called when the next button has led to another step.</summary>
    /// <param name="show">Shows the new step. Until it is called, the previous step stays visible in its final state.</param>
    protected virtual void OnStepReached(TimelineStep from, TimelineStep reached, Action show)
    {
        var losesModel = reached is not BiStep step || tools!.BagService?.GetBagIndexToShow(step) > 0;
        if (HasLanding(from) && losesModel) ShowLater(LandingSeconds, show).Unawaited();
        else show();
    }

    protected static async Task ShowLater(double seconds, Action show)
    {
        await Frames.Delay(seconds);
        show();
    }

    /// <summary>Called when a step stands: its transition has ended, or the builder has not waited for it.</summary>
    protected virtual void OnStepShown(TimelineStep step) { }

    protected virtual void OnStepChanged(TimelineStep step)
    {
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.BiPlayer, $"To step {GetFormattedStepName(step)}");
        alignmentElements?.ClearInspectedElements();
        resetCamera.Hide(); // the camera leaves the old step, and the new one may have no model to turn
        Notify(new StepChangedEventArgument(step));
    }

    /// <summary>Handles the next button. Elements that cover the step have priority.</summary>
    private void HandleNextButtonClick()
    {
        if (player is null || timeline is null) return;
        if (ElementOverview.State == ElementOverviewState.Fullscreen)
        {
            ElementOverview.Show(ElementOverviewState.Open);
            return;
        }
        switch (player.CurrentTransition)
        {
            case BagOpeningTransitionHandler bag: bag.Proceed(); return;
            case MediaBagOpeningTransition { IsCompleted: false } bag: bag.Proceed(); return;
            case GlowInTheDarkTransitionHandler: return;
        }
        StepVisualizer.ClearResetCameraPositionFlag();
        if (showReachedStep is { } show) show(); // the user does not wait for the delayed step
        else if (timeline.IsFinished && player.CurrentTransition is { IsCompleted: false } arriving) arriving.Complete();
        else if (timeline.IsFinished)
        {
            completedHandler.HandleCompletedTimeline();
            if (choiceMoment is { IsVisible: true }) topPanel.ShowAbove(choiceMoment);
        }
        else player.Change(GoOn);
    }

    private void HandleBackButtonClick()
    {
        if (player is null) return;
        StepVisualizer.ClearResetCameraPositionFlag();
        if (HideChoices())
        {
            StepNavigation.TakeBack();
            return;
        }
        if (options.HasPathBefore && timeline!.Cursor == 0)
        {
            Notify(new PreviousPathEventArgument());
            return;
        }
        if (ElementOverview.State == ElementOverviewState.Fullscreen) ElementOverview.OnElementPreviewComplete = null;
        player.Change(() =>
        {
            var left = CameraOfStep;
            player.OnPreviousStep();
            HandleSelectInstantTransition();
            if (left is not null && CameraOfStep?.WillMove(left) == true) Presentation.Dissolve(); // no eye can follow such a leap
        });
    }

    private bool HideChoices()
    {
        if (choiceMoment is not { IsVisible: true }) return false;
        Presentation.Dissolve();
        choiceMoment.Hide();
        topPanel.ReturnToItsPlace();
        return true;
    }

    /// <summary>Handles the escape key: it closes the top-most element, or the view itself if there is none.</summary>
    private void OnBackKeyPressed()
    {
        if (endOptions is not null && timeline?.GetCurrentStep() is BiStep { CurrentView: var shown })
            Notify(new ViewChangeEventArgument { SelectedViewInfo = shown });
        else if (conflictingElements?.IsShowing() == true) conflictingElements.Hide();
        else if (closeCard is not null) CloseCard();
        else if (alignmentElements?.IsShowing() == true) alignmentElements.HideImmediate(); // opened by itself, after the list of parts
        else if (choiceMoment is { IsVisible: true }) HandleBackButtonClick();
        else if (ElementOverview.State == ElementOverviewState.Fullscreen) ElementOverview.Show(ElementOverviewState.Open);
        else Close();
    }

    private void Close()
    {
        showReachedStep?.Invoke(); // a step that is still delayed is counted as shown
        Notify(new SetScreenRefreshEventArgument { RefreshRate = options.AppSettings.MaxRefreshRate });
        Notify(new ExitTimelineEventArgument());
    }

    /// <summary>Whether the step shows pieces above their places, which land when the builder goes on.</summary>
    private bool HasLanding(TimelineStep step) =>
        step is BiStep { CurrentView.Explosions.Count: > 0 } && !Abstraction.DebugSettings.DataModel.skipTransitions;

    private void GoOn()
    {
        var from = timeline!.GetCurrentStep()!;
        player!.OnNextStep();
        if (HasLanding(from))
        {
            Presentation.Dissolve();
            tools!.ExplosionsManager.RevertExplosions(ExplosionMask.All); // the builder has put it there
        }
        Action? show = null;
        showReachedStep = show = () =>
        {
            // Another step may have been requested meanwhile.
            if (showReachedStep == show) player.Change(() => HandleSelectTransition(isContinuationTransition: false));
        };
        OnStepReached(from, timeline.GetCurrentStep()!, show);
    }

    /// <summary>Goes to a step without a transition.</summary>
    private void GoTo(int index) => player?.Change(() =>
    {
        if (index == timeline!.Cursor && showReachedStep is null && player.CurrentTransition is { IsCompleted: true }) return;
        player.OnStepRequest(index);
        HandleSelectInstantTransition();
    });

    private void GoToOverviewStep()
    {
        if ((timeline?.GetCurrentStep() as QbxfStep)?.FindParentMultiBuild() is not { } copy) return;
        if (timeline.Timeline.Skip(timeline.Cursor).OfType<MultiBuildOverviewStep>()
            .FirstOrDefault(step => step.MultiBuild.Parent == copy.Parent) is not { } overview) return;
        player!.Change(() =>
        {
            player.OnStepRequest(overview.IndexInCurrentTimeline);
            HandleSelectTransition(isContinuationTransition: false);
        });
    }

    /// <summary>Starts the transition into the step after an interlude, unless the interlude was interrupted.</summary>
    private void Continue()
    {
        if (!player!.IsEnding) player.Change(() => HandleSelectTransition(isContinuationTransition: true));
    }

    private void HandleSelectTransition(bool isContinuationTransition)
    {
        if (Abstraction.DebugSettings.DataModel.skipTransitions) HandleSelectInstantTransition();
        else Start(() => selector!.SelectTransition(timeline!.GetPreviousStep(), timeline.GetCurrentStep()!, isContinuationTransition));
    }

    private void HandleSelectInstantTransition() =>
        Start(() => selector!.SelectInstantTransition(timeline!.GetPreviousStep(), timeline.GetCurrentStep()!));

    private void Start(Func<ITransition> select)
    {
        // The selection may clear the stage, and a transition that still runs would leave its last picture there.
        player!.Cleanup();
        var transition = select();
        var isStory = transition is ImageTransition or VideoTransition;
        var clearsStage = isStory || transition is BagOpeningTransitionHandler or MediaBagOpeningTransition or RightVsWrongTransition
            or MultiBuildOverviewTransition;
        // The first step appears out of the loading screen.
        if (isPageShown || clearsStage && timeline!.GetPreviousStep() is not null) Presentation.Dissolve();
        isPageShown = isStory || transition is AlignmentValidationTransition or RightVsWrongTransition or MultiBuildOverviewTransition
            || timeline!.GetCurrentStep() is BiStep { HasAdvCalloutsData: true };
        showReachedStep = null;
        CloseCard();
        HideChoices();
        StepNavigation.TakeBack();
        if (transition is MediaBagOpeningTransition) transition.OnComplete += _ => OnStoryBagOpened();
        if (transition is not BagOpeningTransitionHandler) transition.OnComplete += OnTransitionComplete;
        touches.RestartTrackingEvents();
        player.StartTransition(transition);
    }

    /// <summary>Goes to the next step automatically after the bag of the story has been opened.</summary>
    private void OnStoryBagOpened()
    {
        if (player!.IsEnding || timeline!.IsFinished) return;
        player.Change(() =>
        {
            player.OnNextStep();
            HandleSelectTransition(isContinuationTransition: true);
        });
    }

    private void OnTransitionComplete(ITransition transition)
    {
        ReportTouches(transition.GetType().Name, touches.GetNumberOfTaps(), touches.GetNumberOfSwipes());
        if (!player!.IsEnding) OnStepShown(timeline!.GetCurrentStep()!);
    }

    private void ReportTouches(string context, int taps, int swipes)
    {
        if (taps + swipes == 0 || timeline?.GetCurrentStep() is not { Name.Length: > 0 } step) return;
        Notify(new InputWithoutResponseEvent
        {
            Context = context,
            TapCount = taps,
            SwipeCount = swipes,
            StepName = step.Name,
            PathName = path.Name,
            SubModelName = path.RootSubBuildName,
        });
    }

    private static string GetFormattedStepName(TimelineStep step) =>
        string.Create(CultureInfo.InvariantCulture,
            $"{step.IndexInCurrentTimeline + 1}{(step is BiStep building ? $"/ {building.ChronologicalIndex + 1}" : "")} / {step.Name}");
}
