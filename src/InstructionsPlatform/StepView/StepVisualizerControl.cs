using System.Numerics;
using Engine.Maths;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tracking;
using ModelToolkit.Model;
using RenderingCore.Cameras;
using RenderingCore.Settings;

namespace InstructionsPlatform.StepView;

/// <summary>Controls the step view and moves the model by gestures.</summary>
public sealed partial class StepVisualizerControl : Control<StepVisualizerPresentation, Abstraction>, IStepVisualizerControl
{
    private const int LandingSounds = 3;

    private readonly ScreenRefreshRate maxRefreshRate;
    private readonly ITrackingService tracking;
    private readonly HashSet<SceneBrick> untappable = [];
    private IReadOnlyList<SceneBrick> allBricks = [];
    private IAlignmentValidationControl? alignmentValidation;
    private IReadOnlyList<SceneBrickAnimationData>? lastBrickAnimationData;
    private StepCameraData? lastConfiguredCameraData, stepCameraData;
    private bool isResettingCameraPosition, canTapBricks, isResting;
    private int lastLanding;
    private (bool Transparency, bool Bypass, bool Odr)? reported;

    public StepVisualizerControl(StepVisualizerPresentation presentation, IMediator parent, CreateStepVisualizerOptions options,
        ITrackingService tracking, DebugSettingsController debugSettings, IAudioManager? sounds)
        : base(presentation, new(), parent)
    {
        (maxRefreshRate, this.tracking) = (options.MaxRefreshRate, tracking);
        presentation.TouchEvent += OnTouch;
        presentation.BrickLanded += () => sounds?.PlaySfx(NextLandingSound(), shouldChangePitch: true);
        presentation.StickerPressed += () => sounds?.PlaySfx("StickerPressed");
        (presentation.OdrController.OnOdrActive, presentation.OdrController.DebugSettings) = (OnOdrActivated, debugSettings);
        presentation.OdrController.Checked = ReportDiagnostics;
        SetupAllowedGestures(Gestures.All);
        if (options.Customization is { } customization) SetCustomization(customization);
    }

    private CameraPositioningBehaviour Positioning => Presentation.Positioning;

    public void Setup(IEnumerable<SceneBrick> bricks)
    {
        allBricks = [.. bricks];
        Presentation.SetupCamera(allBricks);
        Notify(new SetCameraForBlurEventArgument(Presentation.Camera));
        alignmentValidation ??= CreateChild<IAlignmentValidationControl, CreateAlignmentValidationOptions>(
            new(Presentation.Camera), new() { Insert = SortOrderArgument.InsertType.Above, Target = Presentation },
            Presentation.Object.Parent?.Rect);
    }

    public ZRPCamera GetStepCamera() => Presentation.Camera;
    public IAlignmentValidationControl? GetAlignmentValidation() => alignmentValidation;
    public void SetCustomization(StepVisualizerCustomization customization) =>
        Presentation.ApplyCustomization(customization.BackgroundTexture);
    public void SetBackgroundColor(Color backgroundColor) => Presentation.ApplyCustomization(backgroundColor);

    public StepCameraData? GetCameraData() => stepCameraData;
    public void SetupCamera(StepCameraData cameraData) => Positioning.Position(cameraData);
    public float GetCameraDistance(StepCameraData to) => Vector3.Distance(Positioning.Place.Position, to.Position);

    public void MoveCamera(StepCameraData from, StepCameraData to, float duration, Action? onComplete)
    {
        Remember(to);
        Positioning.Position(from);
        Positioning.AnimateCamera(to, duration, onComplete);
    }

    public void MoveCamera(StepCameraData to, float duration, Action? onComplete)
    {
        Remember(to);
        Positioning.AnimateCamera(to, duration, onComplete);
    }

    public void FocusCamera(StepCameraData to, float duration, Action? onComplete) => MoveCamera(to, duration, onComplete);

    public void PanCameraToViewportPosition(Vector2 targetPosition, Vector3 modelStartPosition, float duration, Action? onComplete) =>
        Positioning.AnimatePanToViewportPosition(targetPosition, modelStartPosition, duration, onComplete);

    /// <summary>Moves the camera back to the step's own view. If that is already happening, the callback is called at once.</summary>
    public void ResetCameraPosition(float duration, Action? onComplete)
    {
        if (isResettingCameraPosition || lastConfiguredCameraData is not { } wanted)
        {
            onComplete?.Invoke();
            return;
        }
        isResettingCameraPosition = true;
        MoveCamera(wanted, duration, () =>
        {
            isResettingCameraPosition = false;
            // The user may have stopped the movement.
            if (!wanted.WillMove(Positioning.Place)) Notify(new CameraReachedTheConfiguredPositionEventArgument());
            onComplete?.Invoke();
        });
    }

    public void ClearResetCameraPositionFlag() => isResettingCameraPosition = false;

    public void RecalculateCameraData(float viewportWidth, float viewportHeight) =>
        Notify(new RecalculateCameraDataEventArgument { ViewportWidth = (int)viewportWidth, ViewportHeight = (int)viewportHeight });

    public void ShowBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete) =>
        Presentation.ShowBricks([.. bricks], duration, onComplete);
    public void HideBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete) =>
        Presentation.HideBricks([.. bricks], duration, onComplete);

    public void HideBricks(float duration, Action? onComplete)
    {
        ResetOutline();
        Presentation.HideBricks(allBricks, duration, onComplete);
    }

    public void GhostBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete)
    {
        if (GetBypassRenderingState()) onComplete?.Invoke(); // plain rendering has no ghosts
        else Presentation.GhostBricks([.. bricks], duration, onComplete);
    }

    public void HideGhostBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete)
    {
        if (GetBypassRenderingState()) onComplete?.Invoke();
        else Presentation.HideBricks([.. bricks], duration, onComplete);
    }

    public void SetBrickAnimations(IReadOnlyList<SceneBrickAnimationData>? brickAnimations) => lastBrickAnimationData = brickAnimations;
    public void PlayBrickAnimations() => Presentation.PlayBricksAnimations(lastBrickAnimationData);
    public void ReplayBrickAnimations() => Presentation.ReplayBricksAnimations(lastBrickAnimationData);
    public void StopBrickAnimations() => Presentation.StopBricksAnimations();
    public void DoExpandAnimation(IReadOnlyList<SwapAnimationKeyframe> swapAnimationSequence) =>
        Presentation.DoExpandAnimation(swapAnimationSequence, (camera, seconds) => MoveCamera(camera, seconds, null));

    public void SetupStickers(IEnumerable<SceneBrick> bricks) => Presentation.SetupStickers(bricks);

    public void ToggleStickerAnimations(IEnumerable<SceneBrick> bricks, bool animate, float delayDuration, float animationDuration) =>
        Presentation.ToggleStickerAnimations(bricks, animate, delayDuration);

    public void PauseStickerAnimations(bool skipToEnd) => Presentation.PauseStickerAnimations(skipToEnd);
    public void ResumeStickerAnimations() => Presentation.ResumeStickerAnimations();

    public void ApplyOutline(IEnumerable<SceneBrick> singleBricks, IEnumerable<SceneBrick> groupedBricks, Fitting? inBricksFitting) =>
        Presentation.Camera.ApplyOutline(singleBricks, groupedBricks);

    public void ResetOutline() => Presentation.Camera.ResetOutline();

    public void ApplySilhouette(IEnumerable<SceneBrick> bricks, float targetOpacity, float duration, Action? onComplete) =>
        Presentation.ApplySilhouette([.. bricks], targetOpacity, duration, onComplete);

    public void EnableShadows(bool enable) => Presentation.EnableShadows(enable);
    public void ApplyGrayscale(IEnumerable<SceneBrick> bricks) => Presentation.Camera.ApplyGrayscale(bricks);
    public void ResetGrayscaleBricks() => Presentation.Camera.ResetGrayscale();
    public void DoDarkenSceneAnimation(IEnumerable<SceneBrick> bricks, Action? onComplete) =>
        Presentation.DoDarkenSceneAnimation(bricks, onComplete);
    public void DoLightenSceneAnimation(Action? onComplete, float duration) => Presentation.DoLightenSceneAnimation(onComplete, duration);
    public void ResetDarkenAnimation() => Presentation.ResetDarkenAnimation();
    public void ProcessFittings() => Presentation.Camera.ProcessFittings(lastConfiguredCameraData);

    public void ShowAlignmentValidation(ViewInfo viewInfo, IEnumerable<SceneBrick> bricksAlreadyIntroduced) =>
        alignmentValidation?.Show(viewInfo, bricksAlreadyIntroduced);
    public void HideAlignmentValidation() => alignmentValidation?.Hide();

    /// <summary>Sets whether taps find bricks. All visible bricks can be found until some are excluded.</summary>
    public void ToggleColliders(bool shouldCreateColliders)
    {
        canTapBricks = shouldCreateColliders;
        untappable.Clear();
    }

    public void ToggleColliders(IEnumerable<SceneBrick> bricks, bool shouldCreateColliders)
    {
        if (shouldCreateColliders) untappable.ExceptWith(bricks);
        else untappable.UnionWith(bricks);
    }

    public void SetShouldCreateBrickColliders(bool shouldCreateColliders) => canTapBricks = shouldCreateColliders;

    public void SetBypassRenderingState(bool enabled) => Presentation.Camera.SetBypassRenderingState(enabled);
    public bool GetBypassRenderingState() => Presentation.Camera.CameraType == ZRPCameraType.SimpleBypassCamera;
    public void BeginHighRefreshRateClip(HighRefreshRateType refreshRateType) => Presentation.BeginHighRefreshRate(refreshRateType);
    public void EndHighRefreshRateClip(HighRefreshRateType refreshRateType) => Presentation.EndHighRefreshRate(refreshRateType);

    public void EnableInput() => Presentation.EnableInput();

    public void DisableInput()
    {
        Presentation.DisableInput();
        var wasTouched = gestureRecognizer.IsTouched;
        gestureRecognizer.Forget();
        if (wasTouched) ChooseRefreshRate();
    }

    public override void Notify(EventArgument argument)
    {
        if (argument is SetRenderingPipelineDataEventArgument pipeline) SetBypassRenderingState(pipeline.BypassRenderingPipeline);
        else base.Notify(argument);
    }

    protected override void OnDispose()
    {
        StopWaitingForTaps();
        gestureRecognizer.Dispose();
    }

    private void Remember(StepCameraData data)
    {
        (lastConfiguredCameraData, pivot) = (data, null);
        Notify(new CameraMovedToConfiguredPositionEventArgument());
    }

    /// <summary>Any of the sounds but the last one.</summary>
    private string NextLandingSound()
    {
        lastLanding = (lastLanding + 1 + Chance.Below(LandingSounds - 1)) % LandingSounds;
        return $"BrickLands-{lastLanding + 1}";
    }

    private void OnOdrActivated(bool rests)
    {
        isResting = rests;
        ChooseRefreshRate();
    }

    /// <summary>Tells the developers' panel when one of the values has changed.</summary>
    private void ReportDiagnostics()
    {
        var now = (Presentation.Camera.ShouldRenderTransparent(), GetBypassRenderingState(), !isResting);
        if (now == reported) return;
        reported = now;
        Notify(new DiagnosticsUpdatedEventArgument { Name = "Rendering transparency", Value = now.Item1 });
        Notify(new DiagnosticsUpdatedEventArgument { Name = "Bypass rendering pipeline", Value = now.Item2 });
        Notify(new DiagnosticsUpdatedEventArgument { Name = DiagnosticsUpdatedEventArgument.IsODRActive, Value = now.Item3 });
    }
}

internal sealed class StepVisualizerAgent() : Agent<IStepVisualizerControl, CreateStepVisualizerOptions>(static (made, options) =>
    new StepVisualizerControl(made.Presentation<StepVisualizerPresentation>(), made.Parent, options, made.Tracking, made.DebugSettings,
        made.Sounds));
