using DeviceSdk.Services;
using Foundation.Logging;

namespace DeviceSdk.Devices;

/// <summary>
/// Has a hub join two like motors on neighbouring ports into one virtual port, and remembers which port it made of them.
/// </summary>
public sealed class ZEKOVirtualServiceManager
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOVirtualServiceManager>();

    private readonly IZEKODevice device;
    private readonly List<VirtualMapping> mappings = [];

    /// <param name="ExpectedVirtualPort">What the port table says; −1 when it does not know the pair.</param>
    /// <param name="ActualVirtualPort">What the hub reported.</param>
    public sealed record VirtualMapping(int ExpectedVirtualPort, int ActualVirtualPort, (int Port1, int Port2) PortPair);

    internal ZEKOVirtualServiceManager(IZEKODevice device)
    {
        this.device = device;
        device.OnServiceConnectionChanged += HandleServiceConnectionChanged;
        // Motors that were known before the hub's firmware was could not be joined then. Each pair is asked for once.
        foreach (var motor in device.Services.OfType<IZEKOMotorBase>())
            if (DevicePortMap.GetPotentialVirtualPair(device, motor)?.Port2 == motor.ConnectInfo.PortID) SetupAppropriateVirtualServices(motor);
    }

    public IReadOnlyList<VirtualMapping> VirtualMappedServices => mappings;

    /// <summary>The port that the hub made for the one that the port table expects, or −1.</summary>
    public int ActualConnectedVirtualPortForExpectedVirtualPort(int expected) => device.DeviceType == DeviceType.Hub64
        ? expected
        : mappings.Find(mapping => mapping.ExpectedVirtualPort == expected)?.ActualVirtualPort ?? -1;

    internal void Unsubscribe() => device.OnServiceConnectionChanged -= HandleServiceConnectionChanged;

    internal void TryAddMappedVirtualPortPair(int virtualPort, (int Port1, int Port2) ports)
    {
        TryRemoveMappedVirtualPortPair(virtualPort);
        mappings.Add(new(ExpectedVirtualPortForPortPair(ports), virtualPort, ports));
    }

    internal void TryRemoveMappedVirtualPortPair(int virtualPort) => mappings.RemoveAll(mapping => mapping.ActualVirtualPort == virtualPort);

    private int ExpectedVirtualPortForPortPair((int Port1, int Port2) ports)
    {
        var expected = DevicePortMap.FindDevicePortMap(device)?.VirtualPortOf(ports) ?? -1;
        if (expected < 0)
            log.Warn($"Could not find valid virtual pair index (portPair={ports.Port1},{ports.Port2} ) - could be old hub FW " +
                $"({device.SystemType},{device.SystemDeviceNumber}) FW={device.DeviceInfo?.FirmwareRevision}");
        return expected;
    }

    private void HandleServiceConnectionChanged(IZEKODevice device, IZEKOService service, bool connected)
    {
        if (connected && service is IZEKOMotorBase) SetupAppropriateVirtualServices(service);
    }

    private void SetupAppropriateVirtualServices(IZEKOService motor)
    {
        if (IsAlreadyPaired(motor) || DevicePortMap.GetPotentialVirtualPair(device, motor) is not var (port1, port2)) return;
        device.SetupVirtualMotorPair((uint)Math.Min(port1, port2), (uint)Math.Max(port1, port2));
    }

    private bool IsAlreadyPaired(IZEKOService service) =>
        service.ConnectInfo.VirtualConnection || device.Services.Any(other =>
            other.ConnectInfo is { VirtualConnection: true, PortID1: var first, PortID2: var second } &&
            (first == service.ConnectInfo.PortID || second == service.ConnectInfo.PortID));
}
