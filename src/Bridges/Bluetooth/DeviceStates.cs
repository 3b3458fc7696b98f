/*
 * The text protocol parses these by exact name or number.
 */
namespace Bridges.Bluetooth;

public enum DeviceConnectionState
{
    Disconnected = 0,
    Connecting = 1,
    Connected = 2,
}

public enum DeviceVisibilityState
{
    Invisible = 0,
    Visible = 1,
}
