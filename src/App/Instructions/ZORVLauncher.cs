using System.Runtime;
using App.AccountService;
using App.Configuration;
using App.Counts;
using App.Data;
using App.Utility.Texts;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ProductGlue;

namespace App.Instructions;

/// <summary>Opens the building instructions, one session at a time, and reports their events to callbacks.</summary>
public sealed class ZORVLauncher
{
    private const int SecondsForKeys = 15;

    private static readonly ILog log = LogManager.GetLogger<ZORVLauncher>();

    private readonly ZorvOstrelService ostrelService = new(SecondsForKeys, new ContentKeyRoot());
    private readonly List<Action> sceneLoaded = [];
    private readonly List<Func<Task>> exits = [];
    private IUIManagerFacade? uiManagerFacade;
    private Action? celebration, exit;
    private (Visit Visit, QelZorvManager Manager)? loadedAhead;
    private bool isNoted;

    public void InjectDependencies(IUIManagerFacade uiManagerFacade) => this.uiManagerFacade = uiManagerFacade;

    private static LoadMethod Documents => DeveloperMode.IsContentProtected ? LoadMethod.WEB : LoadMethod.STREAMING_ASSETS;

    // The callbacks of screens, which apply to all sessions.

    public void RegisterOnZORVSceneLoaded(Action callback) => sceneLoaded.Add(callback);
    public void UnregisterOnZORVSceneLoaded(Action callback) => sceneLoaded.Remove(callback);

    /// <summary>The instructions stay as they are until all callbacks of their exit have completed.</summary>
    public void RegisterOnZORVExitCallback(Func<Task> callback) => exits.Add(callback);
    public void UnregisterOnZORVExitCallback(Func<Task> callback) => exits.Remove(callback);

    /// <summary>
    /// Begins to load a path that is about to be opened, while the app still shows a screen of its own. <see cref="Load"/> continues with
    /// it, and <see cref="Forget"/> releases it.
    /// </summary>
    public void LoadAhead(int sku, string subModel, string path, bool bagDisabled)
    {
        Forget();
        NoteFirstVisit();
        var visit = new Visit(sku, subModel, path, bagDisabled);
        var manager = NewManager(visit);
        loadedAhead = (visit, manager);
        manager.LoadAhead();
    }

    public void Forget()
    {
        loadedAhead?.Manager.RequestExperienceExit();
        loadedAhead = null;
    }

    /// <param name="onExit">Called when the session begins to close.</param>
    /// <param name="onCelebration">Called once, when the last step of the path is reached during the session.</param>
    public QelZorvManager Load(int sku, string subModel, string path, bool bagDisabled, Action? onExit, Action? onCelebration)
    {
        log.Info($"ZORV Loading SKU {sku}, Sub Model {subModel}, at path {path}");
        (exit, celebration) = (onExit ?? exit, onCelebration ?? celebration);
        var manager = Take(new(sku, subModel, path, bagDisabled));
        manager.ExperienceExitBeginEvent += OnZORVExit;
        manager.SkuLoaded += static skuId => log.Debug("OnSkuLoaded " + skuId);
        bool? wasReached = null; // until the stored progress has been read
        manager.SkuProgressUpdated += progress =>
        {
            var isReached = progress.GetPath(subModel, path).IsLastStepReached();
            if (isReached && wasReached == false) Celebrate();
            wasReached = isReached;
        };
        manager.ZORVSceneLoaded += () => CallAll(sceneLoaded);
        // Without consent no events are collected.
        if (uiManagerFacade?.HasTrackingConsent() == true) manager.TrackEvent += AnalyticsEventBus.BuildingEvent.Publish;
        manager.StartExperienceAsync().Unawaited();
        return manager;
    }

    /// <summary>
    /// Lets the runtime note which code the first visit of a run compiles, and compile that beside the main thread at the first visit of
    /// the next run. A later visit compiles little, so its notes would only replace the useful ones.
    /// </summary>
    private void NoteFirstVisit()
    {
        if (isNoted) return;
        isNoted = true;
        ProfileOptimization.StartProfile("compiled for building");
    }

    private QelZorvManager Take(Visit visit)
    {
        if (loadedAhead is { } ahead && ahead.Visit == visit)
        {
            loadedAhead = null;
            return ahead.Manager;
        }
        Forget();
        return NewManager(visit);
    }

    private QelZorvManager NewManager(Visit visit) => new(
        new()
        {
            SkuId = $"{visit.Sku}", ZekoUserGuid = BuildingProgress.UserId, Locale = LocalizationManagerFacade.CurrentLocale.ContentLocale,
            ServiceEnvironment = DeveloperMode.IsContentProtected ? ServiceBackend.PROTECTED : ServiceBackend.PRODUCTION,
            ConfigLoadMethod = Documents, ModelLoadMethod = Documents, ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
        },
        new()
        {
            SubModel = visit.SubModel,
            Path = visit.Path,
            LoadScenesAdditively = true,
            EnableNPS = false,
            DisableBags = visit.BagDisabled,
            IsForDevelopers = DeveloperMode.IsOn,
            LogLevel = LogManager.RootLevel == LogLevel.OFF ? ZEKOLogger.LogCategory.Error : ZEKOLogger.LogCategory.Debug,
        }, ostrelService);

    private void Celebrate()
    {
        var reached = celebration;
        celebration = null;
        if (reached is not null) Guard.Run(reached, this);
    }

    /// <summary>The callback is removed before it is called, because it may start the next session.</summary>
    private Task OnZORVExit()
    {
        log.Debug("On ZORV Exit");
        var left = exit;
        exit = null;
        if (left is not null) Guard.Run(left, this);
        return Task.WhenAll(exits.ConvertAll(static callback => callback()));
    }

    /// <summary>Calls a copy of the list, because screens may add or remove their callbacks meanwhile.</summary>
    private void CallAll(List<Action> callbacks)
    {
        foreach (var callback in callbacks.ToArray()) Guard.Run(callback, this);
    }

    private readonly record struct Visit(int Sku, string SubModel, string Path, bool BagDisabled);
}

internal sealed class ZORVInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<ZORVLauncher>();
        Bind<ContentKeyRoot>().ToInterfaces();
    }
}
