using System.Diagnostics;
using System.Numerics;
using Foundation.Logging;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.StepCameras;

/// <summary>Finds the cameras of all views of a timeline.</summary>
internal static class StepCameraPass
{
    /// <param name="width">With the height in pixels; the whole screen if one of them is 0.</param>
    public static void ComputeCameraData(TimelineData timeline, StepCameraProcessor processor, int width, int height)
    {
        var start = Stopwatch.GetTimestamp();
        var padding = processor.Padding;
        var farthest = float.NegativeInfinity;
        foreach (var step in timeline.Steps)
        {
            var view = step.MainView;
            var isCounted = step.FindParentMultiBuild() is not null; // the count of copies takes room above the model
            view.CameraData = Compute(view);
            view.EnlargedCameraData = ComputeEnlarged(view);
            farthest = MathF.Max(farthest, view.CameraData.MaxZoomOutDistance);
            foreach (var other in step.ExtraViews.Concat(step.EndOnHighViews))
            {
                other.CameraData = Compute(other);
                other.CameraData.IsExtraView = true;
            }
            // Whichever way the builder chooses, the model stands where it stood.
            if (step.HasCustomization)
                foreach (var way in step.ExtraViews) way.EnlargedCameraData = ComputeEnlarged(way);

            StepCameraData Compute(ViewInfo shown) => processor.Compute(step, shown, width, height, isCounted ? padding : padding with { W = 0 });
            StepCameraData ComputeEnlarged(ViewInfo shown) => isCounted
                ? processor.Compute(step, shown, width, height, padding with { X = 0 })
                : processor.Compute(step, shown, width, height, padding with { W = 0 }, ignorePadding: true, shown.CameraData!.ReferenceZ);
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
        ZEKOLogger.LogDebug(ZORVPlatformLogCategories.BiPlayer, $"[{nameof(StepCameraProcessor)}]: Process Time {Stopwatch.GetElapsedTime(start).TotalSeconds}");
    }
}
