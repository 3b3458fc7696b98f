using InstructionsLibrary.Instructions;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Sets;

/// <summary>One instruction of a chosen sub-model, with the timelines built for it.</summary>
public sealed class BuildingInstructionInfo
{
    public string? Name { get; set; }
    public string? Id { get; set; }
    public required BuildingInstruction BuildingInstruction { get; set; }
    public required SubBuildAssetsAccessor SubBuildAssetsAccessor { get; set; }
    public List<TimelineContext> TimelineContexts { get; } = [];

    public void Cleanup()
    {
        foreach (var context in TimelineContexts) context.Cleanup();
        TimelineContexts.Clear();
    }
}

public static class SubModelToBuildingInstructionUtility
{
    /// <summary>The one that a timeline belongs to. Without a graph the file has a single instruction for all paths.</summary>
    /// <exception cref="InvalidOperationException">There is none.</exception>
    public static BuildingInstructionInfo GetBuildingInstructionInfo(SubModelInfo subModel, IReadOnlyList<BuildingInstructionInfo> infos, string timelineName) =>
        subModel.BuildingExperience.Graph.IsGraphValid() ? infos.First(info => info.BuildingInstruction.RootSubBuild.Name == timelineName) : infos[0];

    /// <inheritdoc cref="GetBuildingInstructionInfo"/>
    public static TimelineContext GetRelevantTimelineContext(SubModelInfo subModel, IReadOnlyList<BuildingInstructionInfo> infos, string timelineName) =>
        GetBuildingInstructionInfo(subModel, infos, timelineName).TimelineContexts.First();
}
