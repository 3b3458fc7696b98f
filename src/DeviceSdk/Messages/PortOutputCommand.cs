/*
 * Holds a command for a port and the feedback on such commands, each as a few fixed bytes and a
 * tail of raw bytes. Both parse methods take the fixed bytes first and leave the remainder to
 * parseRest, so the tail has to stay the last field. The command goes to the visitor of port
 * dynamics, whereas the feedback derives directly from ZekoMessage and goes to the top-level
 * visitor.
 */
namespace DeviceSdk.Messages;

/// <summary>
/// The numbers are the bytes on the wire. The cast in parse does not check them, so an unlisted one
/// such as 0x03 is kept and written back unchanged.
/// </summary>
public enum PortOutputCommandSubCommandTypeEnum
{
    NO_OPERATION = 0x00,
    START_POWER_MOTOR_ONE_AND_TWO = 0x02,
    SET_ACC_TIME = 0x05,
    SET_DEC_TIME = 0x06,
    START_SPEED = 0x07,
    START_SPEED_MOTOR_ONE_AND_TWO = 0x08,
    SPEED_FOR_TIME = 0x09,
    SPEED_FOR_TIME_MOTOR_ONE_AND_TWO = 0x0A,
    START_SPEED_FOR_DEGREES = 0x0B,
    START_SPEED_FOR_DEGREES_MOTOR_ONE_AND_TWO = 0x0C,
    START_SPEED_GOTO_ABSOLUTE_POSITION = 0x0D,
    START_SPEED_GOTO_ABSOLUTE_POSITION_MOTOR_ONE_AND_TWO = 0x0E,
    PRESET_ENCODER_MOTOR_ONE_AND_TWO = 0x14,
    SET_RGB_COLOR_NO = 0x40,
    SET_RGB_RAW = 0x41,
    ACTIVATE_BEHAVIOR = 0x4A,
    DEACTIVATE_BEHAVIOR = 0x4B,
    DIRECT_WRITE = 0x50,
    DIRECT_MODE_WRITE = 0x51,
}

public sealed class MessagePortOutputCommand(
    uint hubID, uint portID, uint startupAndCompletion, PortOutputCommandSubCommandTypeEnum subCommand, byte[] payload)
    : MessagePortDynamicsRelated(hubID, ZekoMessageType.PORT_OUTPUT_COMMAND, portID)
{
    public readonly byte startupAndCompletion = (byte)startupAndCompletion;
    public readonly PortOutputCommandSubCommandTypeEnum subCommand = subCommand;
    /// <summary>
    /// Holds the caller's array itself and not a copy, so later changes to that array change the
    /// message. Nothing here checks its content against subCommand.
    /// </summary>
    public readonly byte[] payload = payload;

    /// <summary>
    /// For example, 11 51 00 32 gives startupAndCompletion 0x11, DIRECT_MODE_WRITE and the payload
    /// 00 32.
    /// </summary>
    public static MessagePortOutputCommand parse(ref PacketReader reader, byte hubID, byte portID) =>
        new(hubID, portID, reader.Byte(), (PortOutputCommandSubCommandTypeEnum)reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(startupAndCompletion);
        writer.Byte((int)subCommand);
        writer.Bytes(payload);
    }

    public override void visitWith<T>(MessagePortDynamicsRelated_Visitor<T> visitor, T arg) =>
        visitor.handle_MessagePortOutputCommand(this, arg);
}

/// <summary>How commands to the port fare; pairs of another port and its feedback can follow.</summary>
public sealed class MessagePortOutputCommandFeedback(uint hubID, uint portID, uint feedback, byte[] optionalFeedback)
    : ZekoMessage(hubID, ZekoMessageType.PORT_OUTPUT_COMMAND_FEEDBACK)
{
    /// <summary>
    /// Read and written by this class itself, because its base ZekoMessage handles only length, hub
    /// and type.
    /// </summary>
    public readonly byte portID = (byte)portID;
    public readonly byte feedback = (byte)feedback;
    public readonly byte[] optionalFeedback = optionalFeedback;

    /// <summary>
    /// Further pairs are not split up: 01 0A 02 0A gives port 1 with feedback 0x0A, and 02 0A stays
    /// as bytes in optionalFeedback.
    /// </summary>
    public static MessagePortOutputCommandFeedback parse(ref PacketReader reader, byte hubID) =>
        new(hubID, reader.Byte(), reader.Byte(), reader.parseRest());

    protected override void unparse(ref PacketWriter writer, int totalLength)
    {
        base.unparse(ref writer, totalLength);
        writer.Byte(portID);
        writer.Byte(feedback);
        writer.Bytes(optionalFeedback);
    }

    public override void visitWith<T>(ZekoMessage_Visitor<T> visitor, T arg) => visitor.handle_MessagePortOutputCommandFeedback(this, arg);
}
