using App.Counts;
using Engine;
using Engine.Injection;
using Foundation.Logging;
using ServiceSdk;

namespace App.AccountService;

/// <summary>Tests the connection at each call; results are not cached.</summary>
public sealed class ConnectionTestUtility : IConnectionTestUtility
{
    /// <summary>In seconds. Without a network the answer comes at once; a slow one must not count as none.</summary>
    private const float Timeout = 10;

    private readonly IMoskLogger logger = new MoskLogger<ConnectionTestUtility>();
    private bool cancelNotConnectedPopup, isLossCounted;

    public void CancelConnectionCheck() => cancelNotConnectedPopup = true;

    public async Task<bool> CheckConnectionWithNotification()
    {
        cancelNotConnectedPopup = false;
        if (await HasConnection()) return true;
        if (cancelNotConnectedPopup) return false;
        NavigationEventBus.OnNoInternetConnectionDetected.Publish();
        CountLoss();
        return false;
    }

    public async Task<bool> CheckConnection()
    {
        if (await HasConnection()) return true;
        CountLoss();
        return false;
    }

    public bool IsMobileConnection()
    {
        // Desktops are assumed to use a cable or a wireless network.
        if (NetworkReachabilityOverride.IsMobileConnectionOverride is not { } isMobile) return false;
        logger.Debug($"Internet connection type faked (developer settings). Is mobile connection: {isMobile}");
        return isMobile;
    }

    private async Task<bool> HasConnection()
    {
        var hasConnection = await Test();
        if (hasConnection) isLossCounted = false;
        return hasConnection;
    }

    private async Task<bool> Test()
    {
        logger.Verbose("Checking internet connection.");
        if (NetworkReachabilityOverride.HasConnectionOverride is { } faked)
        {
            logger.Debug($"Internet connection check faked (developer options). Has connection: {faked}");
            return faked;
        }
        var hasConnection = await ZEKORoot.HasInternetConnection(Timeout);
        logger.Debug($"Internet connection checked. Has connection: {hasConnection}.");
        return hasConnection;
    }

    /// <summary>Counts a loss only once: without a connection the app tests again every second until it is back.</summary>
    private void CountLoss()
    {
        if (isLossCounted) return;
        isLossCounted = true;
        AnalyticsEventBus.LostInternetConnectionEvent.Publish();
    }
}

/// <summary>Simulated network states for developers; null means the real state.</summary>
public static class NetworkReachabilityOverride
{
    public static bool? HasConnectionOverride { get; set; }
    public static bool? IsMobileConnectionOverride { get; set; }

    static NetworkReachabilityOverride() => StaticState.Cleared += static () =>
    {
        HasConnectionOverride = null;
        IsMobileConnectionOverride = null;
    };
}

internal sealed class ConnectionTestUtilityInstaller : Installer
{
    public override void InstallBindings() => Bind<ConnectionTestUtility>().ToInterfaces();
}
