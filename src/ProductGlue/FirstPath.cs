using Foundation.Events;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using ModelToolkit.Drafts;

namespace ProductGlue;

/// <summary>A path with everything that its timeline is built from.</summary>
internal sealed record LoadedPath(
    SkuAssetAccessor Set, SubModelInfo Model, PathData Path, SubBuildAssetsAccessor SubBuild, GlobalDataAccessor Global,
    List<BrickInfo> LooseBricks)
{
    public static async Task<LoadedPath> Load(BiLoadManager contents, SkuAssetAccessor set, SubModelInfo model, PathData path,
        IProgress<float>? progress, CancellationToken token)
    {
        var subBuild = await set.GetSubBuildLoader(model).LoadSubBuild(path.Name, progress, token);
        return new(set, model, path, subBuild, await contents.GetGlobalDataAccessor(token), await set.GetLooseBricks(model, token));
    }
}

/// <summary>
/// Loads the path that a visit opens with. This may begin before the visit does, while the host's own screens are still moving.
/// </summary>
/// <param name="cancellation">Ends the loading, and later all further loading of the visit.</param>
/// <param name="whenFree">Completes when the previous visit has released its content.</param>
internal sealed class FirstPath(BiLoadManager contents, string setId, QelExperienceAppSettings settings,
    CancellationTokenSource cancellation, Func<Task> whenFree)
{
    private Task<LoadedPath>? loading;

    public CancellationTokenSource Cancellation => cancellation;
    public SubscribableProgress<float> SetProgress { get; } = new();
    public SubscribableProgress<float> PathProgress { get; } = new();

    /// <summary>Known when the path has been loaded.</summary>
    public StoryPictures? Pictures { get; private set; }

    /// <summary>Repeated calls return the same task.</summary>
    public Task<LoadedPath> Load() => loading ??= Load(cancellation.Token);

    private async Task<LoadedPath> Load(CancellationToken token)
    {
        if (setId == "") throw new PlatformLoadingException("SkuFailedPopup");
        await whenFree();
        var loader = await contents.GetSkuLoader(new(setId), token);
        var set = await loader.Load(SetProgress, token);
        var model = set.SkuInfo.SubModels.FirstOrDefault(one => one.Name == settings.SubModel)
            ?? throw QelExperience.Unknown($"model {settings.SubModel}");
        // The whole model is not one of its paths.
        var path = settings.Path == SubBuildLoader.MODULAR_PATH_NAME
            ? new() { Name = settings.Path }
            : model.Paths.Find(one => one.Name == settings.Path) ?? throw QelExperience.Unknown($"path {settings.Path}");
        var loaded = await LoadedPath.Load(contents, set, model, path, PathProgress, token);
        Pictures = new(set, token);
        await Pictures.LoadAtFirst();
        return loaded;
    }
}
