using System.Diagnostics;
using Foundation.Logging;
using InstructionsPlatform.Steps;

namespace InstructionsPlatform.StepCameras;

/// <summary>Computes the cameras for all views of a timeline.</summary>
internal static class StepCameraPass
{
    /// <param name="width">The width in pixels. If it or the height is 0, the whole screen is used.</param>
    public static void ComputeCameraData(TimelineData timeline, StepCameraProcessor processor, int width, int height)
    {
        var start = Stopwatch.GetTimestamp();
        var farthest = float.NegativeInfinity;
        foreach (var step in timeline.Steps)
        {
            var view = step.MainView;
            FrameMainView(step, processor, width, height);
            farthest = MathF.Max(farthest, view.CameraData!.MaxZoomOutDistance);
            foreach (var other in step.ExtraViews.Concat(step.EndOnHighViews))
            {
                other.CameraData = Compute(step, other, processor, width, height);
                other.CameraData.IsExtraView = true;
            }
            // The variants of a step get an enlarged camera too, so that the model stays in place when the builder switches between them.
            if (step.HasCustomization)
                foreach (var way in step.ExtraViews) way.EnlargedCameraData = ComputeEnlarged(step, way, processor, width, height);
        }
        foreach (var step in timeline.Steps) step.MainView.CameraData!.MaxZoomOutDistance = farthest;
        StepCameraProcessor.FixDistances(timeline.Steps);

        foreach (var subBuild in TimelineDataUtils.GetAllSubBuilds(timeline.RootSubBuild).Append(timeline.RootSubBuild))
        {
            subBuild.SubBuildFitting = processor.ConstructCustomFitting(subBuild);
            if (subBuild.LastBiStep is not { } last) continue;
            foreach (var view in subBuild.StartImageViewInfos) view.CameraData = processor.Compute(last, view);
        }
        processor.Cleanup();
        ZEKOLogger.LogDebug(ZORVPlatformLogCategories.BiPlayer,
            $"[{nameof(StepCameraProcessor)}]: Process Time {Stopwatch.GetElapsedTime(start).TotalSeconds}");
    }

    /// <summary>Computes the main view's cameras, with and without room for the parts panel.</summary>
    public static void FrameMainView(BiStep step, StepCameraProcessor processor, int width = 0, int height = 0)
    {
        var view = step.MainView;
        view.CameraData = Compute(step, view, processor, width, height);
        view.EnlargedCameraData = ComputeEnlarged(step, view, processor, width, height);
    }

    /// <summary>Whether the step belongs to a copy. Only then is the count of copies shown above the model, which needs room.</summary>
    private static bool IsCounted(BiStep step) => (step as QbxfStep)?.FindParentMultiBuild() is not null;

    private static StepCameraData Compute(BiStep step, ViewInfo shown, StepCameraProcessor processor, int width, int height) =>
        processor.Compute(step, shown, width, height, IsCounted(step) ? processor.Padding : processor.Padding with { W = 0 });

    private static StepCameraData ComputeEnlarged(BiStep step, ViewInfo shown, StepCameraProcessor processor, int width, int height) =>
        IsCounted(step)
            ? processor.Compute(step, shown, width, height, processor.Padding with { X = 0 })
            : processor.Compute(step, shown, width, height, processor.Padding with { W = 0 }, ignorePadding: true,
                shown.CameraData!.ReferenceZ);
}
