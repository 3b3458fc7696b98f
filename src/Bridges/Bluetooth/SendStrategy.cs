namespace Bridges.Bluetooth;

/// <summary>How the writes of a connection are acknowledged.</summary>
public enum SendStrategy
{
    NoAck = 0,
    SoftAck = 1,
    HardAck = 2,
}

[Flags]
public enum SendFlags
{
    None = 0,
    NonReplaceable = 1,
    NonOvertaking = 2,
}
