using InstructionsPlatform.Bricks;

namespace InstructionsPlatform.StepChanges;

/// <summary>The usual transition: it shows the parts, moves the camera, and then adds the bricks.</summary>
public sealed class MoveCameraSimpleTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected override void Run() => Play(ShowParts, PutTogether, MoveCameraToStep, next =>
    {
        if (Flights.Any()) next();
        else Dissolve(next); // all bricks come at once
    });

    /// <summary>What the last step showed above its place would hover there until the camera has arrived.</summary>
    private void PutTogether(Action next)
    {
        if (FromStep is { CurrentView.Explosions.Count: > 0 })
            Dissolve(() => Tools.ExplosionsManager.RevertExplosions(ExplosionMask.All));
        next();
    }

    private void MoveCameraToStep(Action next)
    {
        var to = GetActiveCameraData(ToView);
        MoveCamera(to, ToStep.SkipCameraTransition ? 0 : CameraDurationTo(to), next);
    }
}
