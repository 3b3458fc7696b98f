namespace InstructionsPlatform.StepChanges;

/// <summary>The usual way on: the parts, then the camera, then the bricks come.</summary>
public sealed class MoveCameraSimpleTransitionHandler(InstructionsTransitionContext context) : InstructionsTransitionHandler(context)
{
    protected override void Run() => Play(ShowParts, MoveCameraToStep);

    private void MoveCameraToStep(Action next)
    {
        var to = GetActiveCameraData(ToView);
        MoveCamera(to, ToStep.SkipCameraTransition ? 0 : CameraDurationTo(to), next);
    }
}
