using System.Diagnostics.CodeAnalysis;
using App.Toys.Levels;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using DeviceSdk.Hubs;
using Engine.Time;
using Foundation.Logging;

namespace App.Toys;

/// <summary>A connected figure. A new instance is created for each connection.</summary>
public sealed class FigureModel : IFigureModel
{
    private readonly IMoskLogger logger = new MoskLogger<IFigureModel>();
    private readonly Dictionary<Type, object> attributes = [];
    private readonly AbstractDeviceEvents deviceEvents;
    private readonly IDisposable resetSubscription;
    private DeviceFlashingProcess? flashingProcess;
    private GameEngineServiceAccess? gameEngine;
    private FriendshipServiceAccess? friendship;
    private short? friendshipCode;

    /// <summary>The bytes of the code that the figure advertised before it was connected, while its device has the present ones.</summary>
    private (byte, byte)? advertisedCode;

    public FigureModel(IZEKODevice device, FigureConstants constants)
    {
        (Device, FigureConstants) = (device, constants);
        device.OnDeviceStateUpdated += DeviceStateUpdated;
        device.OnDeviceWillDisconnect += RegisterAsDisconnected;
        device.OnDeviceWillSwitchOff += DeviceWillSwitchOff;
        resetSubscription = NavigationEventBus.OnResetProgress.Subscribe(() => Remove<TagId>());
        deviceEvents = new(device);
    }

    public event Action? OnFigureFormedFriendshipWithAnotherFigure;
    public event Action<IZEKODevice>? OnDisconnect;
    public event Action<IFigureModel, FigureEgressEventWrapper>? OnGameEngineEgressEvent;

    public IAbstractDeviceEvents DeviceEvents => deviceEvents;
    public FigureConstants FigureConstants { get; }
    public DateTime ConnectedTime { get; } = Clock.UtcNow;
    public FigureType FigureType => (FigureType)FigureConstants.SystemDeviceNumber;
    public IZEKODevice Device { get; }
    public VersionModel? AssetPackVersion => gameEngine?.AssetPackVersion;
    public VersionModel? GameEngineVersion => gameEngine?.GameEngineVersion;
    public bool IsReporting => gameEngine is { IsReporting: true };

    public DeviceFlashingProcess DeviceFlashingProcess =>
        flashingProcess ?? throw new InvalidOperationException("Device flashing process not started, initiate process first");

    public void InitiateFlashingProcess(bool shouldRestore) => flashingProcess = new(shouldRestore);
    public void EndFlashingProcess() => flashingProcess = null;

    public bool TryGet<T>([MaybeNullWhen(false)] out T value)
    {
        var isThere = attributes.TryGetValue(typeof(T), out var known);
        value = isThere ? (T)known! : default;
        return isThere;
    }

    public void Set<T>(T value) => attributes[typeof(T)] = value!;
    public void Remove<T>() => attributes.Remove(typeof(T));

    public void SetName(string name) => Device.UpdateDeviceName(name);
    public void SetSpeakerVolume(int volume) => (Device as ZEKODevice)?.SetSpeakerVolume((byte)volume);
    public void RequestSpeakerVolume() => (Device as ZEKODevice)?.RequestSpeakerVolume();

    public Promise<FigureVersionComposite> TryActivateGameEngineService()
    {
        if (gameEngine is null)
        {
            gameEngine = new(this);
            gameEngine.OnGameEngineEgressEvent += RaiseEgressEvent;
        }
        return gameEngine.TryActivate();
    }

    public Promise ActivateEventModeOnGameEngine() => WithGameEngine(static engine =>
    {
        engine.ActivateEventMode();
        return engine.RequestOnConnectEvents();
    });

    public Promise RequestOnConnectEvents() => WithGameEngine(static engine => engine.RequestOnConnectEvents());

    public Promise<bool> RequestStartGameMode(GameModeEventData gameMode) =>
        gameEngine?.RequestStartGameMode(gameMode) ?? Promise<bool>.Rejected(NotActivated());
    public void EndCurrentGameMode() => gameEngine?.EndCurrentGameMode();

    public Promise<FriendshipServiceAccess> TryActivateFriendshipService()
    {
        // Stops listening to an earlier attempt.
        LetGoOfFriendship();
        friendship = new();
        friendship.OnFriendshipCodeUpdated += KeepCode;
        friendship.OnFigureFriendConnected += FriendConnected;
        return friendship.TryActivate(Device);
    }

    public Promise<short> GetFriendshipCode() =>
        friendshipCode is { } known
            ? Promise<short>.Resolved(known)
            : friendship?.RequestFriendshipCode() ?? Promise<short>.Rejected(NotActivated());

    public Promise SetFriendshipCode(short code) => friendship?.SetFriendshipCode(code) ?? Promise.Rejected(NotActivated());
    public void MakeFigureAdvertise() => friendship?.Advertise();

    public void Disconnect()
    {
        logger.Info($"Disconnect on figure {Device.DeviceName} was request by App");
        RegisterAsDisconnected(Device);
    }

    private static InvalidOperationException NotActivated() => new("The figure's services are not activated");

    private Promise WithGameEngine(Func<GameEngineServiceAccess, Promise> action)
    {
        try { return gameEngine is null ? Promise.Rejected(NotActivated()) : action(gameEngine); }
        catch (InvalidOperationException error) { return Promise.Rejected(error); }
    }

    private void DeviceStateUpdated(IZEKODevice device, DeviceState old, DeviceState now)
    {
        if (now is DeviceState.DisconnectedAdvertising or DeviceState.DisconnectedNotAdvertising) RegisterAsDisconnected(device);
    }

    private void DeviceWillSwitchOff(IZEKODevice device) => logger.Info($"Figure {device.DeviceName} will switch off");

    private void RegisterAsDisconnected(IZEKODevice device)
    {
        device.OnDeviceWillDisconnect -= RegisterAsDisconnected;
        device.OnDeviceStateUpdated -= DeviceStateUpdated;
        device.OnDeviceWillSwitchOff -= DeviceWillSwitchOff;
        deviceEvents.Dispose();
        resetSubscription.Dispose();
        RestoreAdvertisedCode();
        logger.Info("Registering IFigureModel as disconnected");
        OnDisconnect?.Invoke(device);
        if (gameEngine is not null)
        {
            gameEngine.Deactivate();
            gameEngine.OnGameEngineEgressEvent -= RaiseEgressEvent;
        }
        LetGoOfFriendship();
    }

    private void LetGoOfFriendship()
    {
        if (friendship is null) return;
        friendship.Deactivate();
        friendship.OnFriendshipCodeUpdated -= KeepCode;
        friendship.OnFigureFriendConnected -= FriendConnected;
    }

    private void RaiseEgressEvent(FigureEgressEventWrapper told) => OnGameEngineEgressEvent?.Invoke(this, told);

    /// <summary>A figure that last advertised some time ago may have another friend since, who is known by the device's code.</summary>
    private void KeepCode(short code)
    {
        friendshipCode = code;
        if (Device.ManufactureData is not { } data) return;
        advertisedCode ??= (data.LastNetwork, data.Status);
        (data.LastNetwork, data.Status) = ((byte)code, (byte)(code >> 8));
    }

    /// <summary>The device is only told of what the figure advertises if that has changed.</summary>
    private void RestoreAdvertisedCode()
    {
        if (advertisedCode is { } code && Device.ManufactureData is { } data) (data.LastNetwork, data.Status) = code;
        advertisedCode = null;
    }

    private void FriendConnected(FriendshipServiceAccess.FriendshipSystemType party)
    {
        if (party != FriendshipServiceAccess.FriendshipSystemType.App) OnFigureFormedFriendshipWithAnotherFigure?.Invoke();
    }

    private sealed class AbstractDeviceEvents : IAbstractDeviceEvents, IDisposable
    {
        private readonly IZEKODevice device;

        public AbstractDeviceEvents(IZEKODevice device)
        {
            this.device = device;
            device.OnNameUpdated += NameUpdated;
            device.OnBatteryLevelPercentageUpdated += BatteryLevelUpdated;
            if (device is AbstractZEKODevice speaker) speaker.OnSpeakerOnVolumeUpdated += VolumeUpdated;
        }

        public event Action<IZEKODevice, string>? OnNameUpdated;
        public event Action<IZEKODevice, int>? OnSpeakerOnVolumeUpdated;
        public event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated;

        /// <summary>Does not dispose the device, which is needed for the next connection.</summary>
        public void Dispose()
        {
            device.OnNameUpdated -= NameUpdated;
            device.OnBatteryLevelPercentageUpdated -= BatteryLevelUpdated;
            if (device is AbstractZEKODevice speaker) speaker.OnSpeakerOnVolumeUpdated -= VolumeUpdated;
        }

        private void NameUpdated(IZEKODevice sender, string name) => OnNameUpdated?.Invoke(sender, name);
        private void BatteryLevelUpdated(IZEKODevice sender, int level) => OnBatteryLevelPercentageUpdated?.Invoke(sender, level);
        private void VolumeUpdated(IZEKODevice sender, int volume) => OnSpeakerOnVolumeUpdated?.Invoke(sender, volume);
    }
}
