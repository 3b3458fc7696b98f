using InstructionsPlatform.StepCameras;
using ModelToolkit.Assets;
using RenderingCore.Quality;

namespace InstructionsPlatform.Timeline;

/// <summary>Builds a timeline by running the build steps in the order in which they depend on each other.</summary>
public static class TimelineDataBuilderDirector
{
    /// <summary>Returns null if a part of the model cannot be created. In that case everything is removed from the scene again.</summary>
    public static TimelineContext? CreateTimelineContext(TimelineBuilderConfiguration configuration)
    {
        var builder = new TimelineDataBuilder(configuration);
        builder.CreateSteps();
        if (!builder.CreateBricks() || !builder.AddVariantGeometries())
        {
            builder.Cleanup();
            return null;
        }
        builder.SetupSteps();
        builder.SetupElementWarnings();
        builder.ProcessVisibilityRanges();
        builder.ComputeBricksVisibility();
        var context = builder.CreateContext();
        builder.AddClickIconData(context.ExplosionsManager);
        StepCameraPass.ComputeCameraData(context.TimelineData, context.StepCameraProcessor, 0, 0);
        if (configuration.SimulateRangeFittings)
        {
            var (width, height) = QualityManager.GetBaseScreenSize();
            SharedCameras.Share(context.TimelineData, context.ExplosionsManager, (float)width / height);
        }
        QualityManager.SetSkuParameters(AssetSizeMonitor.TotalVertexCount, (ulong)AssetSizeMonitor.TotalMaterialCount);
        return context;
    }
}
