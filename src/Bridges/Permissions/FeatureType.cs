/*
 * Maps the two features to the system identifiers used in requests and answers, and back again.
 */
namespace Bridges.Permissions;

public enum FeatureType
{
    Bluetooth = 0,
    Location = 1,
}

public static class FeatureTypeExtensions
{
    public const string BLUETOOTH_IDENTIFIER = "android.bluetooth.adapter.action.REQUEST_ENABLE";
    public const string LOCATION_SETTINGS = "android.settings.LOCATION_SOURCE_SETTINGS";

    /// <summary>
    /// An undefined value gives an empty identifier here, whereas FromString throws for an unknown
    /// one, so the two directions treat bad input differently.
    /// </summary>
    public static string RequestIdentifier(this FeatureType type) => type switch
    {
        FeatureType.Bluetooth => BLUETOOTH_IDENTIFIER,
        FeatureType.Location => LOCATION_SETTINGS,
        _ => "",
    };

    public static FeatureType FromString(string identifier) => identifier switch
    {
        BLUETOOTH_IDENTIFIER => FeatureType.Bluetooth,
        LOCATION_SETTINGS => FeatureType.Location,
        _ => throw new NotSupportedException($"Unable to find matching feature to {identifier}"),
    };
}
