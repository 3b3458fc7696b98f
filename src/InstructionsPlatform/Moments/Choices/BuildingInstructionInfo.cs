using InstructionsLibrary.Instructions;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Moments.Choices;

/// <summary>One instruction of a chosen sub-model, with the timelines that were built for it.</summary>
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
    /// <summary>Finds the instruction that a timeline belongs to. A file without a graph has one instruction for all paths.</summary>
    /// <exception cref="InvalidOperationException">There is no such instruction.</exception>
    public static BuildingInstructionInfo GetBuildingInstructionInfo(SubModelInfo subModel, IReadOnlyList<BuildingInstructionInfo> infos,
        string timelineName) =>
        subModel.BuildingExperience.Graph.IsGraphValid()
            ? infos.First(info => info.BuildingInstruction.RootSubBuild.Name == timelineName)
            : infos[0];

    /// <inheritdoc cref="GetBuildingInstructionInfo"/>
    public static TimelineContext GetRelevantTimelineContext(SubModelInfo subModel, IReadOnlyList<BuildingInstructionInfo> infos,
        string timelineName) =>
        GetBuildingInstructionInfo(subModel, infos, timelineName).TimelineContexts.First();
}
