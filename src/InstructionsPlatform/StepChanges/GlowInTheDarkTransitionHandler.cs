using InstructionsPlatform.Bricks;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

/// <summary>
/// Darkens the scene for a moment to show glowing bricks of the previous step. Afterwards the transition into the new step is
/// selected again.
/// </summary>
public sealed class GlowInTheDarkTransitionHandler(InstructionsTransitionContext context, Action transitionContinuation)
    : InstructionsTransitionHandler(context)
{
    private const float SecondsOfDark = 2, LightenDuration = 1.5f, ResetCameraDuration = 0.8f;

    protected override void Run()
    {
        Tools.StepNavigation.Hide();
        Tools.StepNavigation.DisableInput();
        Visualizer.DisableInput();
        MoveCamera(FromStep!.MainView.CameraData, 0);
        Visualizer.ResetCameraPosition(ResetCameraDuration);
        SlideOutUI();
        Tools.ExplosionsManager.RevertExplosions(ExplosionMask.All);
        var glowing = FromStep.Bricks.Where(SceneBrickExtensions.IsGlowInTheDark).ToArray();
        Play(next => Visualizer.DoDarkenSceneAnimation(glowing, next), Wait(SecondsOfDark),
            next => Visualizer.DoLightenSceneAnimation(next, LightenDuration), _ => transitionContinuation());
    }

    /// <summary>Leaves the old step visible for the next transition.</summary>
    protected override void Finish() => Release();

    protected override void End()
    {
        base.End();
        SlideInUI();
        Tools.StepNavigation.Show();
        Tools.StepNavigation.EnableInput();
        Visualizer.EnableInput();
        Visualizer.DoLightenSceneAnimation(null, 0);
    }
}
