using InstructionsPlatform.StepCameras;
using ModelToolkit.Assets;
using RenderingCore.Quality;

namespace InstructionsPlatform.Timeline;

/// <summary>Builds a timeline in the one order in which each step finds what it needs.</summary>
public static class TimelineDataBuilderDirector
{
    /// <summary>None when something of the model cannot be shown; nothing is left in the scene then.</summary>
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
