using System.Globalization;
using Foundation.Logging;
using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.TimelineView;

// The way from step to step. Whatever leads there, one transition at a time is started, and always for the step where the
// timeline stands.
public partial class BaseTimelineViewControl
{
    private IInstructionsTimeline? timeline;
    private TimelinePlayer? player;
    private TransitionSelector? selector;
    private TransitionTools? tools;
    private TimelineCompletedHandler completedHandler = null!;

    /// <summary>The timeline has gone on, and something keeps the new step back for a moment.</summary>
    private Action? showReachedStep;

    protected IInstructionsTimeline Timeline => timeline!;

    public void OpenTimeline(IInstructionsTimeline timeline)
    {
        player?.Cleanup();
        this.timeline = timeline;
        var first = GetFirstStep(timeline);
        StepNavigation.Setup(first, timeline.StepCount - 1, -1, shouldBackButtonBeInteractableInFirstStep: options.HasPathBefore);
        StepNavigation.ShowBags([.. timeline.Timeline.OfType<BiStep>().SelectMany(static step => step.Bags, static (step, bag) => (step.IndexInCurrentTimeline, bag))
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
            : timeline.Timeline.FirstOrDefault(step => stepName.Equals(step.Name, StringComparison.OrdinalIgnoreCase) || ("Step " + stepName).Equals(step.Name, StringComparison.OrdinalIgnoreCase));
        if (found is not null) GoTo(found.IndexInCurrentTimeline);
        else ZEKOLogger.LogError(ZORVPlatformLogCategories.BiPlayer, $"Invalid step {stepName}");
    }

    protected virtual int GetFirstStep(IInstructionsTimeline timeline) => timeline.Cursor;

    protected virtual InstructionsTransitionSelector CreateInstructionsTransitionSelector(TransitionTools tools, IInstructionsTimeline timeline, Action continuation) =>
        new(tools, timeline, continuation);

    /// <summary>"Next" has led to another step.</summary>
    /// <param name="show">Shows it. Until then the step before it stands as it was when it was done.</param>
    protected virtual void OnStepReached(TimelineStep from, TimelineStep reached, Action show) => show();

    protected virtual void OnStepChanged(TimelineStep step)
    {
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.BiPlayer, $"To step {GetFormattedStepName(step)}");
        alignmentElements?.ClearInspectedElements();
        Notify(new StepChangedEventArgument(step));
    }

    /// <summary>The first that fits: a press may belong to something that lies over the step.</summary>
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
        if (showReachedStep is { } show) show(); // he cannot wait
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
            player.OnPreviousStep();
            HandleSelectInstantTransition();
        });
    }

    private bool HideChoices()
    {
        if (choiceMoment is not { IsVisible: true }) return false;
        choiceMoment.Hide();
        topPanel.ReturnToItsPlace();
        return true;
    }

    /// <summary>Escape leaves what lies on top; that may be the view itself.</summary>
    private void OnBackKeyPressed()
    {
        if (endOptions is not null && timeline?.GetCurrentStep() is BiStep { CurrentView: var shown }) Notify(new ViewChangeEventArgument { SelectedViewInfo = shown });
        else if (closeCard is not null) CloseCard();
        else if (choiceMoment is { IsVisible: true }) HandleBackButtonClick();
        else if (ElementOverview.State == ElementOverviewState.Fullscreen) ElementOverview.Show(ElementOverviewState.Open);
        else Close();
    }

    private void Close()
    {
        showReachedStep?.Invoke(); // what has been reached is kept
        Notify(new SetScreenRefreshEventArgument { RefreshRate = options.AppSettings.MaxRefreshRate });
        Notify(new ExitTimelineEventArgument());
    }

    private void GoOn()
    {
        var from = timeline!.GetCurrentStep()!;
        player!.OnNextStep();
        Action? show = null;
        showReachedStep = show = () =>
        {
            // Another way may have been taken meanwhile.
            if (showReachedStep == show) player.Change(() => HandleSelectTransition(isContinuationTransition: false));
        };
        OnStepReached(from, timeline.GetCurrentStep()!, show);
    }

    /// <summary>Without any movement.</summary>
    private void GoTo(int index) => player?.Change(() =>
    {
        if (index == timeline!.Cursor && showReachedStep is null && player.CurrentTransition is { IsCompleted: true }) return;
        player.OnStepRequest(index);
        HandleSelectInstantTransition();
    });

    private void GoToOverviewStep()
    {
        if ((timeline?.GetCurrentStep() as QbxfStep)?.FindParentMultiBuild() is not { } copy) return;
        if (timeline.Timeline.Skip(timeline.Cursor).OfType<MultiBuildOverviewStep>().FirstOrDefault(step => step.MultiBuild.Parent == copy.Parent) is not { } overview) return;
        player!.Change(() =>
        {
            player.OnStepRequest(overview.IndexInCurrentTimeline);
            HandleSelectTransition(isContinuationTransition: false);
        });
    }

    /// <summary>What came before the step has been seen, and the way into the step follows. Cut short, it leads nowhere.</summary>
    private void Continue()
    {
        if (!player!.IsEnding) player.Change(() => HandleSelectTransition(isContinuationTransition: true));
    }

    private void HandleSelectTransition(bool isContinuationTransition)
    {
        if (Abstraction.DebugSettings.DataModel.skipTransitions) HandleSelectInstantTransition();
        else Start(selector!.SelectTransition(timeline!.GetPreviousStep(), timeline.GetCurrentStep()!, isContinuationTransition));
    }

    private void HandleSelectInstantTransition() => Start(selector!.SelectInstantTransition(timeline!.GetPreviousStep(), timeline.GetCurrentStep()!));

    private void Start(ITransition transition)
    {
        showReachedStep = null;
        CloseCard();
        HideChoices();
        StepNavigation.TakeBack();
        if (transition is MediaBagOpeningTransition) transition.OnComplete += _ => OnStoryBagOpened();
        if (transition is not BagOpeningTransitionHandler) transition.OnComplete += OnTransitionCompleteTrack;
        touches.RestartTrackingEvents();
        player!.StartTransition(transition);
    }

    /// <summary>Who has opened the bag of the story goes on by himself.</summary>
    private void OnStoryBagOpened()
    {
        if (player!.IsEnding || timeline!.IsFinished) return;
        player.Change(() =>
        {
            player.OnNextStep();
            HandleSelectTransition(isContinuationTransition: true);
        });
    }

    private void OnTransitionCompleteTrack(ITransition transition) => ReportTouches(transition.GetType().Name, touches.GetNumberOfTaps(), touches.GetNumberOfSwipes());

    private void ReportTouches(string context, int taps, int swipes)
    {
        if (taps + swipes == 0 || timeline?.GetCurrentStep() is not { Name.Length: > 0 } step) return;
        Notify(new InputWithoutResponseEvent { Context = context, TapCount = taps, SwipeCount = swipes, StepName = step.Name, PathName = path.Name, SubModelName = path.RootSubBuildName });
    }

    private static string GetFormattedStepName(TimelineStep step) =>
        string.Create(CultureInfo.InvariantCulture, $"{step.IndexInCurrentTimeline + 1}{(step is BiStep building ? $"/ {building.ChronologicalIndex + 1}" : "")} / {step.Name}");
}
