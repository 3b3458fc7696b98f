namespace DeviceSdk.Messages;

public enum PortInputFormatSetupCombinedSubCommandTypeEnum
{
    SET_MODE_AND_DATA = 1,
    LOCK = 2,
    UNLOCK_AND_START_MULTI_UPDATE_ENABLED = 3,
    UNLOCK_AND_START_MULTI_UPDATE_DISABLED = 4,
    RESET = 6,
}

/// <summary>Sets how a port reports: in which mode, from which change on, and whether unasked.</summary>
public sealed class MessagePortInputFormatSetupSingle(uint hubID, uint portID, uint mode, uint deltaInterval, bool notificationEnabled)
    : MessagePortDynamicsRelated(hubID, ZekoMessageType.PORT_INPUT_FORMAT_SETUP_SINGLE, portID)
{
    public readonly byte mode = (byte)mode;
    public readonly uint deltaInterval = deltaInterval;
    public readonly bool notificationEnabled = notificationEnabled;

    public static MessagePortInputFormatSetupSingle parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.Byte(), reader.UInt32(), reader.Flag());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(mode);
        writer.UInt32(deltaInterval);
        writer.Flag(notificationEnabled);
    }

    public override void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInputFormatSetupSingle(this, arg);
}

/// <summary>The hub's confirmation of a <see cref="MessagePortInputFormatSetupSingle"/>.</summary>
public sealed class MessagePortInputFormatSingle(uint hubID, uint portID, uint mode, uint deltaInterval, bool notificationEnabled)
    : MessagePortDynamicsRelated(hubID, ZekoMessageType.PORT_INPUT_FORMAT_SINGLE, portID)
{
    public readonly byte mode = (byte)mode;
    public readonly uint deltaInterval = deltaInterval;
    public readonly bool notificationEnabled = notificationEnabled;

    public static MessagePortInputFormatSingle parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.Byte(), reader.UInt32(), reader.Flag());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(mode);
        writer.UInt32(deltaInterval);
        writer.Flag(notificationEnabled);
    }

    public override void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInputFormatSingle(this, arg);
}

public sealed class MessagePortInputFormatSetupCombined(
    uint hubID, uint portID, PortInputFormatSetupCombinedSubCommandTypeEnum subCommand, byte[] rawInputValue)
    : MessagePortDynamicsRelated(hubID, ZekoMessageType.PORT_INPUT_FORMAT_SETUP_COMBINED, portID)
{
    public readonly PortInputFormatSetupCombinedSubCommandTypeEnum subCommand = subCommand;
    public readonly byte[] rawInputValue = rawInputValue;

    public static MessagePortInputFormatSetupCombined parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, (PortInputFormatSetupCombinedSubCommandTypeEnum)reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte((int)subCommand);
        writer.Bytes(rawInputValue);
    }

    public override void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInputFormatSetupCombined(this, arg);
}

public sealed class MessagePortInputFormatCombined(uint hubID, uint portID, uint combinedControlByte, uint dataSetPointer)
    : MessagePortDynamicsRelated(hubID, ZekoMessageType.PORT_INPUT_FORMAT_COMBINED, portID)
{
    public readonly byte combinedControlByte = (byte)combinedControlByte;
    public readonly ushort dataSetPointer = (ushort)dataSetPointer;

    /// <summary>Which of the port's allowed mode combinations is in use.</summary>
    public int CombinationIndex => combinedControlByte & 0x0F;
    public bool MultiUpdateEnabled => (combinedControlByte & 0x80) != 0;

    public static MessagePortInputFormatCombined parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.Byte(), reader.UInt16());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(combinedControlByte);
        writer.UInt16(dataSetPointer);
    }

    public override void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortInputFormatCombined(this, arg);
}
