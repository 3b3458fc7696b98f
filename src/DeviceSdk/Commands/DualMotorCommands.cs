using static DeviceSdk.Messages.PortOutputCommandSubCommandTypeEnum;

namespace DeviceSdk.Commands;

// Commands to a virtual port that joins two motors.

public sealed class SetDualPowerCommand : MotorCommand
{
    public int Power1 { get; set; }
    public int Power2 { get; set; }

    protected internal override CommandPayload MakeCommandPayload() =>
        new(START_POWER_MOTOR_ONE_AND_TWO, [EncodeSignedPower(Power1), EncodeSignedPower(Power2)]);
}

public sealed class SetDualPresetCommand : TachoMotorCommand
{
    public int Preset1 { get; set; }
    public int Preset2 { get; set; }

    protected internal override CommandPayload MakeCommandPayload() =>
        new(PRESET_ENCODER_MOTOR_ONE_AND_TWO, new PayloadBuilder().PutInt32(Preset1).PutInt32(Preset2).GetBytes());
}

public sealed class SetDualSpeedCommand : EndlessSpeedCommand
{
    public int Speed1 { get; set; }
    public int Speed2 { get; set; }

    protected internal override CommandPayload MakeCommandPayload() =>
        new(START_SPEED_MOTOR_ONE_AND_TWO, Parameters(EncodeSignedSpeed(Speed1), EncodeSignedSpeed(Speed2)));
}

public sealed class SetDualSpeedAndDegreesCommand : EndingSpeedCommand
{
    public int Speed1 { get; set; }
    public int Speed2 { get; set; }
    public int Degrees { get; set; }

    protected internal override CommandPayload MakeCommandPayload() => new(
        START_SPEED_FOR_DEGREES_MOTOR_ONE_AND_TWO,
        Parameters(new PayloadBuilder().PutUInt32(EncodeUnsignedDegrees(Degrees)), EncodeSignedSpeed(Speed1), EncodeSignedSpeed(Speed2)));
}

/// <summary>Both motors share the larger of the two speeds.</summary>
public sealed class SetDualSpeedPositionCommand : EndingSpeedCommand
{
    public int Speed1 { get; set; }
    public int Speed2 { get; set; }
    public int Position1 { get; set; }
    public int Position2 { get; set; }

    protected internal override CommandPayload MakeCommandPayload() => new(
        START_SPEED_GOTO_ABSOLUTE_POSITION_MOTOR_ONE_AND_TWO,
        Parameters(new PayloadBuilder().PutInt32(Position1).PutInt32(Position2), EncodeSignedSpeed(Math.Max(Speed1, Speed2))));
}

public sealed class SetDualSpeedAndSecondsCommand : EndingSpeedCommand
{
    public int Speed1 { get; set; }
    public int Speed2 { get; set; }
    public int MilliSeconds { get; set; }

    protected internal override CommandPayload MakeCommandPayload() => new(
        SPEED_FOR_TIME_MOTOR_ONE_AND_TWO,
        Parameters(new PayloadBuilder().PutUInt16(EncodeDuration(MilliSeconds, ushort.MaxValue)), EncodeSignedSpeed(Speed1),
            EncodeSignedSpeed(Speed2)));
}
