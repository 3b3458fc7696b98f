namespace DeviceSdk.FirmwareUpgrade;

/// <summary>The app's side of image downloads over the air, for one device.</summary>
public interface IOADClient
{
    OADClientState State { get; }

    /// <summary>Whether the device runs its boot loader instead of its firmware.</summary>
    bool IsBootLoader { get; set; }

    /// <summary>The device has answered everything and can take an image.</summary>
    void HandleInterrogationCompleted();
}

public enum OADClientState
{
    Initializing = 0,
    Ready = 3,
}

public sealed class OADClient : IOADClient
{
    public OADClientState State { get; private set; } = OADClientState.Initializing;
    public bool IsBootLoader { get; set; }
    public void HandleInterrogationCompleted() => State = OADClientState.Ready;
}
