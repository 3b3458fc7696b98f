/*
 * Lists the packaged sets and builds timelines from them for the gallery pages. The list is made
 * once and sorted as text, so pages can use positions in it as set numbers. Load goes from the set
 * to its first model, then to the wanted path, and turns that into a timeline context. The caller
 * owns the context and calls Cleanup on it when it is no longer needed.
 */
using System.Numerics;
using Engine.Storage;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace Gallery.InstructionsPlatform;

/// <summary>Loads packaged sets with all their steps.</summary>
internal static class SetTimeline
{
    /// <summary>The numbers of all sets that have instructions.</summary>
    public static IReadOnlyList<string> Sets { get; } = [.. Directory.GetDirectories(Path.Combine(Folders.Packaged, "sets"))
        .Select(folder => Path.GetFileName(folder))
        .Where(id => File.Exists(Path.Combine(Folders.Packaged, "sets", id, id + ".json"))).Order()];

    /// <param name="padding">Pixels that panels cover: left, bottom, right, top.</param>
    /// <param name="path">The path to load; by default the whole model.</param>
    public static async Task<TimelineContext> Load(string set, Vector4 padding = default, string path = SubBuildLoader.MODULAR_PATH_NAME)
    {
        // Stays alive until the method returns, because the brick data is still read through it
        // while the timeline is being configured.
        using var manager = new BiLoadManager(new()
        {
            ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
            ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
            ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            WebEnvironment = WebBackend.LIVE,
            EnableConflictingElements = true,
        }, new ZorvOstrelService(15, new NoContentKeys()));
        // The inner await gets the loader and the outer one the set. Nothing here reports progress
        // or can be cancelled.
        var loaded = await (await manager.GetSkuLoader(new(set), default)).Load(null, default);
        var subModel = loaded.SkuInfo.SubModels[0];
        var loadedPath = await loaded.GetSubBuildLoader(subModel).LoadSubBuild(path, null, default);
        return TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, loadedPath) with
        {
            CameraProcessorPadding = padding,
            AdditionalBrickData = (await manager.GetGlobalDataAccessor(default)).AdditionalBrickData,
            BypassFiltersForBrickConflicts = true,
        })!;
    }
}
