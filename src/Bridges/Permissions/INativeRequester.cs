namespace Bridges.Permissions;

/// <summary>Asks the device's system about permissions and features; the answers arrive through <see cref="INativeReporter"/>.</summary>
public interface INativeRequester
{
    void RequestPermissionStatus(PermissionType type);

    /// <summary>Asks the user for the permission.</summary>
    void RequestPermission(PermissionType type);
    void RequestFeatureStatus(FeatureType type);

    /// <summary>Asks the user to switch the feature on.</summary>
    void RequestFeature(FeatureType type);
}

public interface INativeReporter
{
    /// <summary>Raised with the permission and whether it is granted.</summary>
    event Action<PermissionType, bool>? OnPermissionChanged;

    /// <summary>Raised with the feature and whether it is on.</summary>
    event Action<FeatureType, bool>? OnFeatureChanged;
}
