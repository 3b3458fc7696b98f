using DeviceSdk.Messages;
using static DeviceSdk.Messages.PortOutputCommandSubCommandTypeEnum;

namespace DeviceSdk.Commands;

/// <summary>What a motor does at the end of a run.</summary>
public enum MotorWithTachoEndState
{
    Drifting = 0,
    Holding = 126,
    Braking = 127,
}

/// <summary>Which of its profiles a run uses: the one for speeding up, the one for slowing down.</summary>
public enum MotorWithTachoProfileConfiguration
{
    None = 0,
    Start = 1,
    End = 2,
    Both = 3,
}

public interface ITachoMotorCommandWithMaxPower
{
    void SetMaxPower(int maxPower);
}

public interface ITachoMotorCommandWithProfileConfig
{
    void SetProfileConfiguration(MotorWithTachoProfileConfiguration profileConfig);
}

public interface ITachoMotorCommandWithEndState
{
    void SetEndState(MotorWithTachoEndState endState);
}

/// <summary>For every motor.</summary>
public abstract class MotorCommand : ZEKOServiceCommand
{
    public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.AllMotors;
}

/// <summary>−100 to 100; the sign is the direction.</summary>
public sealed class SetPowerCommand : MotorCommand
{
    public int Power { get; set; }
    protected internal override CommandPayload MakeCommandPayload() => WriteMode(0, EncodeSignedPower(Power));
}

public sealed class BrakeCommand : MotorCommand
{
    protected internal override CommandPayload MakeCommandPayload() => WriteMode(0, MOTOR_POWER_BRAKE);
}

public sealed class DriftCommand : MotorCommand
{
    protected internal override CommandPayload MakeCommandPayload() => WriteMode(0, MOTOR_POWER_DRIFT);
}

/// <summary>For motors that know their speed and position.</summary>
public abstract class TachoMotorCommand : MotorCommand
{
    internal const int FullPower = 100;

    public override IReadOnlyCollection<IOType> SupportedIOTypes => IOTypes.TachoMotors;
}

/// <summary>Gives the present position a number.</summary>
public sealed class PresetEncoderCommand : TachoMotorCommand
{
    public int Preset { get; set; }
    protected internal override CommandPayload MakeCommandPayload() => WriteMode(2, new PayloadBuilder().PutInt32(Preset).GetBytes());
}

public abstract class ProfileDurationCommand : TachoMotorCommand
{
    private const ushort LongestDuration = 10000;

    /// <summary>Milliseconds from standstill to full speed, or back.</summary>
    public int Duration { get; set; }
    public int ProfileNo { get; set; }

    protected byte[] Parameters =>
        new PayloadBuilder().PutUInt16(EncodeDuration(Duration, LongestDuration)).Put((byte)ProfileNo).GetBytes();
}

public sealed class SetAccProfileDurationCommand : ProfileDurationCommand
{
    protected internal override CommandPayload MakeCommandPayload() => new(SET_ACC_TIME, Parameters);
}

public sealed class SetDecProfileDurationCommand : ProfileDurationCommand
{
    protected internal override CommandPayload MakeCommandPayload() => new(SET_DEC_TIME, Parameters);
}

/// <summary>Stays where it is, with at most that power.</summary>
public sealed class HoldCommand : TachoMotorCommand, ITachoMotorCommandWithMaxPower
{
    public int MaxPower { get; set; } = FullPower;
    public void SetMaxPower(int maxPower) => MaxPower = maxPower;
    protected internal override CommandPayload MakeCommandPayload() => new(START_SPEED, [0, EncodePower(MaxPower), 0]);
}

/// <summary>A run at a steady speed.</summary>
public abstract class SpeedCommand : TachoMotorCommand, ITachoMotorCommandWithMaxPower, ITachoMotorCommandWithProfileConfig
{
    public int MaxPower { get; set; } = FullPower;
    public MotorWithTachoProfileConfiguration ProfileConfig { get; set; }

    public void SetMaxPower(int maxPower) => MaxPower = maxPower;
    public void SetProfileConfiguration(MotorWithTachoProfileConfiguration profileConfig) => ProfileConfig = profileConfig;
}

public abstract class EndlessSpeedCommand : SpeedCommand
{
    protected byte[] Parameters(params ReadOnlySpan<byte> speeds) => [.. speeds, EncodePower(MaxPower), EncodeProfileConfig(ProfileConfig)];
}

/// <summary>A run that ends by itself, after an angle or a time or at a position.</summary>
public abstract class EndingSpeedCommand : SpeedCommand, ITachoMotorCommandWithEndState
{
    public MotorWithTachoEndState EndState { get; set; } = MotorWithTachoEndState.Braking;
    public void SetEndState(MotorWithTachoEndState endState) => EndState = endState;

    protected byte[] Parameters(PayloadBuilder target, params ReadOnlySpan<byte> speeds) =>
        [.. target.GetBytes(), .. speeds, EncodePower(MaxPower), EncodeEndState(EndState), EncodeProfileConfig(ProfileConfig)];
}

public sealed class SetSpeedCommand : EndlessSpeedCommand
{
    public int Speed { get; set; }
    protected internal override CommandPayload MakeCommandPayload() => new(START_SPEED, Parameters(EncodeSignedSpeed(Speed)));
}

public sealed class SetSpeedDegreesCommand : EndingSpeedCommand
{
    public int Speed { get; set; }
    public int Degrees { get; set; }

    protected internal override CommandPayload MakeCommandPayload() =>
        new(START_SPEED_FOR_DEGREES, Parameters(new PayloadBuilder().PutInt32(Degrees), EncodeSignedSpeed(Speed)));
}

public sealed class SetSpeedPositionCommand : EndingSpeedCommand
{
    public int Speed { get; set; }
    public int Position { get; set; }

    protected internal override CommandPayload MakeCommandPayload() =>
        new(START_SPEED_GOTO_ABSOLUTE_POSITION, Parameters(new PayloadBuilder().PutInt32(Position), EncodeSignedSpeed(Speed)));
}

public sealed class SetSpeedMilliSecondsCommand : EndingSpeedCommand
{
    public int Speed { get; set; }
    public int MilliSeconds { get; set; }

    protected internal override CommandPayload MakeCommandPayload() =>
        new(SPEED_FOR_TIME, Parameters(new PayloadBuilder().PutUInt16(EncodeDuration(MilliSeconds, ushort.MaxValue)),
            EncodeSignedSpeed(Speed)));
}
