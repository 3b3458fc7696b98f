using Engine;
using Foundation.Logging;
using ServiceSdk.AppState;
using ServiceSdk.Configuration;
using ServiceSdk.Device;
using ServiceSdk.Http;
using ServiceSdk.Identity;
using ServiceSdk.Localization;
using ServiceSdk.Profile;
using ServiceSdk.Settings;
using ServiceSdk.Windows;

namespace ServiceSdk;

/// <summary>
/// Where the app finds the account service: all its parts, made once, and word of when they are ready. Everything but the
/// window manager comes with its start; only the identity service may stay away for good.
/// </summary>
public static class ZEKORoot
{
    private static readonly ILog log = LogManager.GetLogger(typeof(ZEKORoot));

    private static Action? onInitializeDone;
    private static UIManager? uiManager;

    static ZEKORoot() => EngineRun.Ended += Forget;

    public static ISettingsStorage SettingsStorage { get; internal set; } = null!;
    public static IHttpService HttpService { get; internal set; } = null!;
    public static IAvatarService AvatarService { get; internal set; } = null!;
    public static IProfileService ProfileService { get; internal set; } = null!;
    public static ISession Session { get; internal set; } = null!;
    public static LocalizationManager LocalizationManager { get; internal set; } = null!;
    public static ConfigurationManager ConfigurationManager { get; internal set; } = null!;
    public static PermissionsBridge PermissionsBridge { get; internal set; } = null!;
    public static DialogViewBridge DialogViewBridge { get; internal set; } = null!;
    public static IAppStateService AppStateService { get; internal set; } = null!;

    /// <summary>None when the program does without accounts.</summary>
    public static IZEKOIDService? ZEKOIDService { get; internal set; }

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
                log.Error("This build does not use the built-in UIManager. You will need to make your own or initialize it from the SDK Container.");
            return uiManager;
        }
    }

    /// <summary>The first one stays.</summary>
    public static void SetUIManager(UIManager ui) => uiManager ??= ui;

    private static void Forget()
    {
        (onInitializeDone, uiManager, IsInitialized) = (null, null, false);
    }
}
