namespace InstructionsPlatform.StepChanges;

/// <summary>The usual transition: it shows the parts, moves the camera, and then adds the bricks.</summary>
public sealed class MoveCameraSimpleTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected override void Run() => Play(ShowParts, MoveCameraToStep, next =>
    {
        if (Flights.Any()) next();
        else Dissolve(next); // all bricks come at once
    });

    private void MoveCameraToStep(Action next)
    {
        var to = GetActiveCameraData(ToView);
        MoveCamera(to, ToStep.SkipCameraTransition ? 0 : CameraDurationTo(to), next);
    }
}
