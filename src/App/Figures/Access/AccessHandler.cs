using App.Utility;
using Bridges.Permissions;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Access;

public sealed class AccessHandler : IAccessHandler
{
    /// <summary>The first version of the operating system on which Bluetooth needs no location permission.</summary>
    private const int FirstVersionWithoutLocation = 31;

    private readonly IMoskLogger logger = new MoskLogger<AccessHandler>();
    private readonly INativeRequester nativeRequester;

    public AccessHandler(IAppFocusUtility appFocusUtility, INativeRequester requester, INativeReporter reporter)
    {
        nativeRequester = requester;
        reporter.OnFeatureChanged += FeatureChanged;
        reporter.OnPermissionChanged += PermissionChanged;
        appFocusUtility.AddFocusListener(FocusChanged);
    }

    public AccessState AccessState { get; } = new();

    public event Action<IAccessState>? OnPermissionsOrFeaturesUpdated;

    public async Task CheckPermissionsAndFeatures()
    {
        await Frames.Until(AllPermissionsAndFeaturesChecked);
        await Frames.RealDelay(1);
        if (HasPermissionsAndFeatures()) logger.Debug("Permissions and features granted.");
        else logger.Info("Lacks permissions and/or features.");
    }

    public void RequestPermissionAndFeatureStatuses()
    {
        logger.Debug("Requesting Bluetooth permission and feature status.");
        nativeRequester.RequestPermissionStatus(PermissionType.Bluetooth);
        nativeRequester.RequestFeatureStatus(FeatureType.Bluetooth);
        if (!RequiresLocation()) return;
        logger.Debug("Requesting Location permission status and feature status.");
        nativeRequester.RequestPermissionStatus(PermissionType.Location);
        nativeRequester.RequestFeatureStatus(FeatureType.Location);
    }

    public void RequestBluetoothFeature()
    {
        logger.Debug("Requesting bluetooth enabling.");
        nativeRequester.RequestFeature(FeatureType.Bluetooth);
    }

    public void RequestLocationFeature()
    {
        if (!RequiresLocation()) return;
        logger.Debug("Requesting location enabling.");
        nativeRequester.RequestFeature(FeatureType.Location);
    }

    public void RequestBluetoothPermission()
    {
        logger.Debug("Requesting bluetooth permission.");
        nativeRequester.RequestPermission(PermissionType.Bluetooth);
    }

    public void RequestLocationPermission()
    {
        logger.Debug("Requesting location permission.");
        nativeRequester.RequestPermission(PermissionType.Location);
    }

    public bool HasBluetoothFeature()
    {
        var has = IsOn(FeatureType.Bluetooth);
        logger.Debug($"Bluetooth feature status: {has}.");
        return has;
    }

    public bool HasLocationFeature()
    {
        if (!RequiresLocation()) return true;
        var has = IsOn(FeatureType.Location);
        logger.Debug($"Location feature status: {has}.");
        return has;
    }

    public bool HasBluetoothPermission()
    {
        var has = IsGranted(PermissionType.Bluetooth);
        logger.Debug($"Bluetooth permission status: {has}.");
        return has;
    }

    public bool HasLocationPermission()
    {
        if (!RequiresLocation()) return true;
        var has = IsGranted(PermissionType.Location);
        logger.Debug($"Location permission status: {has}.");
        return has;
    }

    public bool HasPermissionsGranted() => HasBluetoothPermission() && HasLocationPermission();
    public bool HasFeaturesEnabled() => HasBluetoothFeature() && HasLocationFeature();
    public bool HasPermissionsAndFeatures() => HasPermissionsGranted() && HasFeaturesEnabled();
    public bool RequiresLocation() => AndroidVersion.SDK_INT < FirstVersionWithoutLocation;

    private bool IsOn(FeatureType type) => AccessState.Features.GetValueOrDefault(type).Value;
    private bool IsGranted(PermissionType type) => AccessState.Permissions.GetValueOrDefault(type).Value;

    private bool AllPermissionsAndFeaturesChecked()
    {
        var bluetooth = AccessState.Features.ContainsKey(FeatureType.Bluetooth);
        var location = AccessState.Features.ContainsKey(FeatureType.Location);
        var permission = AccessState.Permissions.ContainsKey(PermissionType.Bluetooth);
        logger.Verbose(
            $"FeatureType.Bluetooth = {bluetooth}, FeatureType.Location (Used if location is required): {location}PermissionType.Bluetooth "
            + $"(Used for Android): {permission}");
        return bluetooth && (RequiresLocation() ? location && AccessState.Permissions.ContainsKey(PermissionType.Location) : permission);
    }

    private void FocusChanged(bool hasFocus)
    {
        if (!hasFocus) return;
        // The user may have changed the permissions in the system's settings.
        logger.Debug("App in focus. Requests permission and feature statuses.");
        RequestPermissionAndFeatureStatuses();
    }

    private void FeatureChanged(FeatureType type, bool value)
    {
        if (AccessState.Features.TryGetValue(type, out var known) && known.Value == value) return;
        logger.Debug($"Feature Changed: {type}, value = {value}.");
        AccessState.Features[type] = new(value);
        OnPermissionsOrFeaturesUpdated?.Invoke(AccessState);
    }

    private void PermissionChanged(PermissionType type, bool value)
    {
        if (AccessState.Permissions.TryGetValue(type, out var known) && known.Value == value) return;
        logger.Debug($"Permission Changed: {type}, value = {value}.");
        AccessState.Permissions[type] = new(value);
        OnPermissionsOrFeaturesUpdated?.Invoke(AccessState);
    }
}
