namespace App.Figures.Connecting;

/// <summary>Whether the app may use Bluetooth, and the way to ask for what is missing. Answers come as updates.</summary>
public interface IAccessHandler
{
    event Action<IAccessState>? OnPermissionsOrFeaturesUpdated;

    /// <summary>Ends when everything needed has been reported, and a moment for what comes right after.</summary>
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
