using DeviceSdk.Commands;

namespace DeviceSdk.Devices;

public interface IZEKOMotorBase : IZEKOService
{
    // These methods only make the command; the caller has to send it.
    SetPowerCommand SetPowerCommand(int power) => new() { Power = power };
    BrakeCommand BrakeCommand() => new();
    DriftCommand DriftCommand() => new();
}
