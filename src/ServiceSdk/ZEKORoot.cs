using System.Net.NetworkInformation;
using Engine;
using Engine.Content;
using Engine.Devices;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using Foundation.Logging;
using ServiceSdk.Access;
using ServiceSdk.AppState;
using ServiceSdk.Configuration;
using ServiceSdk.Http;
using ServiceSdk.Identity;
using ServiceSdk.Localization;
using ServiceSdk.Native;
using ServiceSdk.Profile;
using ServiceSdk.Sessions;
using ServiceSdk.Settings;
using ServiceSdk.Windows;

namespace ServiceSdk;

/// <summary>
/// Gives the app all parts of the account service, each made once, and reports when they are ready. <see cref="Initialize"/>
/// makes them, except for the window manager; <see cref="ZEKOIDService"/> stays null in a program without accounts.
/// </summary>
public static class ZEKORoot
{
    private static readonly ILog log = LogManager.GetLogger(typeof(ZEKORoot));

    private static Action? onInitializeDone;
    private static UIManager? uiManager;
    private static HttpService httpService = null!;
    private static bool hasStarted;

    static ZEKORoot() => StaticState.Cleared += Forget;

    public static SetupData SetupData { get; private set; } = null!;
    public static ISettingsStorage SettingsStorage { get; private set; } = null!;
    public static IHttpService HttpService => httpService;
    public static IAvatarService AvatarService { get; private set; } = null!;
    public static IProfileService ProfileService { get; private set; } = null!;
    public static IFriendsService FriendsService { get; private set; } = null!;
    public static ISession Session { get; private set; } = null!;
    public static AuthenticationProvider AuthenticationProvider { get; private set; } = null!;
    public static LocalizationManager LocalizationManager { get; private set; } = null!;
    public static ConfigurationManager ConfigurationManager { get; private set; } = null!;
    public static ApplicationConfigurationGuard ApplicationConfigurationGuard { get; private set; } = null!;
    public static PermissionsBridge PermissionsBridge { get; private set; } = null!;
    public static DialogViewBridge DialogViewBridge { get; private set; } = null!;
    public static IAppStateService AppStateService { get; private set; } = null!;
    public static AsyncProcessor? AsyncProcessor { get; private set; }

    /// <summary>Null in a program without accounts.</summary>
    public static IZEKOIDService? ZEKOIDService { get; private set; }

    /// <summary>Null until protected content is needed: see <see cref="InitializeOSTREL"/>.</summary>
    public static OSTRELProvider? OSTRELProvider { get; private set; }

    public static bool IsInitialized { get; private set; }

    /// <summary>
    /// Called once when everything is ready, or at once if it is. A new value takes the place of the old one, so add to it:
    /// OnInitializeDone += handler.
    /// </summary>
    public static Action? OnInitializeDone
    {
        get => onInitializeDone;
        set
        {
            if (IsInitialized) value?.Invoke();
            else onInitializeDone = value;
        }
    }

    public static UIManager? UIManager
    {
        get
        {
            if (uiManager is null)
                log.Error("This build does not use the built-in UIManager. " +
                    "You will need to make your own or initialize it from the SDK Container.");
            return uiManager;
        }
    }

    /// <summary>One of the service's windows or alerts stands in front of the app.</summary>
    public static bool HasOpenWindow => uiManager is { HasOpenWindow: true };

    /// <summary>Sets the window manager. The first one is kept; later ones are destroyed.</summary>
    public static void SetUIManager(UIManager ui)
    {
        uiManager ??= ui;
        if (ui != uiManager) ui.Object.Destroy();
        if (hasStarted) ConnectWindows();
    }

    /// <summary>Starts everything; a second call does nothing.</summary>
    /// <param name="DontSpawnAsync">For a program in which users never sign in.</param>
    /// <param name="fromSetup">For tools: nothing is asked of the services, and missing setup data are no reason to end.</param>
    public static void Initialize(bool DontSpawnAsync = false, bool fromSetup = false)
    {
        if (hasStarted) return;
        log.Info("internal init");
        log.Info("starting initializing");
        SetupData = fromSetup ? SetupData.Load() ?? new() : SetupData.Need();
        hasStarted = true;
        var restoring = MakeServices(DontSpawnAsync).Restore();
        if (fromSetup) IsInitialized = true;
        else Finish(restoring).Unawaited();
    }

    /// <summary>Lets people log in for protected content.</summary>
    public static void InitializeOSTREL()
    {
        if (OSTRELProvider is not null) return;
        OSTRELProvider = Packaged.Load<Template>("OSTRELProvider")!.Copy<OSTRELProvider>();
        OSTRELProvider.Object.Name = "OSTRELProvider";
        OSTRELProvider.Initialize(static () => HttpService);
        Scenes.Keep(OSTRELProvider.Object);
    }

    /// <summary>From now on requests carry the access keys of their hosts.</summary>
    public static void SetHTTPServiceOSTREL() => httpService.ContentKeys = OSTRELProvider;

    /// <summary>Whether the address answers. Without an address, that of the configuration is asked.</summary>
    public static async Task<bool> HasInternetConnection(float timeout, string customRequestAddress = "")
    {
        await ServiceHosts.Ready;
        var address = customRequestAddress is "" ? SetupData.GOAddress : customRequestAddress;
        var isHere = Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsLoopback;
        if (address is "" || !Device.HasNetwork || !isHere && !NetworkInterface.GetIsNetworkAvailable())
        {
            log.Error($"Internet connection issue. Network not avaiable : {false}");
            return false;
        }
        var answer = await HttpService.Head(address, timeoutInSeconds: timeout);
        if (answer is { StatusCode: >= 100 and < 301, Exception: null })
        {
            await ConfigurationManager.ReplaceBuiltIn();
            return true;
        }
        log.Error($"Internet connection exception. Status code : {answer.StatusCode}");
        return false;
    }

    /// <summary>Signs out for good: nothing of the account stays, on disk or in memory.</summary>
    public static void ClearZekoAccountSession()
    {
        ZEKOIDService?.Logout();
        SafeFile.Delete(Settings.SettingsStorage.FilePath);
    }

    public static void ClearCachedConfigs() => ConfigurationManager.ClearCache();

    public static async Task Cleanup()
    {
        ClearZekoAccountSession();
        ClearCachedConfigs();
        AsyncProcessor?.Object.Destroy();
        await Frames.End();
    }

    private static Session MakeServices(bool dontSpawnAsync)
    {
        SettingsStorage = new SettingsStorage();
        SettingsStorage.Initialize();
        if (!dontSpawnAsync)
        {
            AsyncProcessor = new SceneObject("AsyncProcessor").Add<AsyncProcessor>();
            Scenes.Keep(AsyncProcessor.Object);
        }
        httpService = new(static () => AuthenticationProvider);
        LocalizationManager = SetupData.OverrideLocale is { Length: > 0 } forced
            ? new(SetupData.SupportedLocales, forced, SetupData.FallbackLocale)
            : new(SetupData.SupportedLocales, Host.Language, SetupData.FallbackLocale, SettingsStorage);
        ConfigurationManager = new(httpService, SetupData, static () => LocalizationManager.CurrentLocale);
        var session = new Session(httpService, ConfigurationManager, SettingsStorage);
        Session = session;
        AuthenticationProvider = new(session, SettingsStorage);
        AvatarService = new AvatarService(httpService, ConfigurationManager);
        var profile = new ProfileService(httpService, ConfigurationManager, AvatarService, session);
        ProfileService = profile;
        FriendsService = new FriendsService(httpService, ConfigurationManager);
        PermissionsBridge = new();
        DialogViewBridge = new();
        ApplicationConfigurationGuard = new(ConfigurationManager, DialogViewBridge, static () => UIManager);
        AppStateService = new AppStateService(httpService, session, ConfigurationManager);
        AsyncProcessor?.Texts = LocalizationManager;
        if (SetupData.UseZekoID && AsyncProcessor is { } outside)
            ZEKOIDService = new NativeZEKOIDService(httpService, ConfigurationManager, session, AuthenticationProvider, profile,
                LocalizationManager, DialogViewBridge, outside);

        ConnectWindows();
        httpService.Initialize();
        if (OSTRELProvider is not null) SetHTTPServiceOSTREL();
        AuthenticationProvider.Initialize();
        AppStateService.Initialize();
        return session;
    }

    private static void ConnectWindows()
    {
        if (uiManager is not { } windows) return;
        windows.Initialize(LocalizationManager, SettingsStorage, Session, ConfigurationManager);
    }

    /// <summary>Reports the end of the start to the app, even when a step has failed.</summary>
    private static async Task Finish(Task restoring)
    {
        try { await ConfigurationManager.Update(); }
        catch (Exception error)
        {
            log.Error("something went wrong, or we are offline");
            log.Error(error.Message);
        }
        await restoring;
        InitZekoID();
        ConfigurationManager.WaitForServices().Unawaited();
    }

    private static void InitZekoID()
    {
        if (ZEKOIDService is { } identity) Guard.Run(identity.InitializeService);
        Guard.Run(ApplicationConfigurationGuard.InitializeService);
        // Callbacks that these add are called at once.
        var waiting = onInitializeDone;
        (onInitializeDone, IsInitialized) = (null, true);
        waiting.Call();
    }

    private static void Forget()
    {
        onInitializeDone = null;
        uiManager = null;
        hasStarted = false;
        IsInitialized = false;
        (OSTRELProvider, AsyncProcessor, ZEKOIDService) = (null, null, null);
        SetupData = null!;
        SettingsStorage = null!;
        httpService = null!;
        ConfigurationManager = null!;
        LocalizationManager = null!;
        AvatarService = null!;
        ProfileService = null!;
        FriendsService = null!;
        Session = null!;
        AuthenticationProvider = null!;
        ApplicationConfigurationGuard = null!;
        PermissionsBridge = null!;
        DialogViewBridge = null!;
        AppStateService = null!;
    }
}
