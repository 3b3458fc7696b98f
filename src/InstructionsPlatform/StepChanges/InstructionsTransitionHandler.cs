using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.StepView;
using InstructionsPlatform.Timeline;
using RenderingCore.Quality;

namespace InstructionsPlatform.StepChanges;

/// <summary>What all ways into a building step share: how they begin, what they are made of, and how they leave the view.</summary>
public abstract partial class InstructionsTransitionHandler(InstructionsTransitionContext context) : TransitionHandler(context.Tools)
{
    private const float ExperimentTimeScale = 1.5f, DefaultTimeScale = 1;

    private bool isHolding;

    protected InstructionsTransitionContext Context => context;
    protected IStepVisualizerControl Visualizer => Tools.StepVisualizer;
    protected BiStep ToStep => context.ToBiStep;
    protected ViewInfo ToView => context.ViewInfo;

    /// <summary>None at the beginning, and after a film or a picture.</summary>
    protected BiStep? FromStep => context.FromStep as BiStep;
    protected bool IsForward => context.FromStep is not { } from || from == ToStep || from.IndexInCurrentTimeline < ToStep.IndexInCurrentTimeline;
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
        if (FromStep is { } from) Visualizer.ToggleStickerAnimations(from.Bricks, animate: false, StickerAnimationDelay, StickerAnimationDuration);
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

    /// <summary>The camera that shows a view as much as the parts panel leaves room for.</summary>
    protected StepCameraData? GetActiveCameraData(ViewInfo? view) =>
        ToView.EnlargedCameraData is not null && Tools.ElementOverviewControl.State is ElementOverviewState.Collapsed or ElementOverviewState.Hidden
            ? view?.EnlargedCameraData ?? view?.CameraData : view?.CameraData;

    /// <summary>Gives back what has been taken for the way. It may be called more than once.</summary>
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

    /// <summary>The cameras were made for the whole screen; where the model has only a part of it, they are made anew, once.</summary>
    private void RecalculateSkewedCameraData()
    {
        if (Visualizer.GetStepCamera()?.LocalCamera.Viewport is not { } part) return;
        var (width, height) = QualityManager.GetBaseScreenSize();
        var (ownWidth, ownHeight) = ((int)(part.Z * width), (int)(part.W * height));
        if (!Tools.TimelineContext.HasCamerasFor(ownWidth, ownHeight)) Visualizer.RecalculateCameraData(ownWidth, ownHeight);
    }
}
