using System.Numerics;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Settings;

namespace InstructionsPlatform.StepChanges;

/// <summary>The base of transitions between a model and its sub-builds.</summary>
public abstract class SubBuildTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected const float FocusCameraTime = 0.8f;

    private static readonly Vector2 targetViewportPosition = new(Constants.SmallTransitionTargetX, Constants.SmallTransitionTargetY);

    protected SubBuildInfo SubBuild => ToStep.Parent!;

    /// <summary>The view of the previous step.</summary>
    protected ViewInfo FromView => FromStep!.CurrentView;

    protected Phase Focus(ViewInfo? view, float duration) => next => FocusCamera(GetActiveCameraData(view), duration, next);

    /// <summary>Fades the old model out while it moves aside.</summary>
    protected Phase PushModelAside(float duration) => Together(FadeOut(FromView.ActiveBricks, duration), next =>
        Visualizer.PanCameraToViewportPosition(targetViewportPosition, GetActiveCameraData(FromView)?.VisibleFitting.Center ?? Vector3.Zero,
            duration, next));

    /// <summary>
    /// Lets the parts of the previous step leave with its model. The new ones come in when the sub-build is there, see
    /// <see cref="InstructionsTransitionHandler.ShowParts"/>.
    /// </summary>
    protected void HideOldParts() => Tools.ElementOverviewControl.Hide();

    protected void HideArrows()
    {
        Tools.ExplosionsManager.RevertExplosions(ExplosionMask.Arrows);
        Tools.ExplosionsManager.RefreshArrows();
    }
}
