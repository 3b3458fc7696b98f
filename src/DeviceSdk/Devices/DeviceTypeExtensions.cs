/*
 * Turns a DeviceType into its field name and back through one table, so a type without a row there
 * fails with an ArgumentException in both directions.
 */
namespace DeviceSdk.Devices;

/// <summary>The known kinds of devices by name, as settings and commands write them.</summary>
public static class DeviceTypeExtensions
{
    /// <summary>
    /// The accepted text is tied to the field names by nameof: renaming a field changes what
    /// settings and commands must say.
    /// </summary>
    private static readonly (string Name, DeviceType Type)[] names =
    [
        (nameof(DeviceType.Hub32), DeviceType.Hub32),
        (nameof(DeviceType.Hub33), DeviceType.Hub33),
        (nameof(DeviceType.Hub64), DeviceType.Hub64),
        (nameof(DeviceType.Hub65), DeviceType.Hub65),
        (nameof(DeviceType.Hub66), DeviceType.Hub66),
        (nameof(DeviceType.Hub67), DeviceType.Hub67),
        (nameof(DeviceType.Hub68), DeviceType.Hub68),
        (nameof(DeviceType.Hub69), DeviceType.Hub69),
        (nameof(DeviceType.Hub128), DeviceType.Hub128),
        (nameof(DeviceType.Hub131), DeviceType.Hub131),
        (nameof(DeviceType.Hub132), DeviceType.Hub132),
    ];

    /// <summary>In any letter case.</summary>
    public static DeviceType DeviceTypeFromString(string name) =>
        Array.Find(names, known => known.Name.Equals(name, StringComparison.OrdinalIgnoreCase)).Type ?? throw Unknown(name);

    /// <summary>
    /// Record equality also finds a type built elsewhere from the same two values. With no match
    /// Array.Find returns a default tuple, whose null Name leads to the throw.
    /// </summary>
    public static string StringFromDeviceType(this DeviceType type) =>
        Array.Find(names, known => known.Type == type).Name ?? throw Unknown(type);

    private static ArgumentException Unknown(object device) => new($"Unkown device {device}, add it in DeviceTypeExtensions");
}
