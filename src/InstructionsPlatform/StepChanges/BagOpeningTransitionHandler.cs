using InstructionsPlatform.Chrome.TopPanel;
using InstructionsPlatform.Navigation;

namespace InstructionsPlatform.StepChanges;

/// <summary>The step needs bricks out of a bag that is still closed: the builder opens it. Then the way on is chosen anew.</summary>
/// <param name="bagOpeningContinuation">Has it chosen.</param>
/// <param name="useBrickFirstPartTransformationForLooseElements">A part that lies beside the bag is turned as its first piece is, else as its last.</param>
public sealed class BagOpeningTransitionHandler(
    InstructionsTransitionContext context, int bagToOpen, Action bagOpeningContinuation, bool useBrickFirstPartTransformationForLooseElements)
    : InstructionsTransitionHandler(context)
{
    private LooseElements? looseElements;
    private bool bypassRenderingPipeline;

    protected override bool IsInterlude => true;
    protected override bool LocksInput => false;

    /// <summary>Does what a tap on the bag does.</summary>
    public void Proceed() => Tools.BagVisualizer?.SignalContinueInput();

    protected override void Run()
    {
        RefreshUI();
        Tools.ElementOverviewControl.Hide();
        bypassRenderingPipeline = Visualizer.GetBypassRenderingState();
        Play(ShowBag, _ =>
        {
            Tools.BagService!.MarkBagAsOpened(bagToOpen);
            BringModelBack();
            bagOpeningContinuation();
        });
        // By then the bag's view has come up, with changes of its own.
        Play(Wait(0), _ => RefreshUI());
    }

    protected override void SetupNavigationVisibility() => Tools.StepNavigation.ShowOnlyNext();

    /// <summary>The old step is gone, and the new one is still to come.</summary>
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
        if (Tools.ImageService is { } images) looseElements = new(images, useBrickFirstPartTransformationForLooseElements, Tools.TimelineData.IsFourPlus);
        view.Show(bagToOpen, isTransparent: true, Tools.BagService!.GetBricksForBag(bagToOpen),
            looseElements?.Photograph(Tools.BagService.GetLooseBricks(ToStep), bagToOpen) ?? [],
            (to, duration) => MoveCamera(to, duration), next);
    }

    /// <summary>The way into the step begins there, unless it skips steps.</summary>
    private void BringModelBack()
    {
        if (FromStep is not { CurrentView: { } view } from || ToStep.IndexInCurrentTimeline - from.IndexInCurrentTimeline != 1) return;
        MoveCamera(GetActiveCameraData(view), 0);
        Visualizer.ShowBricks(view.ActiveBricks, 0);
    }

    /// <summary>A bag is always seen in perspective, whatever the step wants.</summary>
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
    /// <summary>While a bag is there, one can open it and do nothing else.</summary>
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
