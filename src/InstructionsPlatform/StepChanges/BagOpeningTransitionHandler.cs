using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Navigation;

namespace InstructionsPlatform.StepChanges;

/// <summary>Lets the builder open a bag that the step needs. Afterwards the transition into the step is selected again.</summary>
/// <param name="bagOpeningContinuation">Selects the transition into the step.</param>
/// <param name="useBrickFirstPartTransformationForLooseElements">
/// Whether a part beside the bag is oriented like its first piece instead of its last one.
/// </param>
public sealed class BagOpeningTransitionHandler(
    InstructionsTransitionContext context, int bagToOpen, Action bagOpeningContinuation,
    bool useBrickFirstPartTransformationForLooseElements)
    : InstructionsTransitionHandler(context)
{
    private const float ModelReturnDuration = 0.2f;

    private LooseElements? looseElements;
    private bool bypassRenderingPipeline;

    protected override bool IsInterlude => true;
    protected override bool LocksInput => false;

    /// <summary>Has the same effect as a tap on the bag.</summary>
    public void Proceed() => Tools.BagVisualizer?.SignalContinueInput();

    protected override void Run()
    {
        RefreshUI();
        Tools.ElementOverviewControl.Hide();
        bypassRenderingPipeline = Visualizer.GetBypassRenderingState();
        Play(
            ShowBag,
            next =>
            {
                Tools.BagService!.MarkBagAsOpened(bagToOpen);
                BringModelBack(next);
            },
            _ => bagOpeningContinuation());
        // One frame later the bag's view is open and has made its own changes to the interface.
        Play(Wait(0), _ => RefreshUI());
    }

    protected override void SetupNavigationVisibility() => Tools.StepNavigation.ShowOnlyNext();

    /// <summary>The old step is hidden, and the new one is not shown yet.</summary>
    protected override void Finish()
    {
        Tools.StepNavigation.SetSliderVisibility(true);
        Tools.StepNavigation.SetPreviousButtonVisibility(true);
        Release();
    }

    protected override void End()
    {
        base.End();
        Tools.BagVisualizer?.Hide();
        Visualizer.SetBypassRenderingState(bypassRenderingPipeline);
        looseElements?.Dispose();
    }

    private void RefreshUI()
    {
        Tools.MultiBuildPreviewControl?.HideImmediate();
        foreach (var control in Tools.HideableControls)
        {
            if (control is ITopPanelControl or IStepNavigationControl) control.ShowImmediate();
            else control.HideImmediate();
        }
        SetupNavigationVisibility();
    }

    private void ShowBag(Action next)
    {
        Visualizer.HideBricks(0);
        StandBeforeBag();
        Tools.ExplosionsManager.SetArrowsVisibility(false);
        if (Tools.BagVisualizer is not { } view)
        {
            next();
            return;
        }
        if (Tools.ImageService is { } images)
            looseElements = new(images, useBrickFirstPartTransformationForLooseElements, Tools.TimelineData.IsFourPlus);
        view.Show(bagToOpen, isTransparent: true, Tools.BagService!.GetBricksForBag(bagToOpen),
            looseElements?.Photograph(Tools.BagService.GetLooseBricks(ToStep), bagToOpen) ?? [],
            (to, duration) => MoveCamera(to, duration), next);
    }

    /// <summary>Restores the model for the transition into the step, unless steps are skipped or the next one does not go on from it.</summary>
    private void BringModelBack(Action next)
    {
        if (FromStep is not { CurrentView: { } view } from || ToStep.IndexInCurrentTimeline - from.IndexInCurrentTimeline != 1
            || new InstructionsTransitionHelper(from, ToStep, ToView) is
            { HasCompletelyDifferentActiveBricksInTheNextStep: true, HasSubBuildAnimation: false })
        {
            next();
            return;
        }
        Visualizer.SetBypassRenderingState(bypassRenderingPipeline);
        MoveCamera(GetActiveCameraData(view), 0);
        FadeIn(view.ActiveBricks, ModelReturnDuration)(next);
    }

    /// <summary>Sets up the camera for the bag, which always has perspective, whatever the step's camera is.</summary>
    private void StandBeforeBag()
    {
        if (ToView.CameraData is not { } camera) return;
        var isOrthographic = camera.Orthographic;
        camera.Orthographic = false;
        MoveCamera(camera, 0);
        camera.Orthographic = isOrthographic;
    }
}

internal static class BagNavigation
{
    /// <summary>Hides the other buttons, because the builder can only open the bag.</summary>
    public static void ShowOnlyNext(this IStepNavigationControl navigation, bool canGoBack = false)
    {
        navigation.EnableInput();
        navigation.SetSliderVisibility(false);
        navigation.SetPreviousButtonVisibility(canGoBack);
        navigation.SetNextButtonLook(NextButtonLook.Classic);
        navigation.SetNextButtonVisibility(true);
        navigation.SetNextButtonEnabled(true);
        navigation.SetNextButtonLocked(false);
    }
}
