namespace Bridges.Bluetooth;

// Events of the native module, decoded. Their text forms are those of the log.

public sealed record ErrorEventArgs(string? Message)
{
    public override string ToString() => $"Message: {Message}";
}

public sealed record AdapterScanStateChangedEventArgs(AdapterScanState AdapterScanState)
{
    public override string ToString() => $"AdapterScanState: {AdapterScanState}";
}

public sealed record DeviceDisappearedEventArgs(string DeviceID)
{
    public override string ToString() => $"DeviceID: {DeviceID}";
}

public sealed record DeviceStateChangedEventArgs(
    string DeviceID, DeviceVisibilityState DeviceVisibilityState, string? DeviceName, Guid? ServiceGuid, int Rssi, byte[]? ManufaturerData)
{
    public override string ToString() =>
        $"DeviceID: {DeviceID}, DeviceVisibilityState: {DeviceVisibilityState}, DeviceName: {DeviceName}, "
        + $"ServiceGuid: {ServiceGuid}, Rssi: {Rssi}, ManufaturerData: {ByteText.Of(ManufaturerData)}";
}

public sealed record DeviceConnectionStateChangedEventArgs(string DeviceID, DeviceConnectionState DeviceConnectionState,
    string? ErrorMessage)
{
    public override string ToString() =>
        $"DeviceID: {DeviceID}, DeviceConnectionState: {DeviceConnectionState}, ErrorMessage: {ErrorMessage}";
}

public sealed record MtuSizeChangedEventArgs(string DeviceID, int MtuSize)
{
    public override string ToString() => $"DeviceID: {DeviceID}, MtuSize: {MtuSize}";
}

/// <param name="Service">The service's UUID in lower case. <paramref name="GattCharacteristic"/> is in lower case too.</param>
public abstract record PacketEventArgs(string DeviceID, string Service, string GattCharacteristic);

public sealed record PacketReceivedEventArgs(string DeviceID, string Service, string GattCharacteristic, byte[]? Data)
    : PacketEventArgs(DeviceID, Service, GattCharacteristic)
{
    public override string ToString() =>
        $"DeviceID: {DeviceID}, Service: {Service}, GattCharacteristic: {GattCharacteristic}, Data: {ByteText.Of(Data)}";
}

/// <param name="SequenceNumber">The number that the sender gave to the packet; 0 if the packet was sent without one.</param>
public sealed record PacketTransmittedEventArgs(string DeviceID, string Service, string GattCharacteristic, int SequenceNumber)
    : PacketEventArgs(DeviceID, Service, GattCharacteristic)
{
    public override string ToString() =>
        $"DeviceID: {DeviceID}, ServiceInterface: {Service}, GattCharacteristic: {GattCharacteristic}, SequenceNumber: {SequenceNumber}";
}

public sealed record PacketDroppedEventArgs(string DeviceID, string Service, string GattCharacteristic, int PacketID)
    : PacketEventArgs(DeviceID, Service, GattCharacteristic)
{
    public override string ToString() =>
        $"DeviceID: {DeviceID}, Service: {Service}, GattCharacteristic: {GattCharacteristic}, PacketID: {PacketID}";
}

public sealed record WriteMTUSizeEventArgs(string DeviceID, string Service, string GattCharacteristic, int WriteMTUSize)
    : PacketEventArgs(DeviceID, Service, GattCharacteristic)
{
    public override string ToString() =>
        $"DeviceID: {DeviceID}, Service: {Service}, GattCharacteristic: {GattCharacteristic}, WriteMTUSize: {WriteMTUSize}";
}

public sealed record InitializationEventArgs(IBleBridge BleBridge);

file static class ByteText
{
    public static string Of(byte[]? bytes) => bytes is null ? "null" : BitConverter.ToString(bytes);
}
