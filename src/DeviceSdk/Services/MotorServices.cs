/*
 * Defines the motor services in two families: plain motors, and motors with a tacho, which also
 * offer speed and position. The interfaces let callers ask for what a motor can do, or whether it
 * is single or dual, without naming a class. ZEKOTachoMotorCommon implements all the tacho members
 * once, so the concrete classes add little more than a name and the single or dual interface. No
 * commands are defined here.
 */
using DeviceSdk.Commands;
using DeviceSdk.Devices;

namespace DeviceSdk.Services;

/// <summary>A motor that does not know its position.</summary>
public interface IZEKOMotor : IZEKOMotorBase;

public interface IZEKOTachoMotor : IZEKOMotorBase
{
    int PowerModeNo { get; }
    int SpeedModeNo { get; }
    int PositionModeNo { get; }
    int AbsolutePositionModeNo { get; }

    ZEKOValue? Power { get; }
    ZEKOValue? Speed { get; }
    ZEKOValue? Position { get; }
    ZEKOValue? AbsolutePosition { get; }

    bool IsInternalMotor { get; }
}

public interface IZEKOSingleTachoMotor : IZEKOTachoMotor;

/// <summary>Two motors on one virtual port.</summary>
public interface IZEKODualTachoMotor : IZEKOTachoMotor;

public class ZEKOMotor(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOMotor
{
    public override string ServiceName => "Motor";
    /// <summary>
    /// A plain motor has no position to report, so its default format leaves notifications off. The
    /// dual plain motor inherits this.
    /// </summary>
    public override bool DefaultInputFormatEnableNotifications => false;
}

/// <summary>
/// Two plain motors on one port. Hubs report them as a single motor, so only an app that knows of both makes this service.
/// </summary>
public sealed class ZEKODualMotor(ZEKOService.Builder builder) : ZEKOMotor(builder)
{
    public override string ServiceName => "Dual Plain Motor";
}

public enum MotorWithTachoMode
{
    Power = 0,
    Speed = 1,
    Position = 2,
    AbsolutePosition = 3,
    Unknown = -1,
}

public abstract class ZEKOTachoMotorCommon(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOTachoMotor
{
    /// <summary>
    /// Taken from the command, so that the limit shown to callers and the one used for sending
    /// cannot drift apart.
    /// </summary>
    public const int MaxAllowedPower = TachoMotorCommand.FullPower;

    /// <summary>
    /// The mode numbers are exposed as members so that code holding only the interface can address
    /// a mode without knowing the enum.
    /// </summary>
    public int PowerModeNo => (int)MotorWithTachoMode.Power;
    public int SpeedModeNo => (int)MotorWithTachoMode.Speed;
    public int PositionModeNo => (int)MotorWithTachoMode.Position;
    public int AbsolutePositionModeNo => (int)MotorWithTachoMode.AbsolutePosition;

    /// <summary>
    /// Each of these values is null when the service has none for its mode, so callers must check
    /// before use.
    /// </summary>
    public ZEKOValue? Power => ValueForMode(PowerModeNo);
    public ZEKOValue? Speed => ValueForMode(SpeedModeNo);
    public ZEKOValue? Position => ValueForMode(PositionModeNo);
    public ZEKOValue? AbsolutePosition => ValueForMode(AbsolutePositionModeNo);

    public bool IsInternalMotor => IsInternalService;
}

public abstract class ZEKOMotorWithTacho(ZEKOService.Builder builder) : ZEKOTachoMotorCommon(builder);

public sealed class ZEKOSingleMotorWithTacho(ZEKOService.Builder builder) : ZEKOMotorWithTacho(builder), IZEKOSingleTachoMotor
{
    public override string ServiceName => "Single Motor With Tacho";
}

public sealed class ZEKODualMotorWithTacho(ZEKOService.Builder builder) : ZEKOMotorWithTacho(builder), IZEKODualTachoMotor
{
    public override string ServiceName => "Virtual Motor With Tacho";
}

public abstract class ZEKOMekronMotor(ZEKOService.Builder builder) : ZEKOTachoMotorCommon(builder)
{
    /// <summary>
    /// Gives Unknown when there is no input format. Other numbers are cast unchecked, so a mode 4
    /// comes back as (MotorWithTachoMode)4.
    /// </summary>
    public MotorWithTachoMode MekronMotorMode => (MotorWithTachoMode?)InputFormat?.Mode ?? MotorWithTachoMode.Unknown;
}

public sealed class ZEKOSingleMekronMotor(ZEKOService.Builder builder) : ZEKOMekronMotor(builder), IZEKOSingleTachoMotor
{
    public override string ServiceName => "Mekron Tacho Motor";
}

public sealed class ZEKODualMekronMotor(ZEKOService.Builder builder) : ZEKOMekronMotor(builder), IZEKODualTachoMotor
{
    public override string ServiceName => "Dual Mekron Tacho Motor";
}
