namespace DeviceSdk.Devices;

public enum DeviceSystemType
{
    Unknown = -1,
    MiscZEKO = 0,
    ZEKOBulmo = 1,
    ZEKOSystem1 = 2,
    ZEKOSystem2 = 3,
    ZEKOMekron1 = 4,
    ZEKOMekron2 = 5,
    ZEKOThirdParty1 = 6,
    ZEKOThirdParty2 = 7,
}

/// <summary>
/// The kind of a hub or figure. On the air it is one byte, the system type in its upper three bits and the number in
/// the lower five; the known types are named after that byte.
/// </summary>
public sealed record DeviceType(DeviceSystemType DeviceSystemType, int SystemDeviceNumber)
{
    public static readonly DeviceType Hub32 = Of(32);
    public static readonly DeviceType Hub33 = Of(33);
    public static readonly DeviceType Hub64 = Of(64);
    public static readonly DeviceType Hub65 = Of(65);
    public static readonly DeviceType Hub66 = Of(66);
    public static readonly DeviceType Hub67 = Of(67);
    public static readonly DeviceType Hub68 = Of(68);
    public static readonly DeviceType Hub69 = Of(69);
    public static readonly DeviceType Hub128 = Of(128);
    public static readonly DeviceType Hub131 = Of(131);
    public static readonly DeviceType Hub132 = Of(132);

    public static DeviceType DeviceTypeBy(DeviceSystemType systemType, int number) => new(systemType, number);

    public static DeviceType Of(byte typeByte) => new((DeviceSystemType)(typeByte >> 5), typeByte & 0x1F);

    public override string ToString() =>
        $"DeviceType info: DeviceSystemType: {DeviceSystemType} SystemDeviceNumber: {SystemDeviceNumber}";
}

public sealed class DeviceTypeGroup
{
    /// <summary>The interactive figures.</summary>
    public static readonly DeviceTypeGroup MOSK = new(DeviceType.Hub67, DeviceType.Hub68, DeviceType.Hub69);

    /// <summary>Devices that are updated by image download over the air and send without acknowledgement.</summary>
    public static readonly DeviceTypeGroup OAD = new(DeviceType.Hub67, DeviceType.Hub68, DeviceType.Hub69, DeviceType.Hub132);

    private DeviceTypeGroup(params DeviceType[] types) => DeviceTypes = types;

    public IReadOnlyList<DeviceType> DeviceTypes { get; }

    public bool Contains(DeviceType? type) => type is not null && DeviceTypes.Contains(type);

    /// <summary>How many packets may leave in one window when nothing acknowledges them.</summary>
    public sealed record NoAckParameters(int PacketsPerWindow, int WindowLengthMs);

    public static NoAckParameters RegularParameters { get; } = new(1, 50);
    public static NoAckParameters AssetTransferParameters { get; } = new(100, 0);
}
