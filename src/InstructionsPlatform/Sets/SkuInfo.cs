using Foundation.Logging;
using ModelToolkit.Assets;

namespace InstructionsPlatform.Sets;

/// <summary>A loaded set.</summary>
public sealed class SkuInfo : IDisposable
{
    private DependencyGraph? dependencyGraph;

    /// <summary>The product number.</summary>
    public string Id { get; set; } = "";

    /// <summary>In the order of the recipe.</summary>
    public IReadOnlyList<SubModelInfo> SubModels { get; set; } = [];

    /// <summary>For young builders.</summary>
    public bool IsFourPlus { get; set; }

    /// <summary>The age from which on it is meant, in whole years.</summary>
    public int Suitability { get; set; }

    /// <summary>Ends with a film of the whole, once all parts are built.</summary>
    public bool IsModular { get; set; }
    public bool IsXmasFranchise { get; set; }
    public bool HasMusic { get; set; }
    public JsonAsset? DependencyGraphAsset { get; set; }

    /// <summary>Which build unlocks which; none if the set has no such document, or none that can be read.</summary>
    public DependencyGraph? DependencyGraph => dependencyGraph ??= ReadDependencyGraph();

    /// <summary>Reads the documents of all sub-models; after that the set is ready.</summary>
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
