using System.Text;
using Engine;
using Engine.Time;
using InstructionsLibrary;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Utilities;
using ModelToolkit.Assets;
using ModelToolkit.Materials;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using Newtonsoft.Json;

namespace InstructionsPlatform.Loading;

/// <summary>
/// Reads the packaged documents that the instructions of a set need once on a background thread, and discards the result. This makes the
/// runtime compile code that the first visit after a start would otherwise wait for.
/// </summary>
public static class LoadingRehearsal
{
    private static bool hasRun;

    static LoadingRehearsal() => StaticState.Cleared += static () => hasRun = false;

    /// <summary>
    /// Returns the number of documents that have been read. Those that are missing or damaged are skipped: the visit itself explains them.
    /// Only the first call of a run reads anything.
    /// </summary>
    public static async Task<int> Run(string setId)
    {
        if (hasRun) return 0;
        hasRun = true;
        using var work = RealWork.Begin();
        AssetCache.Install();
        return await Task.Run(() =>
        {
            MaterialFactory.ReadAhead();
            FranchiseData.Default().Over(new());
            return ReadShared() + ReadSet(setId);
        });
    }

    private static int ReadShared() =>
        Read("ZORV/ZORV_BundledConfig_LIVE.json", static text => JsonConvert.DeserializeObject<ConfigurationContainer>(text))
        + Read("Text/sku_performance_config.json", static text => ContentJson.Read<List<SkuPerformanceConfigModel>>(text))
        + Read("Text/ZORVConflictingElements.json", static text => ElementsData.Read(text))
        + Read("Text/sticker_rotations.xml", static text => StickerSheetAsset.ReadRotations(text, []));

    private static int ReadSet(string id)
    {
        SkuRecipe? recipe = null;
        var count = Read($"Skus/{id}/{id}.json", text => recipe = ContentJson.Read<SkuRecipe>(text));
        foreach (var model in recipe?.BuildingInstructions ?? [])
            count += Read($"Skus/{id}/{id}_{model.Name}.xml",
                    static text => BuildingExperienceFactory.Create(new MemoryStream(Encoding.UTF8.GetBytes(text)), out _))
                + Read($"MiscData/{id}/{model.Id}_{model.Revision}.json", static text => MiscDataSubmodel.Read(text, static () => null))
                + Read($"Skus/{id}/{id}.{model.Id}.{model.Revision}.en-us.json",
                    static text => ContentJson.Read<EnrichmentDataModel>(text));
        return count;
    }

    private static int Read(string document, Action<string> read)
    {
        try
        {
            if (BaseProvider.FindStreaming(document) is not { } path || !File.Exists(path)) return 0;
            read(File.ReadAllText(path));
            return 1;
        }
        catch (Exception) { return 0; }
    }
}
