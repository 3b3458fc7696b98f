namespace App.Figures.Access;

/// <summary>Checks whether the app may use Bluetooth, and requests missing permissions. Results are reported as updates.</summary>
public interface IAccessHandler
{
    event Action<IAccessState>? OnPermissionsOrFeaturesUpdated;

    /// <summary>
    /// Completes shortly after all required states have been reported, so that updates that follow immediately are included.
    /// </summary>
    Task CheckPermissionsAndFeatures();
    void RequestPermissionAndFeatureStatuses();
    void RequestBluetoothFeature();
    void RequestLocationFeature();
    void RequestBluetoothPermission();
    void RequestLocationPermission();
    bool HasLocationFeature();
    bool HasBluetoothPermission();
    bool HasLocationPermission();
    bool HasPermissionsGranted();
    bool HasFeaturesEnabled();
    bool HasPermissionsAndFeatures();
    bool RequiresLocation();
}
