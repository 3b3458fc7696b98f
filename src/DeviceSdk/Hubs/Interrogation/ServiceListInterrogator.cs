using System.Text;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using Foundation.Logging;

namespace DeviceSdk.Hubs.Interrogation;

/// <summary>
/// The ports on which something was attached and whose modes are not known yet. The hub reports attachments by itself;
/// each ends with a service on the device.
/// </summary>
internal sealed class ServiceListInterrogator(ZEKODevice device, Action onMinorProgress, Action<Void> onMajorProgress)
    : CheckListBase<uint, ServiceInterrogator, Void>(onMinorProgress, onMajorProgress), MessagePortConnectivityRelated_Visitor<Void>
{
    private static readonly ILog log = LogManager.GetLogger<ServiceListInterrogator>();

    public void HandleMessage(MessagePortConnectivityRelated message) => message.visitWith(this, default);

    public void HandleMessage(MessagePortMetadataRelated message) => OnPendingDo(message.portID, port => port.HandleMessage(message));

    public override void ResendMissing()
    {
        foreach (var port in WaitingFor.Values) port.ResendMissing();
    }

    void MessagePortConnectivityRelated_Visitor<Void>.handle_MessageHubAttachedIOAttached(MessageHubAttachedIOAttached message, Void arg)
    {
        log.Info($"IOAttached: {message.portID} IOType: {message.ioType}");
        if (!device.IsServiceSupported(message.ioType))
        {
            log.Warn($"Device {device.DeviceName} ({device.SystemType},{device.SystemDeviceNumber}) does not support service " +
                $"for IOtype {message.ioType} attached to port {message.portID}");
            return;
        }
        Interrogate(new(message.portID, message.hardwareRevision, message.firmwareRevision, message.ioType), MinorProgressDidHappen);
    }

    void MessagePortConnectivityRelated_Visitor<Void>.handle_MessageHubAttachedIOVirtualAttached(
        MessageHubAttachedIOVirtualAttached message, Void arg)
    {
        log.Info($"VirtualIOAttached: {message.portID} IOType: {message.ioType}");
        var joined = ConnectInfoOf(message.portA) ?? ConnectInfoOf(message.portB);
        Interrogate(
            new(message.portID, joined?.HardwareRevision ?? ZEKORevision.Empty, joined?.SoftwareRevision ?? ZEKORevision.Empty,
                message.ioType, VirtualConnection: true, message.portA, message.portB),
            () => { });
    }

    void MessagePortConnectivityRelated_Visitor<Void>.handle_MessageHubAttachedIODetached(MessageHubAttachedIODetached message, Void arg)
    {
        log.Debug($"IODetached: PortID:{message.portID} device:{device.DeviceName}@{device.GetHashCode()}");
        device.RemoveService(message.portID);
        CheckOff(message.portID);
    }

    protected override Void Result() => default;

    protected override void ReportMissingDetails(StringBuilder report, uint portID, ServiceInterrogator port)
    {
        report.Append(" [");
        port.ReportMissing(report);
        report.Append(" ]");
    }

    private ZEKOConnectInfo? ConnectInfoOf(byte portID) =>
        WaitingFor.TryGetValue(portID, out var port) ? port.ConnectInfo : device.FindService(portID)?.ConnectInfo;

    private void Interrogate(ZEKOConnectInfo connectInfo, Action minorProgress)
    {
        var portID = (uint)connectInfo.PortID;
        var port = new ServiceInterrogator(device, connectInfo, minorProgress, service =>
        {
            // When a hub reports another attachment to the same port, the latest one counts.
            device.RemoveService(connectInfo.PortID);
            device.AddService(service);
            CheckOff(portID);
        });
        Replace(portID, port);
        port.Initialize();
    }
}
