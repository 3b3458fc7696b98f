using App.Data.UserData;
using App.Figures.Access;
using App.Figures.Updating;
using App.Toys;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Figures.Connecting;

public sealed class ConnectionStateManager : IConnectionStateManager
{
    private const double SecondsBetweenLooks = 2;

    private readonly IMoskLogger logger = new MoskLogger<ConnectionStateManager>();
    private readonly StateHandler states = new();
    private readonly IConnectionHandler connectionHandler;
    private readonly SearchingStates searching;

    /// <summary>All who need the scan. A connection ends it for all; whoever still needs it then starts it again.</summary>
    private readonly HashSet<object> scanCallers = [];

    public ConnectionStateManager(IAccessHandler accessHandler, FigureFlashConfig figureFlashConfig, IConnectionHandler connectionHandler,
        IZEKODeviceManager deviceManager, FigureRoom figures)
    {
        this.connectionHandler = connectionHandler;
        states.OnStateChanged += state =>
        {
            if (state == State.Idling) scanCallers.Clear();
            OnStateChanged?.Invoke(state);
        };
        connectionHandler.OnConnecting += type => OnConnecting?.Invoke(type);
        searching = new(states, accessHandler, connectionHandler, isMissing => OnPermissionsRequired?.Invoke(isMissing));
        _ = new ConnectingStates(states, connectionHandler, ConnectionFailed, figure => OnFigureConnected?.Invoke(figure));
        _ = new VersionStates(states, figureFlashConfig, figures, ConnectionFailed, container => OnFlashingRequired?.Invoke(container));
        _ = new FlashingState(states, this, deviceManager, figures, flashing => OnFlashingStarted?.Invoke(flashing));
        // A mode that was detected wrongly must not be kept for the next run.
        connectionHandler.ClearPersistedModeInformationCache();
    }

    public event Action<IFigureModel>? OnFigureConnected;
    public event Action<FigureType>? OnConnecting;
    public event Action<FigureFlashContainer>? OnFlashingRequired;
    public event Action<bool>? OnPermissionsRequired;
    public event Action? OnConnectionFailed;
    public event Action<Promise>? OnFlashingStarted;
    public event Action<State>? OnStateChanged;

    public IEnumerable<IZEKODevice> KnownDevices => connectionHandler.KnownDevices;
    public State CurrentState => states.CurrentState;
    public bool IsAccessMissing => searching.IsAccessMissing;

    public void StartScanning(object caller)
    {
        scanCallers.Add(caller);
        states.StartScanning();
    }

    public void AskForAccess()
    {
        if (IsAccessMissing) OnPermissionsRequired?.Invoke(true);
    }

    public void SetRosterScreen(IDeviceRosterView deviceRosterView) => searching.RosterView = deviceRosterView;

    public void Cancel(object caller)
    {
        if (scanCallers.Remove(caller) && scanCallers.Count == 0) states.TryFire(Command.Cancel);
    }

    public bool ConnectManually(IZEKODevice device) => states.Connect(device);

    public void DisconnectAllDevices()
    {
        connectionHandler.DisconnectAllDevices();
        states.TryFire(Command.Cancel);
    }

    public void DisconnectOtherDevices(IFigureModel figureToKeep) => connectionHandler.DisconnectOtherDevices(figureToKeep);

    public void RestoreDevice(IFigureModel figureModel)
    {
        if (states.IsIn(State.Connecting)) states.TryFire(Command.Cancel); // another figure is just being connected
        states.TryFire(Command.RestoreDevice, figureModel);
    }

    public void EndQuestion()
    {
        if (CurrentState == State.CheckingVersions) states.TryFire(Command.CancelRestore);
    }

    public Action ConnectToNearestDevice(object caller, double timeoutDuration = 0, Action<IZEKODevice>? onConnecting = null) =>
        Search(caller, timeoutDuration, connectionHandler.GetNearestDevice, onConnecting);

    public Action ConnectToFriendDevice(double timeoutDuration, IZEKODevice device, Action<IZEKODevice>? onFriendConnecting,
        short? code = null) => Search(device, timeoutDuration, () => FindFriend(device, code ?? device.FriendshipCode), onFriendConnecting);

    public Action ConnectToDevice(string deviceId, object caller, double timeoutDuration) => Search(caller, timeoutDuration, () =>
        KnownDevices.FirstOrDefault(device => device.DeviceID == deviceId && device.State == DeviceState.DisconnectedAdvertising), null);

    private IZEKODevice? FindFriend(IZEKODevice device, short code) => KnownDevices.FirstOrDefault(other =>
        other.State == DeviceState.DisconnectedAdvertising && other.HasFriend() && other.FriendshipCode == code
            && other.DeviceID != device.DeviceID);

    private void ConnectionFailed()
    {
        logger.Warning("Connection failed.");
        OnConnectionFailed?.Invoke();
    }

    private Action Search(object caller, double timeoutDuration, Func<IZEKODevice?> find, Action<IZEKODevice>? onConnecting)
    {
        var isOver = false;
        StartScanning(caller);
        new PromiseLoop<IZEKODevice>(Look).Start(out var cancelLoop)
            .Then(device => ConnectManually(device))
            .Catch(error => logger.Debug($"The search is over: {error.Message}"));
        if (timeoutDuration > 0) PromiseTimerAccessor.WaitFor(timeoutDuration).Then(End);
        return End;

        Promise<IZEKODevice> Look() => PromiseTimerAccessor.WaitFor(SecondsBetweenLooks).Then(() =>
        {
            // A figure was being connected when this search began, or the scan was ended for another one.
            if (!isOver && CurrentState == State.Idling) StartScanning(caller);
            // If a figure is found before the app is scanning again, it is connected at the next check.
            var device = isOver || CurrentState != State.Scanning ? null : find();
            if (device is null) throw new InvalidOperationException("No device found");
            isOver = true;
            onConnecting?.Invoke(device);
            return device;
        });

        void End()
        {
            if (isOver) return;
            isOver = true;
            cancelLoop();
            if (CurrentState is State.Scanning or State.AwaitingPermissions) Cancel(caller);
            else scanCallers.Remove(caller); // a figure that is being connected now was not found by this search
        }
    }
}

internal sealed class ConnectionStateManagerInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<FigureFlashConfig>();
        Bind<IZEKODeviceManager>().From(static _ => ZEKODeviceManager.Instance ?? ZEKODeviceManager.Initialize());
        Bind<ConnectionHandler>().ToInterfaces();
        Bind<ConnectionStateManager>().ToInterfaces();
        // These must be created first, so that they receive the events for figures that need an update or are connected.
        Bind<DeviceFlashStepProvider>().AtOnce();
        Bind<DeviceFlashManager>().ToInterfaces().AtOnce();
        Bind<KnownFriends>();
        Bind<FriendshipManager>().AtOnce();
    }
}
