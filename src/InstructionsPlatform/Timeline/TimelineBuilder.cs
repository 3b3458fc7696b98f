using InstructionsPlatform.StepCameras;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Timeline;

/// <summary>Selects the steps of a timeline and adds generated ones. Each instance builds one timeline.</summary>
internal abstract class TimelineBuilder(SubBuildInfo subBuild, StepCameraProcessor cameras)
{
    protected SubBuildInfo SubBuild => subBuild;
    protected List<TimelineStep> Steps { get; } = [];

    public InstructionsTimeline Build(bool isShallow)
    {
        SetTimeline();
        AddCustomSteps();
        foreach (var (index, step) in Steps.Index())
            (step.IndexInCurrentTimeline, step.IsLastInCurrentTimeline) = (index, index == Steps.Count - 1);
        RecomputeLastStepCameraData();
        return new(Steps, isShallow);
    }

    protected abstract void SetTimeline();
    protected virtual void AddCustomSteps() { }

    /// <summary>
    /// Computes the camera of the last step again, which shows the whole model. Which step is the last one is known only after
    /// the build.
    /// </summary>
    protected virtual void RecomputeLastStepCameraData() { }

    protected void FrameAnew(BiStep step)
    {
        StepCameraPass.FrameMainView(step, cameras);
        cameras.Cleanup();
    }

    /// <summary>Creates a step with the same view but without arrows, to show the finished model.</summary>
    protected static CustomBiStep Closing(ViewInfo view, SubBuildInfo? parent) =>
        Showing(view, view.ActiveBricks, view.InactiveBricks, view.GhostableBricks, parent);

    /// <summary>Creates a step with the same camera but other bricks.</summary>
    protected static CustomBiStep Showing(ViewInfo from, IEnumerable<SceneBrick> active, IEnumerable<SceneBrick> inactive,
        IEnumerable<SceneBrick> ghostable, SubBuildInfo? parent) =>
        new(new CustomViewInfo(active, inactive, ghostable, from.Explosions.Where(static explosion => !explosion.HasArrows()))
        {
            CameraData = from.CameraData,
            EnlargedCameraData = from.EnlargedCameraData,
            Camera = from.Camera,
            CameraFittings = from.CameraFittings,
            ModelTransformation = from.ModelTransformation,
        })
        { Parent = parent };

    protected static bool BringsAnything(BiStep step, ViewInfo view) =>
        step.SubBuilds.Count > 0 || step.Bricks.Count > 0 || view.Explosions.Any(ExplodeExtension.HasArrows);
}
