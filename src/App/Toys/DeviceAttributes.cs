namespace App.Toys;

public enum FigureType { Unknown = -1, Pelto = 3, Varno = 4, Lirra = 5 }

/// <summary>An attribute of a connected figure's device. A figure keeps one value of each type.</summary>
public abstract record DeviceAttribute;

/// <param name="BatteryPercentage">The percentage of a full charge.</param>
public sealed record DeviceBatteryLevel(int BatteryPercentage) : DeviceAttribute;

public sealed record DeviceVolumeLevel(int Volume) : DeviceAttribute;

/// <summary>The name that the figure advertises; it contains the sign that the child has chosen.</summary>
public sealed record DeviceName(string? Name) : DeviceAttribute;

public sealed record FigureConnectedState(bool IsConnected, FigureType FigureType) : DeviceAttribute
{
    public override string ToString() => IsConnected ? "Connected" : "Disconnected";
}
