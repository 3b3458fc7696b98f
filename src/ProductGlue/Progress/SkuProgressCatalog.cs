using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using Newtonsoft.Json;

namespace ProductGlue.Progress;

/// <summary>
/// The sets whose stored progress is valid. A set that has been removed starts from its first step again. If the list is missing or
/// damaged, all stored progress is valid.
/// </summary>
public sealed class SkuProgressCatalog(string userId, IPersistence persistence)
    : SettingsController<SkuProgressList>(persistence, () => new() { SkuProgressKeys = FindSets(userId, persistence) })
{
    internal const string SettingsKey = "DavazadUserSettings";

    protected override string PersistenceKey => $"{SettingsKey}_{userId}";

    public void DeleteUserProgress(string skuId)
    {
        if (DataModel.SkuProgressKeys.Remove(skuId)) Save();
    }

    /// <summary>
    /// Makes the controller for a set; the caller loads it. A set that is not in the catalog yet is added, and its old progress is
    /// deleted.
    /// </summary>
    public SkuProgressController GetSkuProgressController(SkuInfo sku)
    {
        var controller = new SkuProgressController(sku, userId, Persistence);
        if (!DataModel.SkuProgressKeys.Contains(sku.Id))
        {
            DataModel.SkuProgressKeys.Add(sku.Id);
            controller.Delete();
            Save();
        }
        controller.Deleted += DeleteUserProgress;
        return controller;
    }

    private static List<string> FindSets(string userId, IPersistence persistence)
    {
        var start = $"{persistence.GetEnvironment()}_{SkuProgressController.Prefix}_{userId}_";
        return [.. persistence.GetKeys().Where(key => key.StartsWith(start, StringComparison.Ordinal)).Select(key => key[start.Length..])];
    }
}

/// <summary>The stored form of the catalog.</summary>
public sealed class SkuProgressList
{
    [JsonProperty(Required = Required.Always)] public List<string> SkuProgressKeys { get; set; } = [];
}
