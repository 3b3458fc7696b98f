namespace App.Figures.Connecting;

/// <summary>What the app is doing with figures.</summary>
public enum State
{
    Idling = 0,
    AwaitingPermissions = 1,
    Scanning = 2,
    ConnectingBLE = 3,
    ConnectingServices = 4,
    FlashingDevice = 5,
    CheckingVersions = 6,
    EnsuringDeviceVersions = 7,
    Connecting = 8,
    Active = 9,
}

public interface IConnectionStateManager
{
    State CurrentState { get; }

    /// <summary>While the app waits for them: whether a permission or a feature is missing, at first and at every change.</summary>
    event Action<bool>? OnPermissionsRequired;
}
