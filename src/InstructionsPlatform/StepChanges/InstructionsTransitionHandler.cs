using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using RenderingCore.Quality;

namespace InstructionsPlatform.StepChanges;

/// <summary>The base of all transitions into a building step: their start, their common phases, and the final state.</summary>
public abstract partial class InstructionsTransitionHandler(InstructionsTransitionContext context) : TransitionHandler(context.Tools)
{
    private const float ExperimentTimeScale = 1.5f, DefaultTimeScale = 1;

    private bool isHolding;

    protected InstructionsTransitionContext Context => context;
    protected IStepVisualizerControl Visualizer => Tools.StepVisualizer;
    protected BiStep ToStep => context.ToBiStep;
    protected ViewInfo ToView => context.ViewInfo;

    /// <summary>Null for the first step, and after a film or a picture.</summary>
    protected BiStep? FromStep => context.FromStep as BiStep;
    protected bool IsForward =>
        context.FromStep is not { } from || from == ToStep || from.IndexInCurrentTimeline < ToStep.IndexInCurrentTimeline;
    protected virtual bool IsInstant => false;
    protected virtual bool LocksInput => context.Settings.ShouldLockInput;

    protected override void Open()
    {
        RecalculateSkewedCameraData();
        Hold();
        ToStep.CurrentView = ToView;
        Visualizer.ResetOutline();
        SetupNavigationVisibility();
        Tools.MultiBuildPreviewControl?.UseEnlargedPadding(Tools.ElementOverviewControl.PreferredState == ElementOverviewState.Collapsed);
        Tools.MultiBuildPreviewControl?.HandleTransitionStart(ToStep, IsInstant);
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.BiPlayer, $"Execute transition {GetType().Name}");
        Visualizer.SetupStickers(ToView.ActiveBricks);
        if (FromStep is { } from)
            Visualizer.ToggleStickerAnimations(from.Bricks, animate: false, StickerAnimationDelay, StickerAnimationDuration);
        Tools.FunctionArrowsManager.DestroyFunctionArrows();
        Tools.AlignmentLinesManager.Cleanup();
        Tools.BasicCustomizationControl?.Prepare(ToStep);
        Tools.ConflictingElementsControl?.Clear();
        Tools.ClickIconControl?.Hide();
        ApplyTheme(ToStep);
    }

    protected override void End()
    {
        Release();
        Tools.AdvancedCalloutsControl?.Close();
        Tools.AdvancedCalloutsControl?.ClearFocusAreas();
        Visualizer.StopBrickAnimations();
        Visualizer.SetBrickAnimations(null);
    }

    protected virtual void SetupNavigationVisibility()
    {
        Tools.StepNavigation.SetPreviousButtonVisibility(true);
        Tools.StepNavigation.SetSliderVisibility(true);
        Tools.StepNavigation.SetNextButtonVisibility(true);
    }

    /// <summary>
    /// Returns the view's camera for the room that the parts panel leaves in the step. A hidden panel, such as after a bag, comes back with
    /// the step's parts.
    /// </summary>
    protected StepCameraData? GetActiveCameraData(ViewInfo? view)
    {
        var panel = Tools.ElementOverviewControl;
        var state = panel.State == ElementOverviewState.Hidden && ToStep.HasEopContent ? panel.PreferredState : panel.State;
        return ToView.EnlargedCameraData is not null && state is ElementOverviewState.Collapsed or ElementOverviewState.Hidden
            ? view?.EnlargedCameraData ?? view?.CameraData : view?.CameraData;
    }

    /// <summary>Releases what the transition has reserved. It can be called several times.</summary>
    protected void Release()
    {
        if (!isHolding) return;
        isHolding = false;
        if (LocksInput) Tools.InputLocker.Unlock();
        Visualizer.EndHighRefreshRateClip(HighRefreshRateType.ThreeDimensional);
        if (IsQuickened) Clock.Speed = DefaultTimeScale;
    }

    private bool IsQuickened => !IsInterlude && Tools.AbTestingFlags is { IncreaseTransitionSpeedExperiment: true };

    private void Hold()
    {
        isHolding = true;
        if (IsQuickened) Clock.Speed = ExperimentTimeScale;
        Visualizer.BeginHighRefreshRateClip(HighRefreshRateType.ThreeDimensional);
        if (LocksInput) Tools.InputLocker.Lock();
    }

    /// <summary>
    /// Computes the cameras again, once, if the model does not have the whole screen, for which they were made, or if the step shows it in
    /// its real size and the window has changed since.
    /// </summary>
    private void RecalculateSkewedCameraData()
    {
        if (Visualizer.GetStepCamera()?.LocalCamera.Viewport is not { } part) return;
        var (width, height) = QualityManager.GetBaseScreenSize();
        var (ownWidth, ownHeight) = ((int)(part.Z * width), (int)(part.W * height));
        if (!Tools.TimelineContext.HasCamerasFor(ownWidth, ownHeight)
            || ToStep.HasAlignmentValidation && !Tools.TimelineContext.HasRealSizes) Visualizer.RecalculateCameraData(ownWidth, ownHeight);
    }
}
