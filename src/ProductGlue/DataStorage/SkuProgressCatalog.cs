using Engine.Storage;
using Newtonsoft.Json;

namespace ProductGlue.DataStorage;

/// <summary>
/// The sets whose progress in the instructions counts. One that is taken out starts from its first step again.
/// </summary>
public sealed class SkuProgressCatalog(string userId)
{
    private const string Environment = "Default", SettingsKey = "DavazadUserSettings";

    private string PersistenceKey => $"{Environment}_{SettingsKey}_{userId}";

    public void DeleteUserProgress(string skuId)
    {
        var list = JsonConvert.DeserializeObject<SkuProgressList>(SavedValues.Text(PersistenceKey, "{}")) ?? new();
        if (!list.SkuProgressKeys.Remove(skuId)) return;
        SavedValues.Set(PersistenceKey, JsonConvert.SerializeObject(list));
        SavedValues.Flush();
    }

    private sealed record SkuProgressList
    {
        public List<string> SkuProgressKeys { get; init; } = [];
    }
}
