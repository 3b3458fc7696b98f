using System.Text;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using FigureSimulator.Toys;

namespace FigureSimulator.Hubs;

/// <summary>The hub service: one message a packet, answered as the real hubs answer.</summary>
internal sealed class HubProtocol(HubToy hub) : RadioService(hub, "00001623-1212-efde-1623-785feabcd123")
{
    private const string Characteristic = "00001624-1212-efde-1623-785feabcd123";

    // What the app has subscribed to, with the values that were reported last.
    private readonly Dictionary<HubProperty, byte[]> properties = [];
    private readonly Dictionary<HubAlert, bool> alerts = [];

    public void Send(ZekoMessage message) => Notify(Characteristic, message.unparse());

    public void Complain(ZekoMessage about, ErrorType type) => Send(new MessageError(0, (uint)about.msgType, type, []));

    protected internal override void LinkUp()
    {
        hub.Changed += TellChanges;
        foreach (var port in hub.Ports) Attach(port);
    }

    protected internal override void LinkDown()
    {
        hub.Changed -= TellChanges;
        properties.Clear();
        alerts.Clear();
        foreach (var port in hub.Ports)
        {
            port.Hub = null;
            port.LinkDown();
        }
    }

    protected internal override void Receive(string characteristic, byte[] data)
    {
        ZekoMessage message;
        try { message = ZekoMessage.parse(data); }
        catch (Exception error) when (error is ArgumentException or EndOfStreamException)
        {
            var type = data.Length > 2 ? data[2] : 0u;
            Send(new MessageError(0, type, ErrorType.COMMAND_NOT_RECOGNIZED, []));
            return;
        }
        Handle(message);
    }

    internal void Attach(Port port)
    {
        port.Hub = this;
        Send(port.Announce());
    }

    internal void Detach(Port port)
    {
        port.Hub = null;
        Send(new MessageHubAttachedIODetached(0, port.Id));
    }

    private void Handle(ZekoMessage message)
    {
        switch (message)
        {
            case MessageHubProperty property: Handle(property); break;
            case MessageHubAlert alert: Handle(alert); break;
            case MessageHubAction action: hub.Obey(action.action); break;
            case MessageFirmwareBootMode boot when Encoding.ASCII.GetString(boot.rawInputValues) == ZEKODeviceConfig.SimulatedBootModeGuard:
                hub.EnterFlashLoader();
                break;
            case MessageVirtualPortSetupConnect join when hub.Join(join.portA, join.portB): break;
            case MessageVirtualPortSetupDisconnect split when hub.Split(split.portID): break;
            case MessagePortRelated related when hub.Find(related.portID) is { } port: port.Handle(related); break;
            default: Complain(message, ErrorType.INVALID_USE); break;
        }
    }

    private void Handle(MessageHubProperty message)
    {
        var property = message.property;
        switch (message.operation)
        {
            case HubPropertyOperation.REQUEST_UPDATE when hub.Read(property) is { } value: Tell(property, value); break;
            case HubPropertyOperation.ENABLE_UPDATES when property.CanBeSubscribedTo:
                properties.TryAdd(property, hub.Read(property)!); break;
            case HubPropertyOperation.DISABLE_UPDATES: properties.Remove(property); break;
            case HubPropertyOperation.SET when property.CanBeSet: hub.Write(property, message.payload); break;
            case HubPropertyOperation.RESET when property.CanBeSet: hub.Reset(property); break;
            default: Complain(message, ErrorType.INVALID_USE); break;
        }
    }

    private void Handle(MessageHubAlert message)
    {
        switch (message.operation)
        {
            case HubAlertOperation.REQUEST_UPDATE: Tell(message.alert, hub.IsHigh(message.alert)); break;
            case HubAlertOperation.ENABLE_UPDATES: alerts.TryAdd(message.alert, hub.IsHigh(message.alert)); break;
            case HubAlertOperation.DISABLE_UPDATES: alerts.Remove(message.alert); break;
            default: Complain(message, ErrorType.INVALID_USE); break;
        }
    }

    private void TellChanges()
    {
        foreach (var (property, told) in properties.ToArray())
            if (hub.Read(property) is { } now && !now.AsSpan().SequenceEqual(told)) Tell(property, now);
        foreach (var (alert, told) in alerts.ToArray())
            if (hub.IsHigh(alert) != told) Tell(alert, !told);
    }

    private void Tell(HubProperty property, byte[] value)
    {
        if (properties.ContainsKey(property)) properties[property] = value;
        Send(new MessageHubProperty(0, property, HubPropertyOperation.UPDATE, value));
    }

    private void Tell(HubAlert alert, bool isHigh)
    {
        if (alerts.ContainsKey(alert)) alerts[alert] = isHigh;
        Send(new MessageHubAlert(0, alert, HubAlertOperation.UPDATE, [isHigh ? (byte)1 : (byte)0]));
    }
}
