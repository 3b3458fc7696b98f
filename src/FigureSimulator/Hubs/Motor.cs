using System.Buffers.Binary;
using DeviceSdk.Messages;
using Engine.Time;

namespace FigureSimulator.Hubs;

/// <summary>A motor that knows its speed and position. It turns with the app's clock while its hub is on.</summary>
public sealed class Motor : Port
{
    private const int PowerMode = 0, SpeedMode = 1, PositionMode = 2, AbsoluteMode = 3;
    private const float DegreesPerSecondAtFull = 1000;
    private const byte Brake = 127;

    private static readonly PortMode[] modes =
    [
        new("POWER") { IsInput = false, IsOutput = true, Raw = (-100, 100), Percent = (-100, 100), SI = (-100, 100), Symbol = "PCT" },
        new("SPEED") { IsOutput = true, Raw = (-100, 100), Percent = (-100, 100), SI = (-100, 100), Symbol = "PCT" },
        new("POS", 1, ModeInformationValueFormatType.TYPE_32BIT)
        {
            IsOutput = true,
            Raw = (-360, 360),
            Percent = (-100, 100),
            SI = (-360, 360),
            Symbol = "DEG",
        },
        new("APOS", 1, ModeInformationValueFormatType.TYPE_16BIT)
        {
            Raw = (-180, 179),
            Percent = (-200, 200),
            SI = (-180, 179),
            Symbol = "DEG",
        },
    ];

    private double position;

    public Motor(byte id, IOType type) : base(id, type, modes) => Combinations = [1 << SpeedMode | 1 << PositionMode | 1 << AbsoluteMode];

    /// <summary>In percent; negative when the motor turns backwards.</summary>
    public int Speed { get; private set; }

    public int Position => (int)Math.Round(position);

    internal void Turn(int speed)
    {
        Speed = Math.Clamp(speed, -100, 100);
        SetValue(PowerMode, Speed);
        SetValue(SpeedMode, Speed);
    }

    internal void Preset(int degrees)
    {
        position = degrees;
        ShowPosition();
    }

    internal void EachFrame()
    {
        if (Speed == 0) return;
        position += Speed / 100.0 * DegreesPerSecondAtFull * Clock.Delta;
        ShowPosition();
    }

    /// <summary>Seconds for that many degrees at a speed in percent.</summary>
    internal static double SecondsFor(double degrees, int speed) =>
        speed == 0 ? 0 : Math.Abs(degrees) / (Math.Abs(speed) / 100.0 * DegreesPerSecondAtFull);

    internal override void LinkDown()
    {
        base.LinkDown();
        Turn(0);
    }

    protected override double Execute(MessagePortOutputCommand command)
    {
        var payload = command.payload;
        switch (command.subCommand)
        {
            case PortOutputCommandSubCommandTypeEnum.START_SPEED when payload is [var speed, ..]:
                Turn((sbyte)speed);
                return 0;
            case PortOutputCommandSubCommandTypeEnum.SPEED_FOR_TIME when payload.Length >= 3:
                return TurnFor((sbyte)payload[2], BinaryPrimitives.ReadUInt16LittleEndian(payload) / 1000.0);
            case PortOutputCommandSubCommandTypeEnum.START_SPEED_FOR_DEGREES when payload.Length >= 5:
                var degrees = BinaryPrimitives.ReadInt32LittleEndian(payload);
                return TurnFor(Math.Sign(degrees) * (sbyte)payload[4], SecondsFor(degrees, (sbyte)payload[4]));
            case PortOutputCommandSubCommandTypeEnum.START_SPEED_GOTO_ABSOLUTE_POSITION when payload.Length >= 5:
                var way = BinaryPrimitives.ReadInt32LittleEndian(payload) - position;
                return TurnFor(Math.Sign(way) * Math.Abs((sbyte)payload[4]), SecondsFor(way, (sbyte)payload[4]));
            default: return base.Execute(command);
        }
    }

    protected override void End() => Turn(0);

    protected override void Write(int mode, byte[] data)
    {
        if (mode == PowerMode && data is [var power]) Turn(power == Brake ? 0 : (sbyte)power);
        if (mode == PositionMode && data.Length == 4) Preset(BinaryPrimitives.ReadInt32LittleEndian(data));
    }

    private double TurnFor(int speed, double seconds)
    {
        Turn(seconds > 0 ? speed : 0);
        return seconds;
    }

    private void ShowPosition()
    {
        SetValue(PositionMode, Position);
        SetValue(AbsoluteMode, (Position % 360 + 540) % 360 - 180);
    }
}
