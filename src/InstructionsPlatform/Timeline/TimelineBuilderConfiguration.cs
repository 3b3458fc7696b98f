using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using ModelToolkit.Model;

namespace InstructionsPlatform.Timeline;

/// <summary>From what a timeline is built, and how.</summary>
public sealed record TimelineBuilderConfiguration
{
    public required SubBuildDraft SubBuildDraft { get; init; }
    public IReadOnlyList<Bag> Bags { get; init; } = [];
    public bool DisableBags { get; init; }

    /// <summary>For each brick of the draft its bag, or none.</summary>
    public IReadOnlyDictionary<Brick, Bag?> BagMapping { get; init; } = new Dictionary<Brick, Bag?>();
    public IReadOnlyList<BrickInfo> LooseBricks { get; init; } = [];
    public IReadOnlyList<VisibilityRange> VisibilityRange { get; init; } = [];
    public MiscDataBuildingInstruction? MiscDataBuildingInstruction { get; init; }
    public ElementsData? AdditionalBrickData { get; init; }
    public EnrichmentDataModel? EnrichmentData { get; init; }

    /// <summary>Tells of look-alikes from other bags and from earlier steps too.</summary>
    public bool BypassFiltersForBrickConflicts { get; init; }
    public bool ShouldUseBrickFirstPartTransformation { get; init; }
    public MultiBuildOptions MultiBuilds { get; init; } = MultiBuildOptions.Expand | MultiBuildOptions.RenameSteps;

    /// <summary>For young builders.</summary>
    public bool IsFourPlus { get; init; }

    /// <summary>The file's boxes for the cameras are not to be trusted.</summary>
    public bool IsOldVersion { get; init; }
    public bool HasPreferredFitting { get; init; }

    /// <summary>What panels cover of the screen, in pixels: left, bottom, right, top.</summary>
    public Vector4 CameraProcessorPadding { get; init; }

    /// <summary>Lets the camera stand still where the file does not say for which steps it could.</summary>
    public bool SimulateRangeFittings { get; init; }

    /// <summary>All that a loaded path and its sub-model say themselves.</summary>
    public static TimelineBuilderConfiguration For(SubModelInfo subModel, SubBuildAssetsAccessor path)
    {
        var subBuild = path.SubBuildDraft.SubBuild;
        var instruction = subModel.BuildingExperience.BuildingInstructions.Find(one => one.RootSubBuild == subBuild) ?? subModel.BuildingInstruction;
        return new()
        {
            SubBuildDraft = path.SubBuildDraft,
            Bags = subModel.BuildingExperience.GetBags(),
            DisableBags = path.DisableBags,
            BagMapping = path.BagMapping,
            VisibilityRange = path.VisibilityRanges,
            MiscDataBuildingInstruction = subModel.MiscData?.GetMiscDataForBuildingInstruction(instruction?.PersistentId ?? ""),
            EnrichmentData = subModel.EnrichmentData,
            IsOldVersion = path.IsOldVersion,
            HasPreferredFitting = path.HasPreferredFitting,
        };
    }
}
