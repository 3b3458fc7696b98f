using App.Figures.Updating;
using DeviceSdk.Devices;
using Engine.Time;

namespace App.Figures.Connecting;

/// <summary>All that the app does to find figures, to connect them and to bring them up to date.</summary>
public interface IConnectionStateManager
{
    IEnumerable<IZEKODevice> KnownDevices { get; }
    State CurrentState { get; }

    /// <summary>The caller can end the search, as long as nobody else has asked for it since.</summary>
    void StartScanning(object caller);
    void SetRosterScreen(IDeviceRosterView deviceRosterView);

    /// <summary>Disconnects a figure that is on its way.</summary>
    void Cancel(object caller);

    /// <summary>False unless the app is searching.</summary>
    bool ConnectManually(IZEKODevice device);
    void DisconnectAllDevices();
    void DisconnectOtherDevices(IFigureModel figureToKeep);

    /// <summary>Its services are up; whether it may stay is for the friendship manager to say.</summary>
    event Action<IFigureModel>? OnFigureConnected;
    event Action<FigureType>? OnConnecting;
    event Action<FigureFlashContainer>? OnFlashingRequired;

    /// <summary>While the app waits for them: whether a permission or a feature is missing, at first and at every change.</summary>
    event Action<bool>? OnPermissionsRequired;
    event Action? OnConnectionFailed;

    /// <summary>With the progress and the end of the whole transfer.</summary>
    event Action<Promise>? OnFlashingStarted;

    /// <summary>With the new state, before it does anything.</summary>
    event Action<State>? OnStateChanged;

    /// <summary>Puts everything on a connected figure anew.</summary>
    void RestoreDevice(IFigureModel figureModel);

    // These look every two seconds, and connect the first figure that fits. The answer ends the search.

    /// <param name="timeoutDuration">In seconds; 0 for none.</param>
    Action ConnectToNearestDevice(object caller, double timeoutDuration = 0);

    /// <summary>The other one with the friendship code that this device advertises.</summary>
    Action ConnectToFriendDevice(double timeoutDuration, IZEKODevice device, Action<IZEKODevice>? onFriendConnecting);
    Action ConnectToDevice(string deviceId, object caller, double timeoutDuration);
}
