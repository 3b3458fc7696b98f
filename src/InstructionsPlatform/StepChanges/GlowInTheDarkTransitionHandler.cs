using InstructionsPlatform.Explosions;
using ModelToolkit.Model;

namespace InstructionsPlatform.StepChanges;

/// <summary>Some bricks of the step that is left glow: it gets dark for a moment, so that one sees it. Then the way on is chosen anew.</summary>
public sealed class GlowInTheDarkTransitionHandler(InstructionsTransitionContext context, Action transitionContinuation) : InstructionsTransitionHandler(context)
{
    private const float SecondsOfDark = 2, LightenDuration = 1.5f, ResetCameraDuration = 0.8f;

    protected override bool IsInterlude => true;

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
        Play(next => Visualizer.DoDarkenSceneAnimation(glowing, next), Wait(SecondsOfDark), next => Visualizer.DoLightenSceneAnimation(next, LightenDuration), _ => transitionContinuation());
    }

    /// <summary>The old step stays as it is for the way on.</summary>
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
