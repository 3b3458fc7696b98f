using DeviceSdk.Messages;

namespace DeviceSdk.Commands;

/// <summary>What can be told to a port.</summary>
public abstract class ICommand
{
    public abstract ZekoMessage AsMessage(uint hubID, uint portID);
}

/// <summary>A command to a port's IO. Values outside their range are sent as the nearest one inside.</summary>
public abstract class ZEKOServiceCommand : ICommand
{
    protected const byte MOTOR_POWER_DRIFT = 0;
    protected const byte MOTOR_POWER_BRAKE = 127;

    private const uint RequestsFeedback = 0x01, ExecutesImmediately = 0x10;

    /// <summary>Whether a running command is interrupted. If not, the hub lets it finish first.</summary>
    public bool ExecuteImmediately { get; set; } = true;

    /// <summary>Whether the completion waits for the hub's answer or comes with sending.</summary>
    public bool RequestFeedback { get; set; } = true;

    public bool MayBeReplaced { get; set; } = true;

    public abstract IReadOnlyCollection<IOType> SupportedIOTypes { get; }

    protected internal abstract CommandPayload MakeCommandPayload();

    public override MessagePortOutputCommand AsMessage(uint hubID, uint portID)
    {
        var (subCommand, parameters) = MakeCommandPayload();
        return new(hubID, portID, ExecuteImmediately ? RequestsFeedback | ExecutesImmediately : RequestsFeedback, subCommand, parameters);
    }

    /// <summary>Writes data straight into a mode of the port.</summary>
    protected static CommandPayload WriteMode(int mode, params ReadOnlySpan<byte> data) =>
        new(PortOutputCommandSubCommandTypeEnum.DIRECT_MODE_WRITE, [(byte)mode, .. data]);

    // Signed values travel as two's complement.
    protected static byte EncodePower(int power) => (byte)Math.Clamp(power, 0, 100);
    protected static byte EncodeSignedPower(int power) => (byte)Math.Clamp(power, -100, 100);
    protected static byte EncodeSignedSpeed(int speed) => (byte)Math.Clamp(speed, -100, 100);
    protected static ushort EncodeDuration(int milliseconds, ushort max) => (ushort)Math.Clamp(milliseconds, 0, max);
    protected static uint EncodeUnsignedDegrees(int degrees) => (uint)Math.Clamp(degrees, 0, 10_000_000);
    protected static byte EncodeEndState(MotorWithTachoEndState endState) => (byte)endState;
    protected static byte EncodeProfileConfig(MotorWithTachoProfileConfiguration profileConfig) => (byte)profileConfig;

    public readonly record struct CommandPayload(PortOutputCommandSubCommandTypeEnum subCommand, byte[] parameterPayload);

    /// <summary>Parameters one after the other, little-endian.</summary>
    protected sealed class PayloadBuilder
    {
        private readonly List<byte> bytes = [];

        public PayloadBuilder Put(byte value)
        {
            bytes.Add(value);
            return this;
        }

        public PayloadBuilder PutUInt16(ushort value) => Put((byte)value).Put((byte)(value >> 8));
        public PayloadBuilder PutInt16(short value) => PutUInt16((ushort)value);
        public PayloadBuilder PutUInt32(uint value) => PutUInt16((ushort)value).PutUInt16((ushort)(value >> 16));
        public PayloadBuilder PutInt32(int value) => PutUInt32((uint)value);

        public byte[] GetBytes() => [.. bytes];
    }
}

/// <summary>Sends bytes, written in hexadecimal, to the IO as they are.</summary>
public sealed class WriteDataDirectCommand : ZEKOServiceCommand
{
    public string HexDataString { get; set; } = "";
    public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.AllEvenUnknown;

    protected internal override CommandPayload MakeCommandPayload() =>
        new(PortOutputCommandSubCommandTypeEnum.DIRECT_WRITE, ProtocolUtils.HexstringToByteArray(HexDataString));
}

/// <summary>Writes bytes, written in hexadecimal, into one mode of the IO.</summary>
public sealed class WriteDataDirectForModeCommand : ZEKOServiceCommand
{
    public string HexDataString { get; set; } = "";
    public int Mode { get; set; }
    public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.AllEvenUnknown;

    protected internal override CommandPayload MakeCommandPayload() => WriteMode(Mode, ProtocolUtils.HexstringToByteArray(HexDataString));
}
