using App.Toys;
using App.Toys.Levels;
using AssetPacks;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Time;

/// <summary>A figure without a radio: it sends the events that a test tells it to, and accepts every request.</summary>
internal sealed class SampleFigure(FigureType type, string name, OutfitValue outfit = OutfitValue.NoOutfit)
    : IFigureModel, IAbstractDeviceEvents
{
    private readonly Dictionary<Type, object> told = [];

    public event Action? OnFigureFormedFriendshipWithAnotherFigure;
    public event Action<IZEKODevice>? OnDisconnect;
    public event Action<IFigureModel, FigureEgressEventWrapper>? OnGameEngineEgressEvent;
    public event Action<IZEKODevice, string>? OnNameUpdated;
    public event Action<IZEKODevice, int>? OnSpeakerOnVolumeUpdated;
    public event Action<IZEKODevice, int>? OnBatteryLevelPercentageUpdated;

    public FigureType FigureType => type;
    public FigureConstants FigureConstants => FigureConstants.GetFigureConstants((int)type);
    public DateTime ConnectedTime { get; init; } = Clock.UtcNow;
    public ZEKODeviceStub Stub { get; } = new(name, name, 80);
    public IZEKODevice Device => Stub;
    public IAbstractDeviceEvents DeviceEvents => this;
    public DeviceFlashingProcess DeviceFlashingProcess { get; private set; } = new(shouldRestore: false);
    public VersionModel? AssetPackVersion { get; init; }
    public VersionModel? GameEngineVersion { get; init; }
    public bool IsReporting { get; private set; }
    public short FriendshipCode { get; set; } = FriendshipServiceAccess.NoFriendshipCode;

    /// <summary>The events that the figure repeats, before the end mark, whenever its state is requested.</summary>
    public List<FigureEgressEventWrapper> State { get; } = outfit == OutfitValue.NoOutfit ? [] : [Wears(outfit)];

    public void Tell(FigureEgressEventWrapper happened) => OnGameEngineEgressEvent?.Invoke(this, happened);
    public void Tell(EventSystemType type, int descriptor, int value) => Tell(new(type, descriptor, value));
    public void PutOn(OutfitValue costume) => Tell(Wears(costume));
    public void MeetAnother() => OnFigureFormedFriendshipWithAnotherFigure?.Invoke();
    public void ChangeBattery(int percentage) => OnBatteryLevelPercentageUpdated?.Invoke(Device, Stub.BatteryLevel = percentage);

    public void Disconnect() => OnDisconnect?.Invoke(Device);
    public void InitiateFlashingProcess(bool shouldRestore) => DeviceFlashingProcess = new(shouldRestore);
    public void EndFlashingProcess() => DeviceFlashingProcess = new(shouldRestore: false);
    public void Set<T>(T value) => told[typeof(T)] = value!;

    public bool TryGet<T>(out T value)
    {
        value = told.TryGetValue(typeof(T), out var known) ? (T)known : default!;
        return known is not null;
    }

    public Promise RequestOnConnectEvents()
    {
        IsReporting = true;
        State.ForEach(Tell);
        Tell(EventSystemType.DisconnectedData, (int)DisconnectedDataDescriptor.MinutesStartedInOfflineSession, 0);
        IsReporting = false;
        return Promise.Resolved();
    }

    public Promise ActivateEventModeOnGameEngine() => RequestOnConnectEvents();
    public void RequestSpeakerVolume() => OnSpeakerOnVolumeUpdated?.Invoke(Device, 50);
    public void SetSpeakerVolume(int volume) => OnSpeakerOnVolumeUpdated?.Invoke(Device, volume);

    public void SetName(string name)
    {
        Stub.DeviceName = name;
        OnNameUpdated?.Invoke(Device, name);
    }

    /// <summary>Makes the figure answer later; usually in the next frame.</summary>
    public Action<Action> Postpone { get; set; } = Loop.Post;

    /// <summary>Answers a moment later, before the event about the change is sent.</summary>
    public Promise<bool> RequestStartGameMode(GameModeEventData gameMode)
    {
        var answer = new Promise<bool>();
        Postpone(() =>
        {
            answer.Resolve(true);
            Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Ready, gameMode.GameModeRequestHex);
        });
        return answer;
    }

    public void EndCurrentGameMode() => Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Finish, 0);

    public Promise<FigureVersionComposite> TryActivateGameEngineService() =>
        Promise<FigureVersionComposite>.Rejected(new NotSupportedException("It has no services."));
    public Promise<FriendshipServiceAccess> TryActivateFriendshipService() =>
        Promise<FriendshipServiceAccess>.Rejected(new NotSupportedException("It has no services."));
    public Promise<short> GetFriendshipCode() => Promise<short>.Resolved(FriendshipCode);

    public Promise SetFriendshipCode(short code)
    {
        FriendshipCode = code;
        return Promise.Resolved();
    }

    public void MakeFigureAdvertise()
    {
    }

    private static FigureEgressEventWrapper Wears(OutfitValue costume) =>
        new(EventSystemType.Commands, (int)EgressCommandDescriptor.Outfit, (int)costume);
}
