namespace Bridges.Permissions;

/// <summary>Asks the device's system; the answers come through <see cref="INativeReporter"/>.</summary>
public interface INativeRequester
{
    void RequestPermissionStatus(PermissionType type);

    /// <summary>Asks the user.</summary>
    void RequestPermission(PermissionType type);
    void RequestFeatureStatus(FeatureType type);

    /// <summary>Asks the user to switch it on.</summary>
    void RequestFeature(FeatureType type);
}

public interface INativeReporter
{
    /// <summary>With whether it is granted.</summary>
    event Action<PermissionType, bool>? OnPermissionChanged;

    /// <summary>With whether it is on.</summary>
    event Action<FeatureType, bool>? OnFeatureChanged;
}
