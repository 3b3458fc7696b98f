using Engine.Pictures;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Media;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Timeline;

namespace InstructionsPlatform.Moments.Choices;

/// <summary>The choice that follows a path, and the one that led to it.</summary>
public sealed record ChoiceImplementation(IChoiceData? UpcomingChoices, IChoiceData? PreviousChoices);

/// <summary>The pictures of one choice. The caller must release them.</summary>
public interface IChoiceData
{
    Texture? GetBackgroundTexture();

    /// <summary>Returns the pictures by the names of the options.</summary>
    IReadOnlyDictionary<string, Texture?> GetChoiceImageSets();
}

/// <summary>Takes a picture of the model as a view shows it.</summary>
public delegate Texture TakePicture(TimelineContext context, ViewInfo view);

public static class ChoiceFactory
{
    /// <summary>Returns null if the set has no choices.</summary>
    public static ChoiceImplementation? Create(SkuAssetAccessor set, SubModelInfo subModel, TimelineSelectionFlags path,
        IReadOnlyList<BuildingInstructionInfo> instructions, TakePicture takePicture)
    {
        var graph = subModel.BuildingExperience.Graph;
        if (!graph.IsGraphValid()) return set.DependencyGraph is { } order ? BetweenModels(order, set.SkuInfo, subModel) : null;
        if (graph!.GetRootChoiceNode() is null) return null;

        var nodes = graph.GetAllBINodes();
        var node = nodes.Find(one => one.BI?.RootSubBuild.PersistentId is { } id && id == path.SubBuildId)
            ?? nodes.Find(one => one.BI?.RootSubBuild.Name == path.TimelineName);
        var dependencies = node?.GetParentGraphNode()?.Dependencies ?? [];
        if (node?.Parent is ChoiceNode chosen)
            return new(null, dependencies.Exists(one => one.Successor?.PersistentId == chosen.PersistentId) ? DataFor(chosen) : null);
        // Nothing follows the closing instruction of a set.
        return new(dependencies.Find(one => one.Predecessor?.PersistentId == node?.PersistentId)?.Successor is ChoiceNode next
            ? DataFor(next)
            : null, null);

        IChoiceData DataFor(ChoiceNode choice) =>
            subModel.EnrichmentData?.StoryChoices.Find(one => one.ChoiceNodeUuid == choice.PersistentId) is { } story
                ? new EnrichmentChoiceData(story) : new FallbackChoiceData(choice, instructions, takePicture);
    }

    /// <summary>Finds the model and the path that an option leads to. Returns null if the set does not know the identifier.</summary>
    /// <param name="identifier">The identifier of a node in the model's graph or of a path, or in older sets of another model.</param>
    public static (SubModelInfo Model, PathData Path)? Find(SkuInfo set, SubModelInfo subModel, string identifier)
    {
        var name = subModel.BuildingExperience.Graph.GetAllBINodes().Find(node => node.PersistentId == identifier)?.BI?.RootSubBuild.Name
            ?? identifier;
        if (subModel.Paths.Find(path => path.Name == name) is { } own) return (subModel, own);
        var other = set.SubModels.FirstOrDefault(model =>
            model.Name == identifier || model.VxId.Equals(identifier, StringComparison.OrdinalIgnoreCase));
        return other?.Paths.FirstOrDefault() is { } first ? (other, first) : null;
    }

    /// <summary>Creates the choice for older sets, in which the first model leads to all others.</summary>
    private static ChoiceImplementation BetweenModels(DependencyGraph order, SkuInfo set, SubModelInfo subModel)
    {
        var opening = set.SubModels.FirstOrDefault(one =>
            one.VxId.Equals(order.BuildGraph.FirstOrDefault()?.Id, StringComparison.OrdinalIgnoreCase));
        var data = opening?.EnrichmentData?.StoryChoices.FirstOrDefault() is { } story ? new EnrichmentChoiceData(story) : null;
        return subModel == opening ? new(data, null) : new(null, data);
    }
}

/// <summary>The pictures that the story defines. They were downloaded together with it.</summary>
public sealed class EnrichmentChoiceData(StoryChoices storyChoices) : IChoiceData
{
    public Texture? GetBackgroundTexture() => FromCache(storyChoices.BackgroundImageUrl);

    public IReadOnlyDictionary<string, Texture?> GetChoiceImageSets()
    {
        var pictures = new Dictionary<string, Texture?>();
        foreach (var choice in storyChoices.Choices) pictures[choice.Identifier ?? ""] = FromCache(choice.ImageUrl);
        return pictures;
    }

    private static Texture? FromCache(string? address) => string.IsNullOrEmpty(address) ? null : CachedPicture.Load(address)?.Texture;
}

/// <summary>Pictures taken of the models, for choices without pictures in the story.</summary>
public sealed class FallbackChoiceData(ChoiceNode choiceNode, IReadOnlyList<BuildingInstructionInfo> instructions, TakePicture takePicture)
    : IChoiceData
{
    public IEnumerable<BuildingInstruction> Ways =>
        choiceNode.Children.OfType<BINode>().Select(static node => node.BI).OfType<BuildingInstruction>();

    public Texture GetBackgroundTexture() => Plain(127);

    public IReadOnlyDictionary<string, Texture?> GetChoiceImageSets()
    {
        var pictures = new Dictionary<string, Texture?>();
        foreach (var instruction in Ways)
        {
            var context = instructions.FirstOrDefault(info => info.BuildingInstruction == instruction)?.TimelineContexts.FirstOrDefault();
            var built = context?.TimelineData.GetSubBuildByIdFromRoot(instruction.RootSubBuild.PersistentId ?? "", 0);
            var view = built?.StartImageViewInfos.FirstOrDefault() ?? built?.LastBiStep?.MainView;
            pictures[instruction.RootSubBuild.Name ?? ""] = context is null || view is null ? Plain(255) : takePicture(context, view);
        }
        return pictures;
    }

    private static Texture Plain(byte grey)
    {
        var texture = new Texture(2, 2);
        var pixel = new Pixel(grey, grey, grey, 255);
        texture.SetPixels([pixel, pixel, pixel, pixel]);
        return texture;
    }
}
