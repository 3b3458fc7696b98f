using InstructionsPlatform.Bricks;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

/// <summary>Selects the transition into a building step. The first matching rule decides.</summary>
/// <param name="selectTransitionContinuation">Selects the transition into the same step again, after an interlude.</param>
public class InstructionsTransitionSelector(TransitionTools tools, IInstructionsTimeline instructionsTimeline,
    Action selectTransitionContinuation) : ITransitionSelector
{
    protected Action SelectTransitionContinuation => selectTransitionContinuation;
    protected TimelineStep? FromStep { get; private set; }
    protected BiStep ToStep { get; private set; } = null!;
    protected ViewInfo ToView { get; private set; } = null!;

    public ITransition SelectTransition(TimelineStep? from, TimelineStep toStep, bool isContinuationTransition)
    {
        Enter(from, toStep);
        if (ToStep.SkipAllTransition) return CreateInstantTransition();
        // Between the items of a story, the story itself contains the steps for opening bags.
        if (from is BiStep or MultiBuildOverviewStep && tools.BagService?.GetBagIndexToShow(ToStep) is { } bag and > 0)
            return CreateBagOpeningTransition(bag);
        if (from is not BiStep fromStep) return CreateSimpleTransitionWithFullScreenEop();

        if (fromStep != ToStep && fromStep is QbxfStep && !isContinuationTransition
            && fromStep.Bricks.Any(SceneBrickExtensions.IsGlowInTheDark)) return CreateGlowInTheDarkTransition();
        if (fromStep is CustomBiStep || ToStep.IndexInCurrentTimeline - fromStep.IndexInCurrentTimeline is not (0 or 1))
            return CreateSimpleTransitionWithFullScreenEop();
        if (ToStep.HasAlignmentValidation) return CreateAlignmentValidationTransition();
        if (ToStep.HasRightVsWrong) return CreateRightVsWrongTransition();
        if (fromStep != ToStep && !IsOnStage(fromStep)) return CreateSimpleTransitionWithFullScreenEop();

        var change = new InstructionsTransitionHelper(fromStep, ToStep, ToView);
        if (HasMultiBuildTransition(change)) return CreateMultiBuildTransition();
        if (!HasSubBuildTransition(change))
            return change.SubBuildIsHiddenInMountingStep || change.HasCompletelyDifferentActiveBricksInTheNextStep
                || ToStep.IndexInCurrentTimeline == fromStep.IndexInCurrentTimeline
                ? CreateSimpleTransitionWithFullScreenEop() : CreateMoveCameraSimpleTransitions();

        if (!IsEnteringSubBuild(change)) return CreateMountingSubBuildTransition();
        if (change.AreAllPartsExplodedInFromStep) return CreateSimpleTransitionWithFullScreenEop();
        // A small sub-build that is seen from another side than the main model needs the full introduction too.
        if (HasSmallSubBuildAnimation(change))
            return ToStep.Parent?.Parent is { } mounting
                && TransitionUtility.IsRotated(fromStep, mounting, ToView, instructionsTimeline.Timeline)
                ? CreateNormalSubBuildTransition() : CreateSmallSubBuildTransition();
        return change.IsEnteringSiblingSubBuild ? CreateSiblingSubBuildTransition() : CreateNormalSubBuildTransition();
    }

    public ITransition SelectInstantTransition(TimelineStep? from, TimelineStep to)
    {
        Enter(from, to);
        return CreateInstantTransition();
    }

    public ITransition SelectChangeViewTransition(ViewInfo selectedViewInfo)
    {
        Show(selectedViewInfo);
        return CreateInstantTransition();
    }

    /// <summary>Removes the model from the screen.</summary>
    public void Cleanup()
    {
        tools.StepVisualizer.HideBricks(0);
        tools.StepVisualizer.ToggleStickerAnimations([], animate: false, 0, 0);
        tools.ExplosionsManager.RevertExplosions(ExplosionMask.All);
        tools.FunctionArrowsManager.DestroyFunctionArrows();
        tools.AlignmentLinesManager.Cleanup();
        tools.ElementOverviewControl.HideImmediate();
        foreach (var control in tools.HideableControls) control.HideImmediate();
        tools.ElementOverviewControl.ShowImmediate(ElementOverviewState.Hidden);
        tools.ClickIconControl?.Hide();
    }

    protected virtual ITransition CreateInstantTransition() => new InstantTransitionHandler(CreateTransitionContext());
    protected virtual ITransition CreateSimpleTransitionWithFullScreenEop() =>
        new SimpleTransitionWithFullScreenEop(CreateTransitionContext());
    protected virtual ITransition CreateMoveCameraSimpleTransitions() => new MoveCameraSimpleTransitionHandler(CreateTransitionContext());
    protected virtual ITransition CreateGlowInTheDarkTransition() =>
        new GlowInTheDarkTransitionHandler(CreateTransitionContext(), selectTransitionContinuation);
    protected virtual ITransition CreateBagOpeningTransition(int bagIndex) =>
        new BagOpeningTransitionHandler(CreateTransitionContext(), bagIndex, selectTransitionContinuation,
            useBrickFirstPartTransformationForLooseElements: true);
    protected virtual ITransition CreateAlignmentValidationTransition() => new AlignmentValidationTransition(CreateTransitionContext());
    protected virtual ITransition CreateRightVsWrongTransition() => new RightVsWrongTransition(CreateTransitionContext());
    protected virtual ITransition CreateMultiBuildTransition() => new MultiBuildTransitionHandler(CreateTransitionContext());
    protected virtual ITransition CreateMountingSubBuildTransition() => new MountingSubBuildTransitionHandler(CreateTransitionContext());
    protected virtual ITransition CreateSmallSubBuildTransition() => new SmallSubBuildTransitionHandler(CreateTransitionContext());
    protected virtual ITransition CreateSiblingSubBuildTransition() => new SiblingSubBuildTransitionHandler(CreateTransitionContext());
    protected virtual ITransition CreateNormalSubBuildTransition() => new NormalSubBuildTransitionHandler(CreateTransitionContext());

    protected virtual bool HasMultiBuildTransition(InstructionsTransitionHelper change) =>
        change.IsEnteringMultibuild && change.ToBiStep.Parent is { MultibuildIndex: 0 };
    protected virtual bool HasSubBuildTransition(InstructionsTransitionHelper change) =>
        !change.HasStepWithAdvCallouts && !change.ToBiStep.SkipSubBuildTransition && !change.SubBuildIsHiddenInMountingStep
            && change.HasSubBuildAnimation;
    protected virtual bool IsEnteringSubBuild(InstructionsTransitionHelper change) =>
        change.IsEnteringSubBuild || change.IsEnteringSiblingSubBuild;
    protected virtual bool HasSmallSubBuildAnimation(InstructionsTransitionHelper change) => change.HasSmallSubBuildAnimation;

    /// <summary>Creates the context for a transition with the present values.</summary>
    protected InstructionsTransitionContext CreateTransitionContext() => new(tools, FromStep, ToStep, ToView, new()
    {
        ShowShadows = ShowShadows(),
        ShowOutline = !instructionsTimeline.IsFinished || !IsPath,
        IsRotated = FromStep is BiStep from && TransitionUtility.IsRotated(from, ToStep, ToView, instructionsTimeline.Timeline),
    });

    /// <summary>Whether the finished model casts a shadow on the ground.</summary>
    protected virtual bool ShowShadows() => !instructionsTimeline.IsShallow
        && ToStep == instructionsTimeline.Timeline.LastOrDefault(static step => step is not MediaStep) && IsPath;

    /// <summary>Whether the timeline ends with a complete model instead of a part of one.</summary>
    private bool IsPath => TimelineDataUtils.SubBuildIsPath(instructionsTimeline.Timeline.OfType<QbxfStep>().LastOrDefault()?.Parent);

    /// <summary>
    /// Whether the step's model can be seen. It cannot at the beginning of a visit, nor after pictures have taken its place: a camera that
    /// moved on from there would show an empty stage.
    /// </summary>
    private static bool IsOnStage(BiStep step) =>
        step.CurrentView.ActiveBricks.Any(static brick => brick.Visibility != SceneBrickVisibility.Hidden);

    private void Enter(TimelineStep? from, TimelineStep to)
    {
        (FromStep, ToStep) = (from, (BiStep)to);
        Show(ToStep.CurrentView);
    }

    private void Show(ViewInfo view)
    {
        ToView = view;
        if (view.CameraData is { } camera) tools.StepVisualizer.SetGesturesReferenceCameraData(camera);
    }
}
