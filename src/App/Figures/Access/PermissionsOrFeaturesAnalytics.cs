using App.Counts;
using Bridges.Permissions;

namespace App.Figures.Access;

/// <summary>Reports changes of the access to Bluetooth or location.</summary>
public sealed class PermissionsOrFeaturesAnalytics
{
    private (bool LocationPermission, bool Location, bool Bluetooth)? analyticStatusCheck;

    public void InjectDependencies(IAccessHandler accessHandler) => accessHandler.OnPermissionsOrFeaturesUpdated += UpdateAnalytics;

    public void UpdateAnalytics(IAccessState accessState)
    {
        var now = (
            accessState.Permissions.TryGetValue(PermissionType.Location, out var permission) && permission.Value,
            accessState.Features.TryGetValue(FeatureType.Location, out var location) && location.Value,
            accessState.Features.TryGetValue(FeatureType.Bluetooth, out var bluetooth) && bluetooth.Value);
        if (analyticStatusCheck == now) return;
        analyticStatusCheck = now;
        AnalyticsEventBus.DeviceConnectPermissionEvent.Publish(new(now.Item1, now.Item3, now.Item2));
    }
}
