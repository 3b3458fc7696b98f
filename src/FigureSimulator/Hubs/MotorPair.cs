using System.Buffers.Binary;
using DeviceSdk.Messages;

namespace FigureSimulator.Hubs;

/// <summary>Two like motors that answer together on a port of their own.</summary>
internal sealed class MotorPair : Port, IDisposable
{
    private readonly Motor a, b;

    public MotorPair(byte id, Motor a, Motor b) : base(id, a.Type,
        new PortMode("POWER") { IsInput = false, IsOutput = true, Raw = (-100, 100), Percent = (-100, 100), SI = (-100, 100) },
        new PortMode("SPEED", 2) { Raw = (-100, 100), Percent = (-100, 100), SI = (-100, 100) },
        new PortMode("POS", 2, ModeInformationValueFormatType.TYPE_32BIT) { Raw = (-360, 360), Percent = (-100, 100), SI = (-360, 360) })
    {
        (this.a, this.b) = (a, b);
        a.Changed += Follow;
        b.Changed += Follow;
    }

    public void Dispose()
    {
        a.Changed -= Follow;
        b.Changed -= Follow;
    }

    internal override MessageHubAttachedIO Announce() => new MessageHubAttachedIOVirtualAttached(0, Id, Type, a.Id, b.Id);

    private void Follow()
    {
        SetValue(1, a.Speed, b.Speed);
        SetValue(2, a.Position, b.Position);
    }

    protected override double Execute(MessagePortOutputCommand command)
    {
        var payload = command.payload;
        switch (command.subCommand)
        {
            case PortOutputCommandSubCommandTypeEnum.START_POWER_MOTOR_ONE_AND_TWO when payload is [var powerA, var powerB]:
                Turn(powerA, powerB);
                return 0;
            case PortOutputCommandSubCommandTypeEnum.START_SPEED_MOTOR_ONE_AND_TWO when payload is [var speedA, var speedB, ..]:
                Turn(speedA, speedB);
                return 0;
            case PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME_MOTOR_ONE_AND_TWO when payload.Length >= 4:
                return TurnFor(payload[2], payload[3], BinaryPrimitives.ReadUInt16LittleEndian(payload) / 1000.0);
            case PortOutputCommandSubCommandTypeEnum.START_SPEED_FOR_DEGREES_MOTOR_ONE_AND_TWO when payload.Length >= 6:
                var degrees = BinaryPrimitives.ReadUInt32LittleEndian(payload);
                return TurnFor(payload[4], payload[5],
                    Math.Max(Motor.SecondsFor(degrees, (sbyte)payload[4]), Motor.SecondsFor(degrees, (sbyte)payload[5])));
            case PortOutputCommandSubCommandTypeEnum.START_SPEED_GOTO_ABSOLUTE_POSITION_MOTOR_ONE_AND_TWO when payload.Length >= 9:
                return GoTo(BinaryPrimitives.ReadInt32LittleEndian(payload), BinaryPrimitives.ReadInt32LittleEndian(payload.AsSpan(4)),
                    (sbyte)payload[8]);
            case PortOutputCommandSubCommandTypeEnum.PRESET_ENCODER_MOTOR_ONE_AND_TWO when payload.Length == 8:
                a.Preset(BinaryPrimitives.ReadInt32LittleEndian(payload));
                b.Preset(BinaryPrimitives.ReadInt32LittleEndian(payload.AsSpan(4)));
                return 0;
            default: return base.Execute(command);
        }
    }

    protected override void End() => Turn(0, 0);

    protected override void Write(int mode, byte[] data)
    {
        const byte brake = 127;
        if (mode == 0 && data is [var power]) Turn(power == brake ? (byte)0 : power, power == brake ? (byte)0 : power);
    }

    private void Turn(byte speedA, byte speedB)
    {
        a.Turn((sbyte)speedA);
        b.Turn((sbyte)speedB);
    }

    private double TurnFor(byte speedA, byte speedB, double seconds)
    {
        if (seconds > 0) Turn(speedA, speedB);
        else Turn(0, 0);
        return seconds;
    }

    /// <summary>The motor with the shorter way goes slower, so that both arrive together.</summary>
    private double GoTo(int positionA, int positionB, int speed)
    {
        var (wayA, wayB) = (positionA - a.Position, positionB - b.Position);
        var longer = Math.Max(Math.Abs(wayA), Math.Abs(wayB));
        if (longer == 0) return 0;
        speed = Math.Abs(speed);
        a.Turn(speed * wayA / longer);
        b.Turn(speed * wayB / longer);
        return Motor.SecondsFor(longer, speed);
    }
}
