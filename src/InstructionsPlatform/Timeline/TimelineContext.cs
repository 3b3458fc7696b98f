using Engine.Machine;
using InstructionsPlatform.Arrows;
using InstructionsPlatform.Bricks;
using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;
using RenderingCore.Quality;

namespace InstructionsPlatform.Timeline;

/// <summary>The timeline of one path, with the services that show its steps.</summary>
public sealed record TimelineContext(
    TimelineData TimelineData, IExplosionsManager ExplosionsManager, AlignmentLinesManager AlignmentLinesManager,
    FunctionArrowsManager FunctionArrowsManager, StepCameraProcessor StepCameraProcessor)
{
    private (int Width, int Height) cameraSize = QualityManager.GetBaseScreenSize();
    private float glassDpi = Window.GlassDpi;

    /// <summary>Whether what the cameras show in its real size still has it: the window may have changed since.</summary>
    public bool HasRealSizes => glassDpi == Window.GlassDpi;

    public bool HasCamerasFor(int viewportWidth, int viewportHeight) => cameraSize == (viewportWidth, viewportHeight);

    /// <summary>Computes all cameras again for a view of this size in pixels.</summary>
    public void RecalculateCameraData(int viewportWidth, int viewportHeight)
    {
        (cameraSize, glassDpi) = ((viewportWidth, viewportHeight), Window.GlassDpi);
        StepCameraPass.ComputeCameraData(TimelineData, StepCameraProcessor, viewportWidth, viewportHeight);
    }

    public void Cleanup()
    {
        TimelineData.Cleanup();
        ExplosionsManager.Cleanup();
        AlignmentLinesManager.Cleanup();
        FunctionArrowsManager.Cleanup();
        StepCameraProcessor.Cleanup();
    }
}
