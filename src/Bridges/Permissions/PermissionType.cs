/*
 * Translates between the program's permission types and the lists of permission names that the
 * system knows. The lists for Bluetooth and location depend on the API level, which is read anew
 * on each access. ToAndroidPermissions gives the list for a request, and FromString finds the type
 * again by comparing an answer with those same lists, so both must run at the same API level to
 * agree.
 */
namespace Bridges.Permissions;

public enum PermissionType
{
    Location = 0,
    Storage = 1,
    Microphone = 2,
    Bluetooth = 3,
}

/// <summary>The permissions of the device's system that a <see cref="PermissionType"/> stands for.</summary>
public static class PermissionTypeExtensions
{
    public const int Q_VERSION_CODE = 29;
    public const int S_VERSION_CODE = 31;

    /// <summary>
    /// The order of the names matters, because FromString compares the lists element by element.
    /// </summary>
    private static readonly string[] storage = [Name("READ_EXTERNAL_STORAGE"), Name("WRITE_EXTERNAL_STORAGE")];
    private static readonly string[] microphone = [Name("RECORD_AUDIO")];
    private static readonly string[] fineLocation = [Name("ACCESS_FINE_LOCATION")];
    private static readonly string[] coarseLocation = [Name("ACCESS_COARSE_LOCATION")];
    private static readonly string[] bluetooth = [Name("BLUETOOTH_SCAN"), Name("BLUETOOTH_CONNECT")];

    /// <summary>
    /// Empty below level 31, which means there is nothing to ask for.
    /// </summary>
    public static string[] BluetoothPermissions => AndroidVersion.SDK_INT >= S_VERSION_CODE ? bluetooth : [];
    public static string[] LocationPermissions => AndroidVersion.SDK_INT >= Q_VERSION_CODE ? fineLocation : coarseLocation;
    public static string[] StoragePermissions => storage;
    public static string[] MicrophonePermissions => microphone;

    public static string[] ToAndroidPermissions(this PermissionType type) => type switch
    {
        PermissionType.Location => LocationPermissions,
        PermissionType.Storage => StoragePermissions,
        PermissionType.Microphone => MicrophonePermissions,
        PermissionType.Bluetooth => BluetoothPermissions,
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    };

    /// <summary>
    /// The names must match in number and order. At level 30 an empty list equals the Bluetooth
    /// list and gives Bluetooth; at level 33 it matches nothing and throws. In the same way the
    /// coarse location is recognised only below level 29, and the fine one only from 29 on.
    /// </summary>
    public static PermissionType FromString(string[] permissions)
    {
        foreach (var type in (ReadOnlySpan<PermissionType>)
            [PermissionType.Bluetooth, PermissionType.Location, PermissionType.Storage, PermissionType.Microphone])
            if (permissions.SequenceEqual(type.ToAndroidPermissions())) return type;
        throw new NotSupportedException($"Unable to map {string.Join(" - ", permissions)}\n"
            + $"FromString BluetoothPermissions {string.Join(" - ", BluetoothPermissions)}\n"
            + $"FromString LocationPermissions {string.Join(" - ", LocationPermissions)}");
    }

    private static string Name(string field) => $"android.permission.{field}";
}
