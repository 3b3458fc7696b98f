using Analytics;
using Analytics.Compliance;
using Analytics.Storage;
using App.AccountService;
using App.Utility.Texts;
using Engine;
using Engine.Injection;
using Engine.Objects;
using Foundation.Versions;

namespace App.Analytics;

/// <summary>The addresses to which usage events are sent. Without addresses nothing is sent.</summary>
public static class AnalyticsHosts
{
    /// <summary>Host, port and path without a protocol. The protocol is HTTPS, except on this machine.</summary>
    public static string Collector { get; set; } = "";

    /// <summary>The service that tells whether tracking is allowed in the user's country.</summary>
    public static string Compliance { get; set; } = "";

    static AnalyticsHosts() => StaticState.Cleared += static () => Collector = Compliance = "";
}

internal sealed class AnalyticsInstaller : Installer
{
    public override void InstallBindings() => Bind<MoskAnalytics>().ToSelfAndInterfaces().AtOnce();
}

internal sealed class TrackerConsentAwareInstaller : Installer
{
    private const string AppId = "companion";
    private const float MinutesBetweenQuestions = 15;

    public override void InstallBindings() =>
        Bind<TrackerConsentAware>().From(services => InstantiateTrackerService(services.Get<IUIManagerFacade>()));

    /// <summary>Creates the tracker, which is kept when scenes change.</summary>
    private static TrackerConsentAware InstantiateTrackerService(IUIManagerFacade uiManagerFacade) => new(Lifecycle.Build(() =>
    {
        var home = new SceneObject("TrackerService");
        Scenes.Keep(home);
        var compliance = home.Add<WebAppConfigService>(service =>
            (service.complianceLiveUrl, service.refreshIntervalInSeconds) = (AnalyticsHosts.Compliance, MinutesBetweenQuestions * 60));
        return home.Add<TrackerService>(service =>
        {
            service.liveEndpoint = new(AnalyticsHosts.Collector);
            service.appConfigService = compliance;
            service.appId = AppId;
            service.appVersion = VersionUtil.Load().ToString();
            service.language = static () => LocalizationManagerFacade.CurrentLocale.Language;
            service.fileStoreConfig = FileStoreConfig.ForThisInstallation("analytics-events");
        });
    }), uiManagerFacade);
}
