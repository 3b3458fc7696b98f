using App.Analytics;
using App.Configuration;
using App.ZEKORootFacades;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ProductGlue;
using ProductGlue.DataStorage;

namespace App.ZORV;

/// <summary>The app's way into the building instructions: one visit at a time, told by plain callbacks.</summary>
public sealed class ZORVLauncher
{
    private const int SecondsForKeys = 15;

    /// <summary>All sessions of the app keep their progress for this user, whoever is signed in.</summary>
    public static readonly string UserId = $"{Guid.Empty}";

    private static readonly ILog log = LogManager.GetLogger<ZORVLauncher>();

    private readonly ZorvOstrelService ostrelService = new(SecondsForKeys, new ContentKeyRoot());
    private readonly List<Action> sceneLoaded = [], exits = [];
    private IUIManagerFacade? uiManagerFacade;
    private Action? celebration, exit;

    public void InjectDependencies(IUIManagerFacade uiManagerFacade) => this.uiManagerFacade = uiManagerFacade;

    private static LoadMethod Documents => DeveloperMode.IsContentProtected ? LoadMethod.WEB : LoadMethod.STREAMING_ASSETS;

    // Those of screens, for all visits.

    public void RegisterOnZORVSceneLoaded(Action callback) => sceneLoaded.Add(callback);
    public void UnregisterOnZORVSceneLoaded(Action callback) => sceneLoaded.Remove(callback);
    public void RegisterOnZORVExitCallback(Action callback) => exits.Add(callback);
    public void UnregisterOnZORVExitCallback(Action callback) => exits.Remove(callback);

    /// <param name="onExit">The visit begins to end.</param>
    /// <param name="onCelebration">The path's last step has been reached; called once.</param>
    public QelZorvManager Load(int sku, string subModel, string path, bool bagDisabled, Action? onExit, Action? onCelebration)
    {
        log.Info($"ZORV Loading SKU {sku}, Sub Model {subModel}, at path {path}");
        (exit, celebration) = (onExit ?? exit, onCelebration ?? celebration);
        var manager = new QelZorvManager(
            new()
            {
                SkuId = $"{sku}", Locale = LocalizationManagerFacade.CurrentLocale.ContentLocale,
                ServiceEnvironment = DeveloperMode.IsContentProtected ? ServiceBackend.PROTECTED : ServiceBackend.PRODUCTION,
                ConfigLoadMethod = Documents, ModelLoadMethod = Documents, ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            },
            new() { SubModel = subModel, Path = path, LoadScenesAdditively = true, EnableNPS = false, DisableBags = bagDisabled, IsForDevelopers = DeveloperMode.IsOn }, ostrelService);
        manager.ExperienceExitBeginEvent += () =>
        {
            OnZORVExit();
            return Task.CompletedTask;
        };
        manager.SkuProgressUpdated += progress => OnSkuProgressUpdated(progress, subModel, path);
        manager.ZORVSceneLoaded += () => CallAll(sceneLoaded);
        // Without consent nothing is even noted.
        if (uiManagerFacade?.HasTrackingConsent() == true) manager.TrackEvent += AnalyticsEventBus.BuildingEvent.Publish;
        manager.StartExperienceAsync().Unawaited();
        return manager;
    }

    public void ResetAllProgress() => QelZorvManager.DeleteAllProgress();
    public void ResetSkuProgress(string sku, string userId) => QelZorvManager.DeleteSkuProgress(sku, userId);

    private void OnSkuProgressUpdated(SkuProgressSettings progress, string subModel, string path)
    {
        if (progress.GetPathProgress(subModel, path) < 1) return;
        var reached = celebration;
        celebration = null;
        reached?.Invoke();
    }

    /// <summary>Taken before it is called: whoever hears of the end may begin the next visit.</summary>
    private void OnZORVExit()
    {
        var left = exit;
        exit = null;
        if (left is not null) Guard.Run(left, this);
        CallAll(exits);
    }

    /// <summary>Screens come and go while they hear of it.</summary>
    private void CallAll(List<Action> callbacks)
    {
        foreach (var callback in callbacks.ToArray()) Guard.Run(callback, this);
    }
}

internal sealed class ZORVInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<ZORVLauncher>();
        Bind<ContentKeyRoot>().ToInterfaces();
    }
}
