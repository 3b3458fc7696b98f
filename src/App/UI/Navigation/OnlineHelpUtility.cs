using App.AccountService;
using App.Utility;
using App.Utility.Texts;
using Engine;
using Engine.Injection;
using Engine.Time;
using ServiceSdk.Native;

namespace App.UI.Navigation;

/// <summary>The names of the addresses in the services' configuration.</summary>
public enum HelpUrlIdentifier { faq_link = 0, troubleshooting_link = 1, icp_link = 2, customerservice_link = 3, photos_link = 4 }

/// <summary>
/// Opens web pages after checking the connection and asking for a grown-up. All links that a child can reach must be opened
/// here.
/// </summary>
public sealed class OnlineHelpUtility(IConnectionTestUtility connectionTestUtility, IParentalGateUtility parentalGateUtility,
    INavigationModel navigationModel, IConfigurationManagerFacade? configuration = null)
{
    /// <summary>
    /// Has no effect if the configuration does not contain the address, or if the limiter rejects the tap. The page with the photos asks
    /// for a grown-up itself.
    /// </summary>
    public void OpenUrlWithParentalGate(HelpUrlIdentifier identifier, ButtonClickRateLimiter? rateLimiter = null)
    {
        if (rateLimiter?.RegisterClick() != false)
            OpenUrlWithParentalGate(() => TryGetUrlFromIdentifier(identifier),
                static url => WebBrowser.Open(url, LocalizationManagerFacade.CurrentLocale),
                identifier is HelpUrlIdentifier.photos_link ? null : parentalGateUtility).Unawaited();
    }

    public Task OpenUrlWithParentalGate(string url) => OpenUrlWithParentalGate(() => url, WebBrowser.Open, parentalGateUtility);

    /// <summary>
    /// The address is requested after the connection check, because after a start without a network the configuration is only
    /// loaded once there is one. Whoever has left the page meanwhile is not asked for a grown-up on another one.
    /// </summary>
    private async Task OpenUrlWithParentalGate(Func<string?> find, Func<string, bool> open, IParentalGateUtility? gate)
    {
        var page = Page.InFront(navigationModel);
        if (await connectionTestUtility.CheckConnectionWithNotification() && page == Page.InFront(navigationModel) && find() is { } url
            && (gate is null || await gate.CheckIfParent()))
            open(url);
    }

    private string? TryGetUrlFromIdentifier(HelpUrlIdentifier identifier)
    {
        if (configuration?.GetCustomApplicationValue($"{identifier}", out var value) != true) return null;
        var url = $"{value}";
        if (!url.Contains("http", StringComparison.Ordinal)) url = "https://" + url;
        EngineLog.Info($"url identifier: {identifier} url: {url}");
        return url;
    }
}

internal sealed class OnlineHelpUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<OnlineHelpUtility>();
}
