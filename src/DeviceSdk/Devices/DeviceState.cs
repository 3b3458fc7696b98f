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
    /// <summary>The app or the device asked for it.</summary>
    Closed = 0,
    ConnectionLost = 1,
    FailedToConnect = 2,
}
