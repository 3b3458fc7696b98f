using System.Text;
using DeviceSdk.Devices;
using DeviceSdk.Messages;
using FigureSimulator.Toys;

namespace FigureSimulator.Hubs;

/// <summary>A toy that speaks the hub protocol: properties, alerts, and ports with whatever is attached to them.</summary>
public abstract class HubToy : Toy
{
    private const double ButtonSeconds = 0.3;
    private const double RestartSeconds = 1.5;
    private const int LowBattery = 10;
    private const int LowSignal = -80;

    private readonly HubProtocol protocol;
    private readonly string firstName;
    private readonly List<Port> ports = [];
    private bool isButtonPressed;
    private int volume = 50;
    private byte networkId;
    private ZEKORevision firmware = new(1, 0, 0, 0);

    protected HubToy(DeviceType type, string id, string name) : base(id, name)
    {
        (Type, firstName) = (type, name);
        protocol = new HubProtocol(this);
    }

    public DeviceType Type { get; }
    public IReadOnlyList<Port> Ports => ports;

    public int Volume
    {
        get => volume;
        set => Set(ref volume, Math.Clamp(value, 0, 100));
    }

    public ZEKORevision Firmware
    {
        get => firmware;
        set => Set(ref firmware, value);
    }

    /// <summary>The faults that happen when the toy gets new software.</summary>
    public Trouble Trouble { get; set; } = new();

    public ZEKORevision Hardware { get; init; } = new(1, 0, 0, 0);

    public override IReadOnlyList<RadioService> Services => [protocol];

    /// <summary>Advertised where a hub names the network that it last belonged to, and its status.</summary>
    protected virtual (byte LastNetwork, byte Status) Network => (networkId, 0);

    public void PressButton()
    {
        Set(ref isButtonPressed, true);
        Later.In(ButtonSeconds, () => Set(ref isButtonPressed, false));
    }

    public override Advertisement Advertise()
    {
        const byte capabilities = 0x07;
        var (lastNetwork, status) = Network;
        return new(Name, protocol.Uuid, [Flag(isButtonPressed), TypeByte, capabilities, lastNetwork, status, 0]);
    }

    internal byte TypeByte => (byte)((int)Type.DeviceSystemType << 5 | Type.SystemDeviceNumber);

    protected void Add(params ReadOnlySpan<Port> attached) => ports.AddRange(attached);

    protected void Attach(Port port)
    {
        ports.Add(port);
        if (IsConnected) protocol.Attach(port);
        RaiseChanged();
    }

    protected void Detach(Port port)
    {
        ports.Remove(port);
        if (IsConnected) protocol.Detach(port);
        RaiseChanged();
    }

    protected override void SayGoodbye() => protocol.Send(new MessageHubAction(0, HubAction.WILL_SWITCH_OFF));

    internal Port? Find(byte id) => ports.Find(port => port.Id == id);

    /// <summary>Joins two ports into one; false when they do not match.</summary>
    internal virtual bool Join(byte portA, byte portB) => false;
    internal virtual bool Split(byte port) => false;

    /// <summary>Obeys the command to restart into the flash loader.</summary>
    internal virtual void EnterFlashLoader() => protocol.Send(new MessageHubAction(0, HubAction.WILL_GO_INTO_BOOT_MODE));

    internal void Obey(HubAction action)
    {
        switch (action)
        {
            case HubAction.SWITCH_OFF: SwitchOff(); break;
            case HubAction.DISCONNECT:
                protocol.Send(new MessageHubAction(0, HubAction.WILL_DISCONNECT));
                InThisLink(GoodbyeSeconds, Disconnect);
                break;
            case HubAction.REBOOT: Restart(RestartSeconds); break;
        }
    }

    internal bool IsHigh(HubAlert alert) => alert switch
    {
        HubAlert.LOW_VOLTAGE => Battery < LowBattery,
        HubAlert.LOW_SIGNAL_STRENGTH => Signal < LowSignal,
        _ => false,
    };

    internal byte[]? Read(HubProperty property) => property switch
    {
        HubProperty.NAME => Encoding.UTF8.GetBytes(Name),
        HubProperty.BUTTON => [Flag(isButtonPressed)],
        HubProperty.FIRMWARE_VERSION => Firmware.unparse(),
        HubProperty.HARDWARE_VERSION => Hardware.unparse(),
        HubProperty.RSSI => [(byte)(sbyte)Signal],
        HubProperty.BATTERY_VOLTAGE => [(byte)Battery],
        HubProperty.BATTERY_TYPE => [0],
        HubProperty.MANUFACTURER_NAME => Encoding.UTF8.GetBytes("Simulated"),
        HubProperty.RADIO_FIRMWARE_VERSION => Encoding.UTF8.GetBytes("1.0"),
        HubProperty.WIRELESS_PROTOCOL_VERSION => [0, 3],
        HubProperty.HARDWARE_SYSTEM_TYPE => [TypeByte],
        HubProperty.HARDWARE_NETWORK_ID => [networkId],
        HubProperty.PRIMARY_MAC_ADDRESS => Convert.FromHexString(Id.Replace(":", "")),
        HubProperty.SPEAKER_VOLUME => [(byte)volume],
        _ => null,
    };

    internal void Write(HubProperty property, byte[] value)
    {
        switch (property)
        {
            case HubProperty.NAME: Name = Encoding.UTF8.GetString(value); break;
            case HubProperty.HARDWARE_NETWORK_ID when value.Length == 1: Set(ref networkId, value[0]); break;
            case HubProperty.SPEAKER_VOLUME when value.Length == 1: Volume = value[0]; break;
        }
    }

    internal void Reset(HubProperty property)
    {
        if (property == HubProperty.NAME) Name = firstName;
        if (property == HubProperty.HARDWARE_NETWORK_ID) Set(ref networkId, (byte)0);
    }

    private static byte Flag(bool value) => value ? (byte)1 : (byte)0;
}
