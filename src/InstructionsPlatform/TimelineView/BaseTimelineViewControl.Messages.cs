using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;

namespace InstructionsPlatform.TimelineView;

// Handles the messages of the controls. Afterwards all messages are passed on to the experience.
public partial class BaseTimelineViewControl
{
    private const float ResetCameraSeconds = 0.8f, PanelCameraSeconds = 0.25f, GiveWaySeconds = 0.2f;

    /// <summary>Closes the card over the step and restores the navigation bar. Null if no card is open.</summary>
    private Action? closeCard;

    /// <summary>Restores the controls that were hidden for the pictures of the step's variants. Null if they are not shown.</summary>
    private Action? endOptions;

    public override void Notify(EventArgument argument)
    {
        if (argument is IOccludesNavigation covers) StepNavigation.SetOccluded(new(covers.PreviousOccluded, covers.NextOccluded));
        Handle(argument);
        base.Notify(argument);
    }

    private void Handle(EventArgument argument)
    {
        var step = timeline?.GetCurrentStep();
        switch (argument)
        {
            case NextButtonClickedEventArgument: HandleNextButtonClick(); break;
            case BackButtonClickedEventArgument: HandleBackButtonClick(); break;
            case SliderDragEventArgument drag: GoTo(drag.SliderIndex); break;
            case SliderReleaseEventArgument:
                ZEKOLogger.LogInfo(ZORVPlatformLogCategories.BiPlayer, "Slider released");
                StepVisualizer.ClearResetCameraPositionFlag();
                if (step is BiStep { CurrentView.CameraData: { } wanted }) StepVisualizer.SetGesturesReferenceCameraData(wanted);
                break;
            case GoToStepEventArgument wish: GoToStep(wish.StepName); break;
            case GoToMultiBuildOverviewEventArgument: GoToOverviewStep(); break;
            case ViewChangeEventArgument { SelectedViewInfo: { } view }: ShowAnew(view); break;
            case RealSizeLostEventArgument lost: ShowAnew(lost.View); break;

            case SetCameraDataEventArgument { Data: { } data }: StepVisualizer.SetupCamera(data); break;
            case MoveCameraDataEventArgument { StepCameraData: { } data } move: HandleExternalMoveCamera(data, move.Duration); break;
            case RecalculateCameraDataEventArgument size:
                options.TimelineContext.RecalculateCameraData(size.ViewportWidth, size.ViewportHeight); break;
            case SetRenderingPipelineDataEventArgument pipeline:
                StepVisualizer.SetBypassRenderingState(pipeline.BypassRenderingPipeline); break;
            case CameraMovedToConfiguredPositionEventArgument: resetCamera.Hide(); break;
            case CameraPositionChangedByInputEventArgument: resetCamera.Show(); break;
            case ResetCameraButtonClickedEventArgument: StepVisualizer.ResetCameraPosition(ResetCameraSeconds); break;

            case EopEnlargementChangedDataEventArgument panel:
                if (step is BiStep { CurrentView: var shown }
                    && (panel.EopState == ElementOverviewState.Open ? shown.CameraData : shown.EnlargedCameraData) is { } camera)
                    HandleExternalMoveCamera(camera, PanelCameraSeconds);
                multiBuildPreview?.UseEnlargedPadding(panel.EopState != ElementOverviewState.Open);
                break;
            case ElementOverviewWidthChangedEvent edge when step is BiStep { HasEopContent: true }:
                attentionPanel.SetPosition(new(edge.AnchorPosition, 0)); break;
            case EopEnlargeEnteredEvent: inputLocker.Lock(); break;
            case EopEnlargeExitedEvent: inputLocker.Unlock(); break;

            case BasicCustomizationOptionsVisibilityChanged { IsOptionsVisible: true }: GiveWayToOptions(); break;
            case BasicCustomizationOptionsVisibilityChanged: endOptions?.Invoke(); break;
            case ConflictingElementsEventArgument asked: ShowLookAlikes(asked); break;
            case AlignmentElementsEventArgument asked: ShowInRealSize(asked); break;
            case BagOpenedEventArgument bag: ReportTouches(bag.TransitionName, bag.NumberOfTaps, bag.NumberOfSwipes); break;
        }
    }

    private void ShowAnew(ViewInfo view) => player?.Change(() => Start(() => selector!.SelectChangeViewTransition(view)));

    protected override DebugRequestResponse? OnHandleDebugRequest(DebugRequest request)
    {
        switch (request)
        {
            case DebugRequestClickNextStepButton: Notify(new NextButtonClickedEventArgument()); return new();
            case DebugRequestGoToStep wish: GoToStep(wish.StepName); return new();
            case DebugRequestCurrentStepInfo: return new DebugRequestResponse<BiStep>(timeline?.GetCurrentStep() as BiStep);
            case DebugRequestCurrentTransition: return new DebugRequestResponse<StepChanges.ITransition>(player?.CurrentTransition);
            case DebugRequestTransitionTools: return new DebugRequestResponse<TransitionTools>(tools);
            case DebugRequestCurrentPath: return new DebugRequestResponse<string>(path.Name);
            case DebugRequestCurrentSkuInfo: return new DebugRequestResponse<Sets.SkuInfo>(options.SkuInfo);
            case DebugRequestCurrentSubModel: return new DebugRequestResponse<Sets.SubModelInfo>(options.SubModel);
            case DebugRequestToggleEopBagAnimation animation: ElementOverview.EnableBagSwitchAnimation(animation.Enable); return new();
            case ExitTimelineDebugRequest: Close(); return new();
            default: return base.OnHandleDebugRequest(request);
        }
    }

    /// <summary>
    /// Moves the camera, but not during a transition, which controls the camera itself: the move starts when the transition has
    /// ended.
    /// </summary>
    private void HandleExternalMoveCamera(StepCameraData to, float seconds)
    {
        if (player?.CurrentTransition is { IsCompleted: false } running) running.OnComplete += _ => StepVisualizer.MoveCamera(to, seconds);
        else StepVisualizer.MoveCamera(to, seconds);
    }

    private void ShowLookAlikes(ConflictingElementsEventArgument asked)
    {
        if (conflictingElements is not { } card || timeline?.GetCurrentStep() is not BiStep step) return;
        var onClosed = Lend(new()
        {
            Slider = true,
            OnPrevious = () => card.Hide(),
            OnNext = () =>
            {
                if (ElementOverview.State != ElementOverviewState.Fullscreen) card.Hide();
                else
                {
                    ElementOverview.Show(ElementOverviewState.Open);
                    CloseCard();
                }
            },
        }, () => card.HideImmediate());
        card.ShowConflictingElements(asked.EopBrick is { } brick ? [.. step.GetLookAlikes(brick).Take(3)] : [], asked, () =>
        {
            onClosed();
            asked.CloseCallback?.Invoke();
        });
    }

    private void ShowInRealSize(AlignmentElementsEventArgument asked)
    {
        if (alignmentElements is not { } card || asked is not { SelectedAlignmentElement: { } selected, AlignmentElementsMapping: { } all })
            return;
        var onClosed = Lend(new() { Slider = true, Previous = true, OnNext = card.OnNextButtonClicked }, () => card.HideImmediate());
        card.ShowAlignmentElements(selected, all, () =>
        {
            Presentation.Dissolve();
            onClosed();
        }, autoShow: false);
    }

    private void GiveWayToOptions()
    {
        var giveBack = Lend(NavigationTaken.All, () =>
        {
            customization?.HideImmediate();
            endOptions?.Invoke();
        });
        endOptions = () =>
        {
            endOptions = null;
            giveBack();
            inputLocker.Unlock();
            if (timeline?.GetCurrentStep() is BiStep { CurrentView: var view }) StepVisualizer.ShowBricks(view.ActiveBricks, 0);
            topPanel.ShowImmediate();
            attentionPanel.ShowImmediate();
        };
        inputLocker.Lock();
        StepVisualizer.HideBricks(GiveWaySeconds);
        resetCamera.Hide();
        ElementOverview.Hide();
        topPanel.HideImmediate();
        attentionPanel.HideImmediate();
    }

    /// <summary>Reserves the navigation bar for a card. A card that is still open is closed first.</summary>
    /// <param name="close">Closes the card when the view needs its place.</param>
    /// <returns>An action that the card must call when it has been closed.</returns>
    private Action Lend(NavigationTaken taken, Action close)
    {
        CloseCard();
        var navigation = StepNavigation.Take(taken);
        closeCard = Close;
        return GiveBack;

        void Close()
        {
            GiveBack();
            close();
        }

        void GiveBack()
        {
            navigation.Dispose();
            if (closeCard == Close) closeCard = null;
        }
    }

    private void CloseCard() => closeCard?.Invoke();

    /// <summary>Whether only the model is shown, so that it can be turned.</summary>
    private bool CanTurnModel() =>
        closeCard is null && ElementOverview.State != ElementOverviewState.Fullscreen && player?.CurrentTransition is { IsCompleted: true }
            && timeline?.GetCurrentStep() is BiStep { HasRightVsWrong: false, HasAlignmentValidation: false };
}
