using System.Numerics;
using InstructionsPlatform.Explosions;
using InstructionsPlatform.Timeline;
using ModelToolkit.Settings;

namespace InstructionsPlatform.StepChanges;

/// <summary>What the ways between a model and the pieces built for it have in common.</summary>
public abstract class SubBuildTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected const float FocusCameraTime = 0.8f;

    private static readonly Vector2 targetViewportPosition = new(Constants.SmallTransitionTargetX, Constants.SmallTransitionTargetY);

    protected SubBuildInfo SubBuild => ToStep.Parent!;

    /// <summary>How the model is shown that is left.</summary>
    protected ViewInfo FromView => FromStep!.CurrentView;

    protected Phase Focus(ViewInfo? view, float duration) => next => FocusCamera(GetActiveCameraData(view), duration, next);

    /// <summary>The old model fades on its way out of the middle.</summary>
    protected Phase PushModelAside(float duration) => Together(FadeOut(FromView.ActiveBricks, duration), next =>
        Visualizer.PanCameraToViewportPosition(targetViewportPosition, GetActiveCameraData(FromView)?.VisibleFitting.Center ?? Vector3.Zero, duration, next));

    protected void HideArrows()
    {
        Tools.ExplosionsManager.RevertExplosions(ExplosionMask.Arrows);
        Tools.ExplosionsManager.RefreshArrows();
    }
}
