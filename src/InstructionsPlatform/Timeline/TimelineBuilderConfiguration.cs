using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using ModelToolkit.Drafts;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Timeline;

/// <summary>The data and options for building a timeline.</summary>
public sealed record TimelineBuilderConfiguration
{
    public required SubBuildDraft SubBuildDraft { get; init; }
    public IReadOnlyList<Bag> Bags { get; init; } = [];
    public bool DisableBags { get; init; }

    /// <summary>The bag of each brick of the draft, or null.</summary>
    public IReadOnlyDictionary<Brick, Bag?> BagMapping { get; init; } = new Dictionary<Brick, Bag?>();
    public IReadOnlyList<BrickInfo> LooseBricks { get; init; } = [];

    /// <summary>Bricks that an earlier path of the set has used already. Their bags are open, on whichever device that was.</summary>
    public IReadOnlySet<Brick> BricksOfEarlierPaths { get; init; } = new HashSet<Brick>();
    public IReadOnlyList<VisibilityRange> VisibilityRange { get; init; } = [];
    public MiscDataBuildingInstruction? MiscDataBuildingInstruction { get; init; }
    public ElementsData? AdditionalBrickData { get; init; }
    public EnrichmentDataModel? EnrichmentData { get; init; }

    /// <summary>Whether look-alikes from other bags and earlier steps are included.</summary>
    public bool BypassFiltersForBrickConflicts { get; init; }
    public bool ShouldUseBrickFirstPartTransformation { get; init; }
    public MultiBuildOptions MultiBuilds { get; init; } = MultiBuildOptions.Expand | MultiBuildOptions.RenameSteps;

    /// <summary>Whether the set is for young builders.</summary>
    public bool IsFourPlus { get; init; }

    /// <summary>Whether the file's boxes for the cameras are unreliable.</summary>
    public bool IsOldVersion { get; init; }
    public bool HasPreferredFitting { get; init; }

    /// <summary>The screen area that panels cover, in pixels: left, bottom, right, top.</summary>
    public Vector4 CameraProcessorPadding { get; init; }

    /// <summary>Whether consecutive steps share a camera position if the file does not define ranges for that.</summary>
    public bool SimulateRangeFittings { get; init; }

    /// <summary>Creates the configuration with the data of a loaded path and its sub-model.</summary>
    public static TimelineBuilderConfiguration For(SubModelInfo subModel, SubBuildAssetsAccessor path)
    {
        var subBuild = path.SubBuildDraft.SubBuild;
        var instruction = subModel.BuildingExperience.BuildingInstructions.Find(one => one.RootSubBuild == subBuild)
            ?? subModel.BuildingInstruction;
        return new()
        {
            SubBuildDraft = path.SubBuildDraft,
            Bags = subModel.BuildingExperience.GetBags(),
            DisableBags = path.DisableBags,
            BagMapping = path.BagMapping,
            BricksOfEarlierPaths = subModel.BuildingExperience.Graph.GetPredecessors(subBuild)
                .SelectMany(static earlier => earlier.RootSubBuild.GetBricks()).ToHashSet(),
            VisibilityRange = path.VisibilityRanges,
            MiscDataBuildingInstruction = subModel.MiscData?.GetMiscDataForBuildingInstruction(instruction?.PersistentId ?? ""),
            EnrichmentData = subModel.EnrichmentData,
            IsOldVersion = path.IsOldVersion,
            HasPreferredFitting = path.HasPreferredFitting,
        };
    }
}
