using System.Text;
using Bridges.Bluetooth;
using DeviceSdk.Hubs;
using DeviceSdk.Messages;
using Engine.Time;

namespace DeviceSdk.Tests;

/// <summary>
/// A simulated hub at the other end of the link. It answers like real hubs, never inside the call that asks, and can lose packets.
/// </summary>
internal sealed class Hub(byte typeByte = 128) : IBleDevice
{
    public event Action? Disappeared;
    public event Action? VisibilityStateChanged;
    public event Action? ConnectionStateChanged;
    public event Action? NameChanged;
    public event Action? ServiceGuidChanged;
    public event Action? ManufacturerDataChanged;
    public event Action? RssiChanged;
    public event Action<PacketReceivedEventArgs>? PacketReceived;
    public event Action<PacketTransmittedEventArgs>? PacketTransmitted;
    public event Action<PacketDroppedEventArgs>? PacketDropped;
    public event Action<WriteMTUSizeEventArgs>? WriteMTUSize;

    public string ID { get; init; } = "hub";
    public string? Name { get; set { field = value; NameChanged?.Invoke(); } } = "Hub";
    public Guid? ServiceGuid { get; set { field = value; ServiceGuidChanged?.Invoke(); } } = new(ZEKODevice.V3_SERVICE);
    public byte[]? ManufacturerData { get; set { field = value; ManufacturerDataChanged?.Invoke(); } } = [0, typeByte, 0x0F, 5, 0, 0];
    public int RSSI { get; set { field = value; RssiChanged?.Invoke(); } } = -60;
    public DeviceVisibilityState Visibility
    {
        get; set
        {
            field = value;
            VisibilityStateChanged?.Invoke();
        }
    } = DeviceVisibilityState.Visible;
    public DeviceConnectionState Connectivity { get; set { field = value; ConnectionStateChanged?.Invoke(); } }

    public List<IO> Attached { get; } = [];
    public ZEKORevision Firmware { get; set; } = new(1, 2, 0, 30);

    /// <summary>All packets sent to the hub, as hex.</summary>
    public List<string> Packets { get; } = [];
    public List<ZekoMessage> Heard { get; } = [];
    public List<(int Group, int PacketID)> Marks { get; } = [];
    public List<(int, int)> Windows { get; } = [];
    public List<int> Mtus { get; } = [];
    public SendStrategy? Strategy { get; private set; }

    /// <summary>Decides which messages get lost on their way.</summary>
    public Func<ZekoMessage, bool> Loses { get; set; } = _ => false;

    public void Connect(SendStrategy? sendStrategy = null)
    {
        Strategy = sendStrategy;
        Loop.Post(() => Connectivity = DeviceConnectionState.Connecting);
        Loop.Post(() =>
        {
            Connectivity = DeviceConnectionState.Connected;
            foreach (var io in Attached) Send(io.Attachment);
        });
    }

    public void Disconnect() => Loop.Post(() => Connectivity = DeviceConnectionState.Disconnected);
    public void WillShutDown() => Connectivity = DeviceConnectionState.Disconnected;
    public void SetNoAckParameters(int packetCount, int windowLengthMs) => Windows.Add((packetCount, windowLengthMs));
    public void GetWriteMTUSize(string service, string gattChar) => WriteMTUSize?.Invoke(new(ID, service, gattChar, 185));
    public void RequestMTUSize(int mtuSize) => Mtus.Add(mtuSize);

    public void SendPacketNotifyOnDataTransmitted(string service, string gattChar, byte[] data, int SeqNr, bool softAck)
    {
        Packets.Add(Hex.Text(data));
        Loop.Post(() => PacketTransmitted?.Invoke(new(ID, service, gattChar, SeqNr)));
    }

    public void SendPacket(string service, string gattChar, byte[] data, int group, SendFlags sendFlags, int packetID)
    {
        Packets.Add(Hex.Text(data));
        Marks.Add((group, packetID));
        if (service != ZEKODevice.V3_SERVICE) return;
        var message = ZekoMessage.parse(data);
        Heard.Add(message);
        if (!Loses(message)) foreach (var answer in AnswersTo(message)) Send(answer);
    }

    /// <summary>Forgets the packets received so far.</summary>
    public void Listen()
    {
        Packets.Clear();
        Heard.Clear();
        Marks.Clear();
    }

    public void Send(ZekoMessage message) => Loop.Post(() => Deliver(message.unparse()));
    public void Deliver(string packet) => Deliver(Hex.Bytes(packet));

    public void Deliver(byte[] packet, string service = ZEKODevice.V3_SERVICE, string characteristic = ZEKODevice.V3_CHARACTERISTIC) =>
        PacketReceived?.Invoke(new(ID, service, characteristic, packet));

    public void Drop(int packetID) => PacketDropped?.Invoke(new(ID, ZEKODevice.V3_SERVICE, ZEKODevice.V3_CHARACTERISTIC, packetID));
    public void Vanish() => Disappeared?.Invoke();

    private IEnumerable<ZekoMessage> AnswersTo(ZekoMessage message) => message switch
    {
        MessageHubAlert { operation: HubAlertOperation.REQUEST_UPDATE } ask =>
            [new MessageHubAlert(0, ask.alert, HubAlertOperation.UPDATE, [0])],
        MessageHubProperty { operation: HubPropertyOperation.REQUEST_UPDATE } ask =>
            [new MessageHubProperty(0, ask.property, HubPropertyOperation.UPDATE, ask.property switch
            {
                HubProperty.FIRMWARE_VERSION => Firmware.unparse(),
                HubProperty.HARDWARE_VERSION => new ZEKORevision(0, 4, 0, 0).unparse(),
                HubProperty.NAME => Encoding.UTF8.GetBytes(Name!),
                HubProperty.MANUFACTURER_NAME => "Toy Works"u8.ToArray(),
                HubProperty.RADIO_FIRMWARE_VERSION => "2_02"u8.ToArray(),
                HubProperty.BATTERY_VOLTAGE => [80],
                _ => [0],
            })],
        MessagePortInformationRequest ask => Attached.Find(io => io.Port == ask.portID)?.Answer(ask) is { } answer ? [answer] : [],
        MessagePortModeInformationRequest ask => Attached.Find(io => io.Port == ask.portID)?.Answer(ask) is { } answer ? [answer] : [],
        MessagePortInputFormatSetupSingle ask =>
            [new MessagePortInputFormatSingle(0, ask.portID, ask.mode, ask.deltaInterval, ask.notificationEnabled)],
        MessageHubAction { action: HubAction.SWITCH_OFF } => [new MessageHubAction(0, HubAction.WILL_SWITCH_OFF)],
        _ => [],
    };
}

/// <summary>A device on a port of the hub. Each of its modes reports one or more numbers.</summary>
internal sealed record IO(byte Port, IOType Type, params Mode[] Modes)
{
    public uint[] Combinations { get; init; } = [];

    public MessageHubAttachedIOAttached Attachment => new(0, Port, Type, new(1, 0, 0, 0), new(1, 0, 0, 32));

    public MessagePortInformation Answer(MessagePortInformationRequest ask) => ask.information == PortInformationType.MODE_INFO
        ? new MessagePortInformationModeInfo(0, Port, Combinations.Length > 0 ? 7u : 3u, (uint)Modes.Length, (1u << Modes.Length) - 1, 1)
        : new MessagePortInformationAllowedCombinations(0, Port, [.. Combinations.SelectMany(mask => BitConverter.GetBytes((ushort)mask))]);

    public MessagePortModeInformation Answer(MessagePortModeInformationRequest ask)
    {
        var mode = Modes[ask.mode];
        return ask.information switch
        {
            PortModeInformationType.NAME => new MessagePortModeInformationName(0, Port, ask.mode, mode.Name),
            PortModeInformationType.RAW => new MessagePortModeInformationRaw(0, Port, ask.mode, 0, mode.MaxRaw),
            PortModeInformationType.PCT => new MessagePortModeInformationPct(0, Port, ask.mode, 0, 100),
            PortModeInformationType.SI => new MessagePortModeInformationSI(0, Port, ask.mode, 0, 10),
            PortModeInformationType.SYMBOL => new MessagePortModeInformationSymbol(0, Port, ask.mode, "cm"),
            PortModeInformationType.MAPPING => new MessagePortModeInformationMapping(0, Port, ask.mode, 0, 0x84),
            _ => new MessagePortModeInformationValueFormat(0, Port, ask.mode, (uint)mode.Numbers, mode.Type, 3, 0),
        };
    }
}

internal sealed record Mode(string Name, int Numbers = 1, ModeInformationValueFormatType Type = ModeInformationValueFormatType.TYPE_8BIT,
    float MaxRaw = 100);
