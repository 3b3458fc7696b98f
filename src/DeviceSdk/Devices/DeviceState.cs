namespace DeviceSdk.Devices;

public enum DeviceState
{
    DisconnectedAdvertising = 0,
    DisconnectedNotAdvertising = 1,
    Connecting = 2,
    Interrogating = 3,
    InterrogationFinished = 4,
    InterrogationFailed = 5,
}

public enum DeviceDisconnectReason
{
    /// <summary>The app or the device has closed the connection on purpose.</summary>
    Closed = 0,
    ConnectionLost = 1,
    FailedToConnect = 2,
}
