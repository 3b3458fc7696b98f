using DeviceSdk.Services.Commands;

namespace DeviceSdk.Services;

public interface IZEKOMotorBase : IZEKOService
{
    // These make the command; it still has to be sent.
    SetPowerCommand SetPowerCommand(int power) => new() { Power = power };
    BrakeCommand BrakeCommand() => new();
    DriftCommand DriftCommand() => new();
}

/// <summary>A motor that does not know where it stands.</summary>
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

public sealed class ZEKOMotor(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOMotor
{
    public override string ServiceName => "Motor";
    public override bool DefaultInputFormatEnableNotifications => false;
}

public abstract class ZEKOTachoMotorCommon(ZEKOService.Builder builder) : ZEKOService(builder), IZEKOTachoMotor
{
    public int PowerModeNo => 0;
    public int SpeedModeNo => 1;
    public int PositionModeNo => 2;
    public int AbsolutePositionModeNo => 3;

    public ZEKOValue? Power => ValueForMode(PowerModeNo);
    public ZEKOValue? Speed => ValueForMode(SpeedModeNo);
    public ZEKOValue? Position => ValueForMode(PositionModeNo);
    public ZEKOValue? AbsolutePosition => ValueForMode(AbsolutePositionModeNo);

    public bool IsInternalMotor => IsInternalService;
}

public sealed class ZEKOSingleMotorWithTacho(ZEKOService.Builder builder) : ZEKOTachoMotorCommon(builder), IZEKOSingleTachoMotor
{
    public override string ServiceName => "Single Motor With Tacho";
}

public sealed class ZEKODualMotorWithTacho(ZEKOService.Builder builder) : ZEKOTachoMotorCommon(builder), IZEKODualTachoMotor
{
    public override string ServiceName => "Virtual Motor With Tacho";
}

public sealed class ZEKOSingleMekronMotor(ZEKOService.Builder builder) : ZEKOTachoMotorCommon(builder), IZEKOSingleTachoMotor
{
    public override string ServiceName => "Mekron Tacho Motor";
}

public sealed class ZEKODualMekronMotor(ZEKOService.Builder builder) : ZEKOTachoMotorCommon(builder), IZEKODualTachoMotor
{
    public override string ServiceName => "Dual Mekron Tacho Motor";
}
