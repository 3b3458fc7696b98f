using System.Numerics;
using Engine.Maths;
using Engine.Pictures;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Themes;
using ModelToolkit.Model;
using RenderingCore.Cameras;

namespace InstructionsPlatform.StepView;

/// <summary>
/// Shows the model in 3D: it controls the camera, the visible bricks and their animations. The callbacks of animations are also
/// called if they are interrupted.
/// </summary>
public interface IStepVisualizerControl : IControl, IInputLockable
{
    /// <summary>Sets all bricks that will ever be shown. Call it once.</summary>
    void Setup(IEnumerable<SceneBrick> bricks);
    ZRPCamera? GetStepCamera();
    IAlignmentValidationControl? GetAlignmentValidation();
    void SetCustomization(StepVisualizerCustomization customization);
    void SetBackgroundColor(Color backgroundColor);

    StepCameraData? GetCameraData();

    /// <summary>Moves the camera there, without any other preparation.</summary>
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

    /// <summary>Hides all bricks.</summary>
    void HideBricks(float duration, Action? onComplete = null);
    void GhostBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete = null);
    void HideGhostBricks(IEnumerable<SceneBrick> bricks, float duration, Action? onComplete = null);

    void SetBrickAnimations(IReadOnlyList<SceneBrickAnimationData>? brickAnimations);
    void PlayBrickAnimations();
    void ReplayBrickAnimations();
    void StopBrickAnimations();

    /// <summary>Moves the parts and the camera through a sequence of poses.</summary>
    void DoExpandAnimation(IReadOnlyList<SwapAnimationKeyframe> swapAnimationSequence);

    void SetupStickers(IEnumerable<SceneBrick> bricks);
    void ToggleStickerAnimations(IEnumerable<SceneBrick> bricks, bool animate, float delayDuration, float animationDuration);
    void PauseStickerAnimations(bool skipToEnd);
    void ResumeStickerAnimations();

    /// <param name="groupedBricks">Bricks with one common outline.</param>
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

    /// <summary>Switches to plain rendering in every frame.</summary>
    void SetBypassRenderingState(bool enabled);
    bool GetBypassRenderingState();
    void BeginHighRefreshRateClip(HighRefreshRateType refreshRateType);
    void EndHighRefreshRateClip(HighRefreshRateType refreshRateType);
}

/// <summary>A pose of the model with its camera.</summary>
/// <param name="Parts">The parts with their positions in the scene.</param>
public sealed record SwapAnimationKeyframe(IReadOnlyList<SwapBrickAnimationData> Parts, StepCameraData CameraData);

[Flags]
public enum Gestures { None = 0, Pan = 1, Swipe = 2, Pinch = 4, SingleTap = 8, DoubleTap = 16, All = -1 }

/// <summary>The background behind the model.</summary>
public class StepVisualizerCustomization
{
    public Sprite? BackgroundTexture { get; init; }
}

public sealed class FranchiseStepVisualizerCustomization : StepVisualizerCustomization
{
    public FranchiseStepVisualizerCustomization(FranchiseData? theme) => BackgroundTexture = theme?.LoadBackgroundImage();
}

public sealed record CreateStepVisualizerOptions(StepVisualizerCustomization? Customization, ScreenRefreshRate MaxRefreshRate);
