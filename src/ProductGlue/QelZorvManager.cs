using Engine;
using Engine.Storage;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using ModelToolkit.Ostrel;
using ProductGlue.Progress;

namespace ProductGlue;

/// <summary>One visit to one path of a set, with its stored progress.</summary>
public sealed class QelZorvManager(LoadArgs loadArgs, QelExperienceAppSettings settings, IZorvOstrelService ostrelService)
    : BaseZorvManager(loadArgs, settings, ostrelService)
{
    private QelExperience? experience;

    /// <summary>Raised when the scene of the instructions has been loaded; it is still empty.</summary>
    public event Action? ZORVSceneLoaded;

    /// <summary>Raised with the set's number when the set and its progress have been loaded.</summary>
    public event Action<string>? SkuLoaded;

    /// <summary>Raised after each save; for the first time during the start.</summary>
    public event Action<SkuProgressSettings>? SkuProgressUpdated;

    /// <summary>Whether a step is shown, and not the loading screen.</summary>
    public bool IsPathOpen => experience is { IsPathOpen: true };

    private FirstPath First => field ??= new(BiLoadManager, LoadArgs.SkuId, settings, NewCancellation(), PrepareToLoad);

    /// <summary>
    /// Begins to load the path before the visit starts. If it does not start after all, <see cref="BaseZorvManager.RequestExperienceExit"/>
    /// releases what has been loaded.
    /// </summary>
    public void LoadAhead() => _ = First.Load(); // the visit waits for the same task, and explains a failure

    /// <summary>Deletes the user's progress in all sets, and the builder's settings, which all users share.</summary>
    public static void DeleteAllProgress(string userId)
    {
        SkuProgressUsers.Reset(userId);
        PersistenceFactory.CreatePrefsPersistence().DeleteAllWith(PlatformAppSettingsController.SettingsKey);
        SavedValues.Flush();
    }

    /// <summary>Deletes the progress of a set, so that it starts from the beginning at the next visit.</summary>
    public static void DeleteSkuProgress(string sku, string userId) => CatalogOf(userId).DeleteUserProgress(sku);

    /// <summary>Returns null for a set without progress, also if progress from before its removal is still stored.</summary>
    public static SkuProgressSettings? GetSkuProgress(string sku, string userId) => Find(new() { Id = sku }, userId)?.DataModel;

    public static void DeleteSubModelProgress(SkuInfo sku, string subModel, string userId)
    {
        if (Find(sku, userId) is not { } progress || progress.DataModel.GetSubModel(subModel) is null) return;
        progress.DataModel.ResetSubModelProgress(subModel);
        progress.Save();
    }

    /// <summary>From 0 to 1, over all paths of the model.</summary>
    public static float GetSubModelProgress(SkuInfo sku, string subModel, string userId) =>
        Find(sku, userId)?.DataModel.GetSubModel(subModel)?.Paths.Select(static path => path.GetPathProgress()).DefaultIfEmpty()
            .Average() ?? 0;

    protected override PlatformUserSettings DefaultPlatformUserSettings() => new() { brickPreview = false };

    protected override void OnSceneLoaded()
    {
        EngineLog.Info("ZORV Scene loaded");
        ZORVSceneLoaded?.Invoke();
    }

    protected override IBaseZorvExperience GenerateExperience()
    {
        experience = new(LoadArgs, BiLoadManager, settings, SettingsController, First);
        experience.SkuLoaded += skuId => SkuLoaded?.Invoke(skuId);
        experience.SkuProgressUpdated += progress => SkuProgressUpdated?.Invoke(progress);
        return experience;
    }

    private static SkuProgressController? Find(SkuInfo sku, string userId)
    {
        var catalog = CatalogOf(userId);
        if (!catalog.DataModel.SkuProgressKeys.Contains(sku.Id)) return null;
        var progress = catalog.GetSkuProgressController(sku);
        progress.Load();
        return progress;
    }

    private static SkuProgressCatalog CatalogOf(string userId)
    {
        var catalog = new SkuProgressCatalog(userId, PersistenceFactory.CreatePrefsPersistence());
        catalog.Load();
        return catalog;
    }
}
