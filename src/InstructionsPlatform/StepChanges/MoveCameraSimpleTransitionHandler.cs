namespace InstructionsPlatform.StepChanges;

/// <summary>The usual transition: it shows the parts, moves the camera, and then adds the bricks.</summary>
public sealed class MoveCameraSimpleTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected override void Run() => Play(ShowParts, MoveCameraToStep);

    private void MoveCameraToStep(Action next)
    {
        var to = GetActiveCameraData(ToView);
        if (ToStep.SkipCameraTransition) Leap(to, next);
        else MoveCamera(to, CameraDurationTo(to), next);
    }
}
