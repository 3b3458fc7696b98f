using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;

namespace ProductGlue.DataStorage;

/// <summary>
/// The sets whose progress in the instructions counts. One that is taken out starts from its first step again.
/// </summary>
public sealed class SkuProgressCatalog(string userId, IPersistence persistence) : SettingsController<SkuProgressList>(persistence, static () => new())
{
    internal const string SettingsKey = "DavazadUserSettings";

    protected override string PersistenceKey => $"{SettingsKey}_{userId}";

    public void DeleteUserProgress(string skuId)
    {
        if (DataModel.SkuProgressKeys.Remove(skuId)) Save();
    }

    /// <summary>Its owner loads it. What is still stored of a set that does not count goes.</summary>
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
}

/// <summary>As it is stored.</summary>
public sealed class SkuProgressList
{
    public List<string> SkuProgressKeys { get; set; } = [];
}
