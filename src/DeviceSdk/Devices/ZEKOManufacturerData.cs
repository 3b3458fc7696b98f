namespace DeviceSdk.Devices;

/// <summary>What a hub or figure advertises about itself.</summary>
public sealed record ZEKOManufacturerData
{
    public int Length { get; set; }
    public byte DataTypeName { get; set; }
    public ushort Identifier { get; set; }

    /// <summary>Not 0 while the button is pressed.</summary>
    public byte ButtonState { get; set; }

    /// <summary>The device type's byte, see <see cref="DeviceType"/>.</summary>
    public byte SystemTypeAndDeviceNumber { get; set; }

    public byte Capabilities { get; set; }
    public byte LastNetwork { get; set; }
    public byte Status { get; set; }

    /// <summary>Bit 0: not ready to be connected.</summary>
    public byte Option { get; set; }

    public void SetLength(int length) => Length = length;
    public void SetDataTypeName(byte name) => DataTypeName = name;
    public void SetIdentifier(ushort identifier) => Identifier = identifier;
    public void SetButtonState(byte state) => ButtonState = state;
    public void SetSystemTypeAndDeviceNumber(byte typeByte) => SystemTypeAndDeviceNumber = typeByte;
    public void SetCapabilities(byte capabilities) => Capabilities = capabilities;
    public void SetLastNetwork(byte network) => LastNetwork = network;
    public void SetStatus(byte status) => Status = status;
    public void SetOption(byte option) => Option = option;

    /// <summary>Takes the six advertised bytes; those that are missing leave their field as it was.</summary>
    public void Read(ReadOnlySpan<byte> advertised)
    {
        if (advertised.Length > 0) ButtonState = advertised[0];
        if (advertised.Length > 1) SystemTypeAndDeviceNumber = advertised[1];
        if (advertised.Length > 2) Capabilities = advertised[2];
        if (advertised.Length > 3) LastNetwork = advertised[3];
        if (advertised.Length > 4) Status = advertised[4];
        if (advertised.Length > 5) Option = advertised[5];
    }

    public override string ToString() =>
        $"[ZEKOManufacturerData: Length={Length}, Data Type Name={DataTypeName}, Identifier={Identifier}, " +
        $"Button State={ButtonState}, SystemType And DeviceNumber={SystemTypeAndDeviceNumber}, Capabilities={Capabilities}, " +
        $"Last Network={LastNetwork}, Status={Status}, Option={Option}]";
}
