using Foundation.Logging;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Sets;

/// <summary>A loaded set.</summary>
public sealed class SkuInfo : IDisposable
{
    private DependencyGraph? dependencyGraph;

    /// <summary>The product number.</summary>
    public string Id { get; set; } = "";

    /// <summary>The sub-models in the order of the recipe.</summary>
    public IReadOnlyList<SubModelInfo> SubModels { get; set; } = [];

    /// <summary>Whether the set is for young builders.</summary>
    public bool IsFourPlus { get; set; }

    /// <summary>The minimum age in whole years.</summary>
    public int Suitability { get; set; }

    /// <summary>Whether the set ends with a film of the whole model when all parts are built.</summary>
    public bool IsModular { get; set; }
    public bool IsXmasFranchise { get; set; }
    public bool HasMusic { get; set; }
    public JsonAsset? DependencyGraphAsset { get; set; }

    /// <summary>The order in which models become available; null if the document is missing or invalid.</summary>
    public DependencyGraph? DependencyGraph => dependencyGraph ??= ReadDependencyGraph();

    /// <summary>Reads the documents of all sub-models. Afterwards the set is ready to use.</summary>
    /// <inheritdoc cref="SubModelInfo.DeserializeBuildingExperience"/>
    public void DeserializeAllData()
    {
        foreach (var subModel in SubModels)
        {
            subModel.DeserializeAllData();
            subModel.HandleFullPortfolioEnrichments();
        }
        IsModular = SubModels.FirstOrDefault()?.IsEoahEnabled ?? false;
    }

    public void Dispose()
    {
        foreach (var subModel in SubModels) subModel.Dispose();
    }

    private DependencyGraph? ReadDependencyGraph()
    {
        if (DependencyGraphAsset is not { } asset || asset.IsFailed())
        {
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.SubModelInfo, $"The set {Id} has no dependency graph.");
            return null;
        }
        try { return ContentJson.Read<DependencyGraph>(asset.JsonText); }
        catch (Exception error)
        {
            ZEKOLogger.LogWarning(ZORVPlatformLogCategories.SubModelInfo, $"The dependency graph of set {Id} cannot be read: {error}");
            return null;
        }
    }
}
