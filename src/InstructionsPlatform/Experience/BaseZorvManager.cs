using System.Globalization;
using Engine;
using Engine.Content;
using Engine.Devices;
using Engine.Machine;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Tracking;
using ModelToolkit.Materials;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Storage;
using RenderingCore;

namespace InstructionsPlatform.Experience;

/// <summary>
/// One visit to the instructions, from the host's request until all resources have been released. Any failure ends the visit,
/// and the host is notified.
/// </summary>
public abstract partial class BaseZorvManager : IDebugRequestHandler
{
    public const string ExperienceScene = "ZORV Experience";

    /// <summary>Completes when all visits that are ending have ended; the next visit waits for it.</summary>
    private static Task lastExit = Task.CompletedTask;

    private readonly CancellationTokenSource leaving = new();
    private IBaseZorvExperience? experience;
    private Scene? experienceScene, priorScene;
    private ScreenTaken? screen;
    private Sprite? loadingImage;
    private Task? exit;

    static BaseZorvManager() => StaticState.Cleared += static () => lastExit = Task.CompletedTask;

    /// <param name="ostrelService">The key service, shared by the whole program.</param>
    protected BaseZorvManager(LoadArgs args, ZorvAppSettings appSettings, IZorvOstrelService ostrelService)
    {
        (LoadArgs, AppSettings) = (args, appSettings);
        BiLoadManager = new(new BiLoadManagerOptions(args, appSettings), ostrelService);
        SettingsController = new PlatformAppSettingsController(PersistenceFactory.CreatePrefsPersistence(), DefaultPlatformUserSettings);
        SettingsController.Load();
    }

    public event Action<PlatformUserSettings>? UserSettingsUpdated;

    /// <inheritdoc cref="IBaseZorvExperience.TrackEvent"/>
    public event Action<TrackingEvent>? TrackEvent;

    /// <summary>Awaited at the beginning of the exit, while everything still exists.</summary>
    public event Func<Task>? ExperienceExitBeginEvent;

    /// <summary>Awaited at the end of the exit, when everything has been released.</summary>
    public event Func<Task>? ExperienceExitEndEvent;

    public LoadArgs LoadArgs { get; }
    public ZorvAppSettings AppSettings { get; }
    public BiLoadManager BiLoadManager { get; }
    public IPlatformAppSettingsController SettingsController { get; }

    /// <summary>Sets the picture for the loading screen. Call it before the start.</summary>
    public void SetLoadingScreenImage(Sprite picture) => loadingImage = picture;

    /// <summary>Completes when the experience has started to load, or has failed to.</summary>
    public async Task StartExperienceAsync()
    {
        TestingInterface.Instance?.SetDebugHandler(this);
        try
        {
            await PrepareToLoad();
            await InitializeAsync(leaving.Token);
            if (exit is not null) return;
            screen = new(AppSettings);
            await GenerateExperienceScene();
            if (exit is not null) return;
            // Some bricks have special materials only in certain sets.
            MaterialFactory.skuId = int.TryParse(LoadArgs.SkuId, CultureInfo.InvariantCulture, out var set) ? set : -1;
            experience = GenerateExperience();
            experience.UserSettingsUpdated += settings => UserSettingsUpdated?.Invoke(settings);
            experience.RequestExperienceExitEvent += RequestExperienceExit;
            if (TrackEvent is not null) experience.TrackEvent += TrackEvent;
            if (loadingImage is not null) experience.SetLoadingScreenImage(loadingImage);
            experience.StartExperience();
        }
        catch (Exception error)
        {
            if (exit is not null) return;
            ZEKOLogger.LogError(ZORVPlatformLogCategories.ZORVApplication, error.Message);
            EngineLog.Error(error, "Initialization failed, experience will now exit");
            RequestExperienceExit();
        }
    }

    public void RequestExperienceExit() => ExperienceExitAsync().Unawaited();

    /// <summary>Ends the visit. Repeated calls return the same task.</summary>
    public Task ExperienceExitAsync() => exit ??= lastExit = Task.WhenAll(lastExit, Exit());

    public DebugRequestResponse? HandleDebugRequest(DebugRequest request)
    {
        switch (request)
        {
            case ExitZorvManagerDebugRequest:
                RequestExperienceExit();
                return new DebugRequestResponse<bool>(true);
            case DebugRequestToggleBags bags:
                AppSettings.DisableBags = !bags.Enable;
                return new();
            default: return experience?.HandleDebugRequest(request);
        }
    }

    /// <summary>Completes when the previous visit has released its content. Call it before anything is loaded.</summary>
    protected async Task PrepareToLoad()
    {
        await lastExit;
        // With another version the cache would clear its folder.
        AppSettings.CachePreferences.CacheVersion = CachePreferences.ProgramVersion;
        DataDiskCache.CachePreferences = DataDiskCache.DownloadPreferences ?? AppSettings.CachePreferences;
    }

    /// <summary>Creates a source that is also cancelled by the exit.</summary>
    protected CancellationTokenSource NewCancellation() => CancellationTokenSource.CreateLinkedTokenSource(leaving.Token);

    protected virtual PlatformUserSettings DefaultPlatformUserSettings() => new();

    /// <summary>Creates the experience in its own scene, with its first agents.</summary>
    protected abstract IBaseZorvExperience GenerateExperience();

    /// <summary>Called when the scene has been loaded, before the experience is created.</summary>
    protected virtual void OnSceneLoaded() { }

    private async Task GenerateExperienceScene()
    {
        const string path = $"Scenes/{ExperienceScene}.plovo";
        if (!Scenes.Paths.Contains(path)) Scenes.Add(path, static () => { });
        priorScene = Scenes.Active;
        experienceScene = await Scenes.Load(ExperienceScene, SceneMode.Beside);
        Scenes.Active = experienceScene;
        if (!AppSettings.LoadScenesAdditively)
            foreach (var scene in Scenes.Loaded.Where(scene => scene != experienceScene).ToArray()) await Scenes.Unload(scene);
        OnSceneLoaded();
        ZEKOLogger.SetLogLevel(AppSettings.LogLevel);
    }

    private async Task Exit()
    {
        await Frames.End(); // the caller may be in the middle of a call into an agent
        leaving.Cancel();
        await Raise(ExperienceExitBeginEvent);
        await Guarded(() =>
        {
            experience?.OnExperienceExitBegin();
            return Task.CompletedTask;
        });
        await Guarded(() =>
        {
            experience?.Dispose();
            BiLoadManager.Dispose();
            return Task.CompletedTask;
        });
        await Guarded(UnloadExperienceScene);
        await Guarded(static async () =>
        {
            MaterialFactory.skuId = -1;
            MaterialLibraryAsset.Dispose();
            await AssetCache.ClearCache(unloadAllDraftResources: true);
            AssetCache.PruneMaterialsCache();
            DataDiskCache.DestroyInstance(); // the next use opens it with the settings that are valid then
            await Packaged.ReleaseUnused();
        });
        experience = null;
        screen?.GiveBack();
        await Raise(ExperienceExitEndEvent);
        leaving.Dispose();
    }

    private async Task UnloadExperienceScene()
    {
        if (experienceScene is null) return;
        if (Scenes.Active == experienceScene && priorScene is not null && Scenes.Loaded.Contains(priorScene)) Scenes.Active = priorScene;
        else if (!AppSettings.LoadScenesAdditively && AppSettings.UnloadSceneOnExit && priorScene is not null)
        {
            await Scenes.Load(priorScene.Name); // replaces all other scenes
            return;
        }
        await Scenes.Unload(experienceScene);
    }

    private static async Task Raise(Func<Task>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) await Guarded(listener);
    }

    /// <summary>Runs a step of the exit. A failure is logged and does not stop the other steps.</summary>
    private static async Task Guarded(Func<Task> step)
    {
        try { await step(); }
        catch (Exception error) { EngineLog.Error(error, nameof(BaseZorvManager)); }
    }

    /// <summary>Saves the device's screen settings during the visit and restores them afterwards.</summary>
    private sealed class ScreenTaken
    {
        private readonly TimeSpan? sleepsAfter = Window.SleepsAfter;
        private readonly Orientation? orientation;
        private readonly int frameRate = Loop.FrameRate;
        private readonly Pipeline? pipeline = Pipeline.Current;
        private readonly ZekoRenderPipeline? own;

        public ScreenTaken(ZorvAppSettings settings)
        {
            if (settings.RestoreScreenOrientation) orientation = Device.Orientation;
            Window.SleepsAfter = settings.ScreenSleepTimeout;
            if (settings.SetDefaultRenderPipelineAsset || pipeline is not ZekoRenderPipeline)
                Pipeline.Current = own = new ZekoRenderPipelineAsset().CreatePipeline();
        }

        public void GiveBack()
        {
            if (orientation is { } before) Device.Orientation = before;
            (Window.SleepsAfter, Loop.FrameRate) = (sleepsAfter, frameRate);
            if (own is null) return;
            Pipeline.Current = pipeline;
            own.Dispose();
        }
    }
}
