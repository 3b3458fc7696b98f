using App.Figures.Updating;
using App.Toys;
using DeviceSdk.Devices;
using Engine.Time;

namespace App.Figures.Connecting;

/// <summary>Finds, connects and updates figures.</summary>
public interface IConnectionStateManager
{
    IEnumerable<IZEKODevice> KnownDevices { get; }
    State CurrentState { get; }

    /// <summary>Starts scanning, until all callers have ended it or a figure is connected.</summary>
    void StartScanning(object caller);
    void SetRosterScreen(IDeviceRosterView deviceRosterView);

    /// <summary>Ends the scan unless another caller needs it, and disconnects a figure that is being connected.</summary>
    void Cancel(object caller);

    /// <summary>Returns false if the app is not scanning.</summary>
    bool ConnectManually(IZEKODevice device);
    void DisconnectAllDevices();
    void DisconnectOtherDevices(IFigureModel figureToKeep);

    /// <summary>
    /// Raised when the figure's services are available; the <see cref="FriendshipManager"/> then decides whether it stays
    /// connected.
    /// </summary>
    event Action<IFigureModel>? OnFigureConnected;
    event Action<FigureType>? OnConnecting;
    event Action<FigureFlashContainer>? OnFlashingRequired;

    /// <summary>
    /// Raised while the app waits for permissions, at first and after every change, with whether a permission or feature is
    /// missing.
    /// </summary>
    event Action<bool>? OnPermissionsRequired;

    /// <summary>Whether the search cannot begin before the user has allowed or switched on something.</summary>
    bool IsAccessMissing { get; }

    /// <summary>Asks for it again, after the user has declined.</summary>
    void AskForAccess();
    event Action? OnConnectionFailed;

    /// <summary>Raised with a promise that reports the progress and the end of the whole transfer.</summary>
    event Action<Promise>? OnFlashingStarted;

    /// <summary>Raised with the new state before the state's actions begin.</summary>
    event Action<State>? OnStateChanged;

    /// <summary>Installs everything on a connected figure again.</summary>
    void RestoreDevice(IFigureModel figureModel);

    /// <summary>
    /// Withdraws the question about a figure's update that the user has left without an answer. The figure can be found again, and the
    /// question is then asked again.
    /// </summary>
    void EndQuestion();

    // The following methods check for a matching figure every two seconds and connect the first one. The returned action ends the search.

    /// <param name="timeoutDuration">The duration in seconds; 0 for no limit.</param>
    /// <param name="onConnecting">Called just before the device is connected.</param>
    Action ConnectToNearestDevice(object caller, double timeoutDuration = 0, Action<IZEKODevice>? onConnecting = null);

    /// <summary>Connects the other figure that advertises the same friendship code as <paramref name="device"/>.</summary>
    /// <param name="code">The device's code, if it may have got another one since it advertised.</param>
    Action ConnectToFriendDevice(double timeoutDuration, IZEKODevice device, Action<IZEKODevice>? onFriendConnecting, short? code = null);
    Action ConnectToDevice(string deviceId, object caller, double timeoutDuration);
}
