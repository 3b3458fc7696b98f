using Foundation.Logging;

namespace DeviceSdk.Devices;

/// <summary>Has a hub join two motors of one kind on neighbouring ports into one virtual port, and knows the number of that port.</summary>
public sealed class ZEKOVirtualServiceManager
{
    private static readonly ILog log = LogManager.GetLogger<ZEKOVirtualServiceManager>();

    private readonly IZEKODevice device;

    internal ZEKOVirtualServiceManager(IZEKODevice device)
    {
        this.device = device;
        device.OnServiceConnectionChanged += HandleServiceConnectionChanged;
        // Motors that were reported before the hub's firmware revision could not be joined then. Each pair is requested once.
        foreach (var motor in device.Services.OfType<IZEKOMotorBase>())
            if (DevicePortMap.GetPotentialVirtualPair(device, motor)?.Port2 == motor.ConnectInfo.PortID)
                SetupAppropriateVirtualServices(motor);
    }

    /// <param name="ExpectedVirtualPort">What the hub's port map says; −1 when it does not know the pair.</param>
    /// <param name="ActualVirtualPort">What the hub reported.</param>
    public sealed record VirtualMapping(int ExpectedVirtualPort, int ActualVirtualPort, (int Port1, int Port2) PortPair);

    public IEnumerable<VirtualMapping> VirtualMappedServices =>
        from service in device.Services
        where service.ConnectInfo.VirtualConnection
        let ports = (service.ConnectInfo.PortID1, service.ConnectInfo.PortID2)
        select new VirtualMapping(ExpectedVirtualPortForPortPair(ports), service.ConnectInfo.PortID, ports);

    /// <summary>The port on which the hub's port map expects that pair; −1 when it does not know it.</summary>
    public int ExpectedVirtualPortForPortPair((int Port1, int Port2) ports) =>
        DevicePortMap.FindDevicePortMap(device)?.VirtualPortOf(ports) ?? -1;

    /// <summary>The port that the hub made for the one that its port map names, or −1.</summary>
    public int ActualConnectedVirtualPortForExpectedVirtualPort(int expected) => device.DeviceType == DeviceType.Hub64
        ? expected
        : VirtualMappedServices.FirstOrDefault(mapping => mapping.ExpectedVirtualPort == expected)?.ActualVirtualPort ?? -1;

    internal void Unsubscribe() => device.OnServiceConnectionChanged -= HandleServiceConnectionChanged;

    private void HandleServiceConnectionChanged(IZEKODevice device, IZEKOService service, bool connected)
    {
        if (!connected || service is not IZEKOMotorBase) return;
        if (service.ConnectInfo is { VirtualConnection: true, PortID1: var port1, PortID2: var port2 }
            && ExpectedVirtualPortForPortPair((port1, port2)) < 0)
            log.Warn($"Could not find valid virtual pair index (portPair={port1},{port2} ) - could be old hub FW " +
                $"({device.SystemType},{device.SystemDeviceNumber}) FW={device.DeviceInfo?.FirmwareRevision}");
        SetupAppropriateVirtualServices(service);
    }

    private void SetupAppropriateVirtualServices(IZEKOService motor)
    {
        if (IsAlreadyPaired(motor) || DevicePortMap.GetPotentialVirtualPair(device, motor) is not var (port1, port2)) return;
        device.SetupVirtualMotorPair((uint)Math.Min(port1, port2), (uint)Math.Max(port1, port2));
    }

    private bool IsAlreadyPaired(IZEKOService motor) =>
        motor.ConnectInfo.VirtualConnection ||
        VirtualMappedServices.Any(mapping =>
            mapping.PortPair.Port1 == motor.ConnectInfo.PortID || mapping.PortPair.Port2 == motor.ConnectInfo.PortID);
}
