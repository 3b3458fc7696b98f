using Engine;
using Engine.Devices;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Services.Tracking;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Testing;
using ModelToolkit.Materials;
using ModelToolkit.Ostrel;
using ModelToolkit.Storage;
using RenderingCore;

namespace InstructionsPlatform.Experience;

/// <summary>
/// One visit to the instructions, from the host's wish to the moment when everything has been handed back. Whatever fails on
/// the way, the visit ends, and the host hears of it.
/// </summary>
public abstract class BaseZorvManager : IDebugRequestHandler
{
    public const string ExperienceScene = "ZORV Experience";

    /// <summary>The end of the last visit: the next one waits for it.</summary>
    private static Task lastExit = Task.CompletedTask;

    private readonly CancellationTokenSource leaving = new();
    private IBaseZorvExperience? experience;
    private Scene? experienceScene, priorScene;
    private ScreenTaken? screen;
    private Sprite? loadingImage;
    private Task? exit;

    static BaseZorvManager() => EngineRun.Cleared += static () => lastExit = Task.CompletedTask;

    /// <param name="ostrelService">One for the program.</param>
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

    /// <summary>Awaited first: everything is still there.</summary>
    public event Func<Task>? ExperienceExitBeginEvent;

    /// <summary>Awaited last: everything has gone.</summary>
    public event Func<Task>? ExperienceExitEndEvent;

    public LoadArgs LoadArgs { get; }
    public ZorvAppSettings AppSettings { get; }
    public BiLoadManager BiLoadManager { get; }
    public IPlatformAppSettingsController SettingsController { get; }

    /// <summary>Shown while the set loads; only before the start.</summary>
    public void SetLoadingScreenImage(Sprite picture) => loadingImage = picture;

    /// <summary>Answers when the experience has begun to load, or could not.</summary>
    public async Task StartExperienceAsync()
    {
        TestingInterface.Instance?.SetDebugHandler(this);
        try
        {
            await lastExit;
            DataDiskCache.CachePreferences = AppSettings.CachePreferences;
            DataDiskCache.CachePreferences.CacheVersion = CachePreferences.ProgramVersion; // else the folder would be emptied
            await BiLoadManager.GetGlobalDataAccessor(leaving.Token);
            if (exit is not null) return;
            screen = new(AppSettings);
            await GenerateExperienceScene();
            if (exit is not null) return;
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

    /// <summary>A visit ends once, however often it is asked to.</summary>
    public Task ExperienceExitAsync() => exit ??= lastExit = Exit();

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

    protected virtual PlatformUserSettings DefaultPlatformUserSettings() => new();

    /// <summary>In the experience's own scene, with its first agents.</summary>
    protected abstract IBaseZorvExperience GenerateExperience();

    /// <summary>The scene is there, the experience not yet.</summary>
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
    }

    private async Task Exit()
    {
        await Frames.End(); // whoever asks may be in the middle of something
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
            MaterialLibraryAsset.Dispose();
            await AssetCache.ClearCache(unloadAllDraftResources: true);
            AssetCache.PruneMaterialsCache();
            await Scenes.ReleaseUnused();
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
            await Scenes.Load(priorScene.Name); // in place of all others
            return;
        }
        await Scenes.Unload(experienceScene);
    }

    private static async Task Raise(Func<Task>? listeners)
    {
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) await Guarded(listener);
    }

    /// <summary>What fails is told, and keeps nothing of the rest from happening.</summary>
    private static async Task Guarded(Func<Task> step)
    {
        try { await step(); }
        catch (Exception error) { EngineLog.Error(error, nameof(BaseZorvManager)); }
    }

    /// <summary>The device's settings as they were before the visit.</summary>
    private sealed class ScreenTaken
    {
        private readonly TimeSpan? sleepsAfter = Device.SleepsAfter;
        private readonly Orientation? orientation;
        private readonly int frameRate = Loop.FrameRate;
        private readonly Pipeline? pipeline = Pipeline.Current;
        private readonly ZekoRenderPipeline own = new ZekoRenderPipelineAsset().CreatePipeline();

        public ScreenTaken(ZorvAppSettings settings)
        {
            if (settings.RestoreScreenOrientation) orientation = Device.Orientation;
            (Device.SleepsAfter, Pipeline.Current) = (settings.ScreenSleepTimeout, own);
        }

        public void GiveBack()
        {
            if (orientation is { } before) Device.Orientation = before;
            (Device.SleepsAfter, Loop.FrameRate, Pipeline.Current) = (sleepsAfter, frameRate, pipeline);
            own.Dispose();
        }
    }
}
