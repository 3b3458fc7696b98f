/*
 * Translates between a port's purpose and the number a hub uses for it, and tells which ports a
 * hub can join. A static table holds one row per hub type and firmware step; FindDevicePortMap
 * picks the row for a device, and the other static lookups go through it. Nothing is cached per
 * device, so an answer follows the firmware revision that the device reports at the time of the
 * call. Without a matching row those lookups answer Unknown, false or null instead of throwing.
 */
using DeviceSdk.Messages;
using static DeviceSdk.Devices.DevicePort;
using static DeviceSdk.Messages.IOType;

namespace DeviceSdk.Devices;

/// <summary>The port numbers of one kind of hub from one firmware revision on, and which of its ports can be joined.</summary>
public sealed class DevicePortMap
{
    /// <summary>
    /// Must stay above portMaps: static fields are initialised in the order they are written, so
    /// below it the Hub128 and Hub131 rows would get null as their candidates. Both rows share this
    /// array, so a type added here counts for both.
    /// </summary>
    private static readonly IOType[] mekronMotors =
    [
        ZEIOTypeMotorWithTacho, ZEIOTypeMekronMotorL, ZEIOTypeMekronMotorXL, ZEIOTypeMekronAngularMotorM, ZEIOTypeMekronAngularMotorL,
        ZEIOTypeMekronGreyAngularMotorM, ZEIOTypeMekronGreyAngularMotorL, ZEIOTypeMekronAngularMotorS,
    ];

    /// <summary>
    /// A hub type gets a further row when newer firmware numbers its ports differently: Hub64 has A
    /// on 55 before 1.0.00.0224 and on 0 from then on. Rows may stand in any order, since
    /// FindDevicePortMap sorts them, but the order inside a row matters: for a shared number the
    /// first entry wins, and virtual ports are matched with ValidVirtualPairs by position. Hub69
    /// and Hub132 have no row.
    /// </summary>
    private static readonly DevicePortMap[] portMaps =
    [
        new(DeviceType.Hub32, "0.0.00.0000", [(A, 0), (InternalRGBLight, 17), (InternalColorSensor, 18)]),
        new(DeviceType.Hub33, "0.0.00.0000", [(A, 0), (B, 1), (Virtual1, 16), (InternalRGBLight, 50), (InternalColorSensor, 63)])
        {
            ValidVirtualPairs = [new(A, B)],
            ValidVirtualCandidates =
            [
                ZEIOTypeMotorWithTacho, ZEIOTypeInternalMotorWithTacho, ZEIOTypeMekronMotorL, ZEIOTypeMekronMotorXL,
                ZEIOTypeMekronAngularMotorM, ZEIOTypeMekronAngularMotorL, ZEIOTypeMekronAngularMotorS,
            ],
        },
        new(DeviceType.Hub64, "0.0.00.0000",
        [
            (A, 55), (B, 56), (C, 1), (D, 2), (InternalRGBLight, 50), (Virtual1, 57), (InternalAccelerometer, 58),
            (InternalOrientationAngleSensor, 58), (InternalCurrentSensor, 59), (InternalVoltageSensor, 60),
        ])
        {
            ValidVirtualPairs = [new(A, B)],
            ValidVirtualCandidates = [ZEIOTypeInternalMotorWithTacho],
        },
        new(DeviceType.Hub64, "1.0.00.0224",
        [
            (A, 0), (B, 1), (C, 2), (D, 3), (Virtual1, 16), (Virtual2, 17), (InternalRGBLight, 50), (InternalAccelerometer, 58),
            (InternalOrientationAngleSensor, 58), (InternalCurrentSensor, 59), (InternalVoltageSensor, 60),
        ])
        {
            ValidVirtualPairs = [new(A, B)],
            ValidVirtualCandidates = [ZEIOTypeInternalMotorWithTacho, ZEIOTypeMotorWithTacho, ZEIOTypeMotor],
        },
        new(DeviceType.Hub65, "0.0.00.0000",
            [(A, 0), (B, 1), (InternalRGBLight, 50), (Virtual1, 57), (InternalCurrentSensor, 59), (InternalVoltageSensor, 60)])
        {
            ValidVirtualPairs = [new(A, B)],
            ValidVirtualCandidates = [ZEIOTypeTrainMotor, ZEIOTypeMotor, ZEIOTypeMotorWithTacho],
        },
        new(DeviceType.Hub65, "1.1.00.0000",
            [(A, 0), (B, 1), (InternalRGBLight, 50), (Virtual1, 16), (InternalCurrentSensor, 59), (InternalVoltageSensor, 60)])
        {
            ValidVirtualPairs = [new(A, B)],
            ValidVirtualCandidates = [ZEIOTypeTrainMotor, ZEIOTypeMotor, ZEIOTypeMotorWithTacho],
        },
        new(DeviceType.Hub66, "0.0.00.0000", [(A, 0), (B, 1), (InternalRGBLight, 52), (InternalVoltageSensor, 59)]),
        new(DeviceType.Hub67, "0.0.00.0000", [(A, 0), (B, 1), (C, 2), (D, 3), (InternalVoltageSensor, 6)]),
        new(DeviceType.Hub68, "0.0.00.0000", [(A, 0), (B, 1), (C, 2), (D, 3), (InternalVoltageSensor, 6)]),
        new(DeviceType.Hub128, "0.0.00.0000",
        [
            (A, 0), (B, 1), (C, 2), (D, 3), (Virtual1, 16), (Virtual2, 17), (InternalRGBLight, 50), (InternalCurrentSensor, 59),
            (InternalVoltageSensor, 60), (InternalAccelerometer, 97), (InternalOrientationAngleSensor, 99),
        ])
        {
            ValidVirtualPairs = [new(A, B), new(C, D)],
            ValidVirtualCandidates = mekronMotors,
        },
        new(DeviceType.Hub131, "0.0.00.0000",
        [
            (A, 0), (B, 1), (Virtual1, 16), (InternalRGBLight, 49), (InternalCurrentSensor, 59), (InternalVoltageSensor, 60),
            (InternalGestureSensor, 95), (InternalTemperatureSensor, 96), (InternalAccelerometer, 97), (InternalGyroscopeSensor, 98),
            (InternalOrientationAngleSensor, 99),
        ])
        {
            ValidVirtualPairs = [new(A, B)],
            ValidVirtualCandidates = mekronMotors,
        },
    ];

    /// <summary>
    /// Compared by value, as DeviceType is a record: the instance that IZEKODevice.DeviceType
    /// builds anew on each call by default still matches.
    /// </summary>
    private readonly DeviceType type;

    private DevicePortMap(DeviceType type, string version, (DevicePort, int)[] portMap) =>
        (this.type, Version, PortMap) = (type, new(version), portMap);

    /// <summary>The first firmware that numbers its ports like this.</summary>
    public ZEKORevision Version { get; }
    public DeviceSystemType SystemType => type.DeviceSystemType;
    public int DeviceNumber => type.SystemDeviceNumber;

    /// <summary>Some hubs have two things on one port: its number then stands for the first.</summary>
    public IReadOnlyList<(DevicePort Port, int Number)> PortMap { get; }

    /// <summary>Two ports that the hub can join.</summary>
    public readonly record struct VirtualPortPair(DevicePort Port1, DevicePort Port2);

    /// <summary>
    /// Empty unless the row sets it; GetPotentialVirtualPair then returns null and VirtualPortOf
    /// −1.
    /// </summary>
    public IReadOnlyList<VirtualPortPair> ValidVirtualPairs { get; private init; } = [];
    public IReadOnlyList<IOType> ValidVirtualCandidates { get; private init; } = [];

    /// <summary>Null for hubs without a map, and before the hub has told its firmware revision.</summary>
    public static DevicePortMap? FindDevicePortMap(IZEKODevice device) => portMaps
        .Where(map => map.IsForDevice(device))
        .OrderDescending(Comparer<DevicePortMap>.Create((a, b) => a.Version.CompareTo(b.Version)))
        .FirstOrDefault();

    /// <summary>
    /// False as long as the device info or its revision is missing or empty. Version is only a
    /// lower bound: on firmware 1.1.00.0000 both Hub65 rows match, and FindDevicePortMap takes the
    /// higher one, which has Virtual1 on 16 instead of 57.
    /// </summary>
    public bool IsForDevice(IZEKODevice device) =>
        type == device.DeviceType && device.DeviceInfo?.FirmwareRevision is { IsEmptyRevision: false } firmware && Version <= firmware;

    /// <summary>
    /// The first entry with the number wins: on Hub64, 58 gives InternalAccelerometer, never
    /// InternalOrientationAngleSensor. Going from port to number and back can therefore end at
    /// another port.
    /// </summary>
    public static DevicePort DevicePortFromNumber(int number, IZEKODevice device) =>
        FindDevicePortMap(device)?.PortMap.Where(entry => entry.Number == number).Select(entry => entry.Port)
            .FirstOrDefault(Unknown) ?? Unknown;

    /// <summary>
    /// Without a map the count is null, and null &gt; 0 is false.
    /// </summary>
    public static bool IsCapableOfVirtualPairing(IZEKODevice device) => FindDevicePortMap(device)?.ValidVirtualCandidates.Count > 0;

    public static bool IsValidVirtualCandidateTypeForHub(IZEKODevice device, IOType type) =>
        FindDevicePortMap(device)?.ValidVirtualCandidates.Contains(type) ?? false;

    /// <summary>The two ports that could be joined because the service's neighbour is of the same kind.</summary>
    public static (int Port1, int Port2)? GetPotentialVirtualPair(IZEKODevice device, IZEKOService service)
    {
        if (FindDevicePortMap(device) is not { } map || !map.ValidVirtualCandidates.Contains(service.ioType)) return null;
        foreach (var pair in map.ValidVirtualPairs)
        {
            // Pairs are listed by purpose and become this firmware's numbers here, because PortID
            // is compared with numbers: A and B are 55 and 56 on early Hub64 firmware.
            var (first, second) = (map.PortNumberFromDevicePort(pair.Port1), map.PortNumberFromDevicePort(pair.Port2));
            var port = service.ConnectInfo.PortID;
            if (port != first && port != second) continue;
            // The result keeps the table's order, whichever half the service is. On Hub128 a
            // service on port 3 skips the pair of A and B, looks for its neighbour on 2 and yields
            // (2, 3) if the types are equal. A port with no service compares as null and does not
            // match.
            if (device.FindService(port == first ? second : first)?.ioType == service.ioType) return (first, second);
        }
        return null;
    }

    /// <summary>−1 when the hub has no such port.</summary>
    public int PortNumberFromDevicePort(DevicePort port) =>
        PortMap.Where(entry => entry.Port == port).Select(entry => entry.Number).FirstOrDefault(-1);

    /// <summary>The port that a joined pair is expected to answer on; −1 when these cannot be joined.</summary>
    public int VirtualPortOf((int Port1, int Port2) ports)
    {
        var index = ValidVirtualPairs.ToList().FindIndex(pair => ((int)pair.Port1, (int)pair.Port2) == ports);
        // The pair's position selects the virtual port: on Hub128 the pair of C and D has index 1
        // and takes the second virtual entry, Virtual2 on 17. A pair with no virtual entry at its
        // position gives −1, just like an unlisted one.
        var virtualPorts = PortMap.Where(entry => entry.Port is >= Virtual1 and <= Virtual6).ToArray();
        return index >= 0 && index < virtualPorts.Length ? virtualPorts[index].Number : -1;
    }
}
