namespace App.Figures;

public enum FigureType { Unknown = -1, Pelto = 3, Varno = 4, Lirra = 5 }

/// <summary>What the app knows of a connected figure's device. Figures keep one of each kind.</summary>
public abstract record DeviceAttribute;

/// <param name="BatteryPercentage">Of a full charge.</param>
public sealed record DeviceBatteryLevel(int BatteryPercentage) : DeviceAttribute;

public sealed record DeviceVolumeLevel(int Volume) : DeviceAttribute;

/// <summary>The name under which a figure can be found; it carries the child's sign.</summary>
public sealed record DeviceName(string? Name) : DeviceAttribute;

public sealed record FigureConnectedState(bool IsConnected, FigureType FigureType) : DeviceAttribute
{
    public override string ToString() => IsConnected ? "Connected" : "Disconnected";
}
