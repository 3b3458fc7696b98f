using System.Numerics;
using Engine.Maths;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Explosions;
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>
/// The model in 3D: its camera, which bricks are there, and how they come and go. What takes time answers through its
/// callback, also when it is cut short.
/// </summary>
public interface IStepVisualizerControl : IControl, IInputLockable
{
    /// <summary>Once for all bricks that will ever be shown.</summary>
    void Setup(IEnumerable<SceneBrick> bricks);
    ZRPCamera? GetStepCamera();
    IAlignmentValidationControl? GetAlignmentValidation();
    void SetCustomization(StepVisualizerCustomization customization);
    void SetBackgroundColor(Color backgroundColor);

    StepCameraData? GetCameraData();

    /// <summary>Puts the camera there, and prepares nothing else.</summary>
    void SetupCamera(StepCameraData cameraData);
    void SetGesturesReferenceCameraData(StepCameraData cameraData);
    void MoveCamera(StepCameraData from, StepCameraData to, float duration, Action? onComplete = null);
    void MoveCamera(StepCameraData to, float duration, Action? onComplete = null);
    void FocusCamera(StepCameraData to, float duration, Action? onComplete = null);
    void PanCameraToViewportPosition(Vector2 targetPosition, Vector3 modelStartPosition, float duration, Action? onComplete = null);
    void RotateCamera(Vector2 delta);
    float GetCameraDistance(StepCameraData to);
    void ResetCameraPosition(float duration, Action? onComplete = null);
    void ClearResetCameraPositionFlag();
    void RecalculateCameraData(float viewportWidth, float viewportHeight);

    void ShowBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete = null);
    void HideBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete = null);

    /// <summary>All of them.</summary>
    void HideBricks(float duration, Action? onComplete = null);
    void GhostBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete = null);
    void HideGhostBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete = null);

    void SetBrickAnimations(IReadOnlyList<SceneBrickAnimationData>? brickAnimations);
    void PlayBrickAnimations();
    void ReplayBrickAnimations();
    void StopBrickAnimations();

    /// <summary>Lets parts go from one pose of the model to the next, and the camera with them.</summary>
    void DoExpandAnimation(IReadOnlyList<SwapAnimationKeyframe> swapAnimationSequence);

    void SetupStickers(IEnumerable<SceneBrick> bricks);
    void ToggleStickerAnimations(IEnumerable<SceneBrick> bricks, bool animate, float delayDuration, float animationDuration);
    void PauseStickerAnimations(bool skipToEnd);
    void ResumeStickerAnimations();

    /// <param name="groupedBricks">One line around them all.</param>
    void ApplyOutline(IEnumerable<SceneBrick> singleBricks, IEnumerable<SceneBrick> groupedBricks, Fitting? inBricksFitting);
    void ResetOutline();
    void ApplySilhouette(IEnumerable<SceneBrick> bricks, float targetOpacity, float duration, Action? onComplete = null);
    void EnableShadows(bool enable);
    void ApplyGrayscale(IEnumerable<SceneBrick> bricks);
    void ResetGrayscaleBricks();
    void DoDarkenSceneAnimation(IEnumerable<SceneBrick> bricks, Action? onComplete = null);
    void DoLightenSceneAnimation(Action? onComplete, float duration);
    void ResetDarkenAnimation();
    void ProcessFittings();

    void ShowAlignmentValidation(ViewInfo viewInfo, IEnumerable<SceneBrick> bricksAlreadyIntroduced);
    void HideAlignmentValidation();

    void ToggleColliders(bool shouldCreateColliders);
    void ToggleColliders(IEnumerable<SceneBrick> bricks, bool shouldCreateColliders);
    void SetShouldCreateBrickColliders(bool shouldCreateColliders);
    void SetupAllowedGestures(Gestures gestures);

    /// <summary>While on, the camera draws plainly and each frame anew.</summary>
    void SetBypassRenderingState(bool enabled);
    bool GetBypassRenderingState();
    void BeginHighRefreshRateClip(HighRefreshRateType refreshRateType);
    void EndHighRefreshRateClip(HighRefreshRateType refreshRateType);
}

/// <summary>One pose of the model, and from where it is seen.</summary>
/// <param name="Parts">Places in the scene.</param>
public sealed record SwapAnimationKeyframe(IReadOnlyList<SwapBrickAnimationData> Parts, StepCameraData CameraData);

[Flags]
public enum Gestures { None = 0, Pan = 1, Swipe = 2, Pinch = 4, SingleTap = 8, DoubleTap = 16, All = -1 }

/// <summary>What lies behind the model.</summary>
public class StepVisualizerCustomization
{
    public Sprite? BackgroundTexture { get; init; }
}

public sealed class FranchiseStepVisualizerCustomization : StepVisualizerCustomization
{
    public FranchiseStepVisualizerCustomization(FranchiseData? theme) => BackgroundTexture = theme?.LoadBackgroundImage();
}

public sealed record CreateStepVisualizerOptions(StepVisualizerCustomization? Customization, ScreenRefreshRate MaxRefreshRate);
