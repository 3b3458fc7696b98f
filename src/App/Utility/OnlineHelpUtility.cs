using App.Utility.Connection;
using App.Utility.ParentalGate;
using App.ZEKORootFacades;
using Engine.Injection;
using Engine.Time;
using ServiceSdk.Native;

namespace App.Utility;

/// <summary>Each is the name of an address in the configuration that the services hand out.</summary>
public enum HelpUrlIdentifier { faq_link = 0, troubleshooting_link = 1, icp_link = 2, customerservice_link = 3 }

/// <summary>
/// The only way from the app to a web page that a child could find: there must be a connection, and a grown-up.
/// </summary>
public sealed class OnlineHelpUtility(IConnectionTestUtility connectionTestUtility, IParentalGateUtility parentalGateUtility, IConfigurationManagerFacade? configuration = null)
{
    /// <summary>Does nothing while the services name no such page, or when the limiter refuses the tap.</summary>
    public void OpenUrlWithParentalGate(HelpUrlIdentifier identifier, ButtonClickRateLimiter? rateLimiter = null)
    {
        if (rateLimiter?.RegisterClick() != false) OpenUrlWithParentalGate(() => TryGetUrlFromIdentifier(identifier)).Unawaited();
    }

    public Task OpenUrlWithParentalGate(string url) => OpenUrlWithParentalGate(() => url);

    /// <summary>After a start without a network the services' pages are known once there is one.</summary>
    private async Task OpenUrlWithParentalGate(Func<string?> find)
    {
        if (await connectionTestUtility.CheckConnectionWithNotification() && find() is { } url && await parentalGateUtility.CheckIfParent()) WebBrowser.Open(url);
    }

    private string? TryGetUrlFromIdentifier(HelpUrlIdentifier identifier)
    {
        if (configuration?.GetCustomApplicationValue($"{identifier}", out var value) != true) return null;
        var url = $"{value}";
        return url.Contains("http", StringComparison.Ordinal) ? url : "https://" + url;
    }
}

internal sealed class OnlineHelpUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<OnlineHelpUtility>();
}
