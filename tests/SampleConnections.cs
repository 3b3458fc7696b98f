using App.Figures.Connecting;
using App.Figures.Updating;
using App.Toys;
using DeviceSdk.Devices;
using Engine.Time;

/// <summary>Simulated connections, whose events are raised by callers.</summary>
internal class SampleConnections : IConnectionStateManager
{
    public event Action<IFigureModel>? OnFigureConnected;
    public event Action<FigureType>? OnConnecting;
    public event Action<FigureFlashContainer>? OnFlashingRequired;
    public event Action<bool>? OnPermissionsRequired;
    public event Action? OnConnectionFailed;
    public event Action<Promise>? OnFlashingStarted;
    public event Action<State>? OnStateChanged;

    public State CurrentState { get; set; } = State.AwaitingPermissions;
    public bool IsAccessMissing { get; private set; }
    public IEnumerable<IZEKODevice> KnownDevices => [];

    public void RequirePermissions(bool isMissing = true)
    {
        IsAccessMissing = isMissing;
        OnPermissionsRequired?.Invoke(isMissing);
    }

    public void AskForAccess() => RequirePermissions(IsAccessMissing);
    public void Connected(IFigureModel figure) => OnFigureConnected?.Invoke(figure);
    public void Connecting(FigureType type) => OnConnecting?.Invoke(type);
    public void Fail() => OnConnectionFailed?.Invoke();

    public void RequireFlashing(FigureFlashContainer container)
    {
        CurrentState = State.CheckingVersions;
        OnFlashingRequired?.Invoke(container);
    }

    public void StartFlashing(Promise flashing) => OnFlashingStarted?.Invoke(flashing);

    public void Enter(State state)
    {
        CurrentState = state;
        OnStateChanged?.Invoke(state);
    }

    public virtual void StartScanning(object caller) { }
    public virtual void Cancel(object caller) { }
    public virtual bool ConnectManually(IZEKODevice device) => false;
    public virtual void SetRosterScreen(IDeviceRosterView deviceRosterView) { }
    public virtual void DisconnectAllDevices() { }
    public virtual void DisconnectOtherDevices(IFigureModel figureToKeep) { }
    public virtual void RestoreDevice(IFigureModel figureModel) { }
    public virtual void EndQuestion() { }
    public virtual Action ConnectToNearestDevice(object caller, double timeoutDuration = 0,
        Action<IZEKODevice>? onConnecting = null) => static () => { };
    public virtual Action ConnectToFriendDevice(double timeoutDuration, IZEKODevice device, Action<IZEKODevice>? onFriendConnecting,
        short? code = null) => static () => { };
    public virtual Action ConnectToDevice(string deviceId, object caller, double timeoutDuration) => static () => { };
}
