using App.Counts;
using App.Toys.Levels;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;

namespace App.Toys;

/// <summary>The connected figures, and the events of all of them.</summary>
public interface IFigureModelManager
{
    /// <summary>Raised with the figure's id for what happens in its game mode.</summary>
    event Action<string, FigureEgressEventWrapper>? GameModeEvent;
    EventSubscription<OutfitValue> OutfitSubscription { get; }
    EventSubscription<TagId> TagIdSubscription { get; }
    EventSubscription<GamePlayStateValue> GamePlayStateSubscription { get; }
    EventSubscription<RaceStateValue> RaceStateSubscription { get; }
    EventSubscription<OnCrownChangedValue> OnCrownChangedSubscription { get; }

    /// <summary>The game mode's code as reported by the figures.</summary>
    EventSubscription<int> GameModeSubscription { get; }
    EventSubscription<DeviceBatteryLevel> BatterySubscription { get; }
    EventSubscription<DeviceVolumeLevel> VolumeSubscription { get; }
    EventSubscription<DeviceName> NameSubscription { get; }
    EventSubscription<FigureConnectedState> ConnectedSubscription { get; }

    /// <summary>The connected figures in the order of their connection.</summary>
    IReadOnlyList<IFigureModel> FigureModels { get; }

    /// <summary>The connected figures, the most recently connected one first.</summary>
    IEnumerable<IFigureModel> FigureModelsOrdered { get; }
    bool IsFigureConnected { get; }

    /// <summary>The figure that is in a game mode, or has entered one last; null if none is. Its friend need not be in it.</summary>
    IFigureModel? GameModePlayer { get; }

    /// <summary>The code of the game mode in which a figure is; 0 if it is in none, or not connected.</summary>
    int GameModeOf(string deviceId);

    /// <summary>
    /// Counts the coins that a figure reports before it is added, because it reports them only once. It may have to wait for its friend,
    /// and be disconnected without ever being added.
    /// </summary>
    void Watch(IFigureModel figure);

    /// <summary>Adds a figure. Listeners are notified of the connection after the figure has reported its state.</summary>
    void Add(IFigureModel figure);
    void Remove(string deviceId);
    IZEKODevice? GetDeviceById(string deviceId);
    bool IsDeviceConnected(string deviceId);

    // All of these events provide the figure's id first.

    event Action<string, TagEventDescriptors, int>? OnTagEvent;

    /// <summary>Raised with the coins of levels that were played without the app; once for each connection.</summary>
    event Action<string, int>? OnDisconnectedCoinInLevelPlayCollectionEvent;

    /// <summary>
    /// Raised when a figure begins or ends a level without a change of <see cref="GamePlayStateSubscription"/>: before it is added, or
    /// because it is switched off.
    /// </summary>
    event Action<string, GamePlayStateValue>? OnLevelNoticed;

    /// <summary>
    /// Raised once for each connection, before the first coins, with the totals by kind of the level that the figure is playing.
    /// </summary>
    event Action<string, IReadOnlyDictionary<GameEvent, int>>? OnLevelReported;

    /// <summary>Raised with the elapsed time in tenths of a second.</summary>
    event Action<string, int>? OnElapsedTimeInLevelPlay;

    /// <summary>Raised with the total of this kind since the level began.</summary>
    event Action<string, GameEvent, int>? OnGamePlayCoinEvent;
    event Action<string, GameEvent, int>? OnGameModeCoinEvent;

    /// <summary>Raised with the figure's own score of the level.</summary>
    event Action<string, int>? OnLevelPlayCoinsEarnedEvent;

    /// <summary>Ends the game mode of the <see cref="GameModePlayer"/>, also for a friend that is in the same one.</summary>
    void EndCurrentGameMode();

    /// <summary>
    /// Asks the figure that is in a game mode to change to this one, or else the figure that connected first. Returns whether it accepts.
    /// </summary>
    Promise<bool> TryStartGameMode(GameModeEventData gameMode);

    /// <summary>Makes all figures report their state again.</summary>
    Promise RequestOnConnectEvents();
}

public sealed class FigureModelManager : IFigureModelManager
{
    private readonly IMoskLogger logger = new MoskLogger<IFigureModelManager>();
    private readonly GamePlayEventDataCollection gamePlayEvents;
    private readonly List<IFigureModel> figureModels = [];

    /// <summary>
    /// The coins of figures that have not finished their first report. Only this report may contain coins earned without the app; later
    /// ones only repeat them.
    /// </summary>
    private readonly Dictionary<IFigureModel, List<FigureEgressEventWrapper>> firstReports = [];
    private readonly HashSet<IFigureModel> watched = [];

    /// <summary>The figures in game modes, in the order in which they have entered them.</summary>
    private readonly List<IFigureModel> gameModePlayers = [];

    public FigureModelManager(GamePlayEventDataCollection gamePlayEvents)
    {
        this.gamePlayEvents = gamePlayEvents;
        OutfitSubscription = new(figureModels);
        TagIdSubscription = new(figureModels);
        BatterySubscription = new(figureModels);
        VolumeSubscription = new(figureModels);
        NameSubscription = new(figureModels);
        ConnectedSubscription = new(figureModels);
        GameModeSubscription = new(figureModels);
        GamePlayStateSubscription = new(figureModels);
        RaceStateSubscription = new(figureModels);
        OnCrownChangedSubscription = new(figureModels);
    }

    public event Action<string, FigureEgressEventWrapper>? GameModeEvent;
    public event Action<string, TagEventDescriptors, int>? OnTagEvent;
    public event Action<string, int>? OnDisconnectedCoinInLevelPlayCollectionEvent;
    public event Action<string, GamePlayStateValue>? OnLevelNoticed;
    public event Action<string, IReadOnlyDictionary<GameEvent, int>>? OnLevelReported;
    public event Action<string, int>? OnElapsedTimeInLevelPlay;
    public event Action<string, GameEvent, int>? OnGamePlayCoinEvent;
    public event Action<string, GameEvent, int>? OnGameModeCoinEvent;
    public event Action<string, int>? OnLevelPlayCoinsEarnedEvent;

    public EventSubscription<OutfitValue> OutfitSubscription { get; }
    public EventSubscription<TagId> TagIdSubscription { get; }
    public EventSubscription<GamePlayStateValue> GamePlayStateSubscription { get; }
    public EventSubscription<RaceStateValue> RaceStateSubscription { get; }
    public EventSubscription<OnCrownChangedValue> OnCrownChangedSubscription { get; }
    public EventSubscription<int> GameModeSubscription { get; }
    public EventSubscription<DeviceBatteryLevel> BatterySubscription { get; }
    public EventSubscription<DeviceVolumeLevel> VolumeSubscription { get; }
    public EventSubscription<DeviceName> NameSubscription { get; }
    public EventSubscription<FigureConnectedState> ConnectedSubscription { get; }

    public IReadOnlyList<IFigureModel> FigureModels => figureModels;
    public IEnumerable<IFigureModel> FigureModelsOrdered => figureModels.OrderByDescending(static figure => figure.ConnectedTime);
    public bool IsFigureConnected => figureModels.Count > 0;
    public IFigureModel? GameModePlayer => gameModePlayers.LastOrDefault();

    public void Watch(IFigureModel figure)
    {
        watched.Add(figure);
        firstReports.Add(figure, []);
        figure.OnGameEngineEgressEvent += CountCoins;
        var isSwitchingOff = false;
        figure.Device.OnDeviceWillSwitchOff += NoteGoodbye;
        figure.OnDisconnect += device =>
        {
            device.OnDeviceWillSwitchOff -= NoteGoodbye;
            if (StopWatching(figure)) BreakOffFirstReport(figure);
            if (isSwitchingOff) OnLevelNoticed?.Invoke(device.DeviceID, GamePlayStateValue.FreePlay);
        };

        void NoteGoodbye(IZEKODevice device) => isSwitchingOff = true;
    }

    public void Add(IFigureModel figure)
    {
        if (!StopWatching(figure)) firstReports.Add(figure, []);
        figure.OnGameEngineEgressEvent += UpdateFigureModel;
        figure.DeviceEvents.OnSpeakerOnVolumeUpdated += VolumeUpdated;
        figure.DeviceEvents.OnNameUpdated += NameUpdated;
        figure.DeviceEvents.OnBatteryLevelPercentageUpdated += BatteryUpdated;
        figureModels.Add(figure);
        figure.RequestOnConnectEvents().Catch(error =>
            logger.Warning($"{figure.DeviceID} has not told how it stands: {error.Message}")).Then(() =>
        {
            if (!figureModels.Contains(figure)) return; // disconnected in the meantime
            Update(figure, new FigureConnectedState(true, figure.FigureType));
            Update(figure, new DeviceName(figure.DeviceName), NameSubscription);
            Update(figure, new DeviceBatteryLevel(figure.Device.BatteryLevel), BatterySubscription);
            figure.RequestSpeakerVolume();
        });
    }

    /// <summary>Removes the figure from the list before listeners are notified.</summary>
    public void Remove(string deviceId)
    {
        if (!TryGetFigureModel(deviceId, out var gone))
        {
            logger.Warning($"Figure with deviceID: {deviceId} was not found. Cannot remove it from the figureModels list.");
            return;
        }
        gone.OnGameEngineEgressEvent -= UpdateFigureModel;
        gone.DeviceEvents.OnSpeakerOnVolumeUpdated -= VolumeUpdated;
        gone.DeviceEvents.OnNameUpdated -= NameUpdated;
        gone.DeviceEvents.OnBatteryLevelPercentageUpdated -= BatteryUpdated;
        figureModels.Remove(gone);
        gameModePlayers.Remove(gone);
        BreakOffFirstReport(gone);
        Update(gone, new FigureConnectedState(false, gone.FigureType));
        logger.Debug($"Device with deviceID {deviceId} was removed. Devices left in figureModel list: {figureModels.Count}.");
        AnalyticsEventBus.DeviceDisconnectedEvent.Publish(gone.ForAnalytics());
    }

    public IZEKODevice? GetDeviceById(string deviceId) => TryGetFigureModel(deviceId, out var figure) ? figure.Device : null;
    public bool IsDeviceConnected(string deviceId) => TryGetFigureModel(deviceId, out _);
    public bool IsFigureTypeConnected(FigureType type) => figureModels.Exists(figure => figure.FigureType == type);

    public bool TryGetFigureModel(string deviceId, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out IFigureModel? found) =>
        (found = figureModels.Find(figure => figure.DeviceID == deviceId)) is not null;

    /// <summary>Whether a figure, which may only be watched yet, repeats how it stands because it was asked.</summary>
    public bool IsReporting(string deviceId) =>
        figureModels.Concat(watched).Any(figure => figure.DeviceID == deviceId && figure.IsReporting);

    public int GameModeOf(string deviceId) =>
        TryGetFigureModel(deviceId, out var figure) && figure.TryGet<int>(out var code) ? code : GameModeConstants.NoGameMode;

    public void EndCurrentGameMode()
    {
        if (GameModePlayer is not { } last) return;
        var current = GameModeOf(last.DeviceID);
        foreach (var player in gameModePlayers.FindAll(player => GameModeOf(player.DeviceID) == current)) player.EndCurrentGameMode();
    }

    public Promise<bool> TryStartGameMode(GameModeEventData gameMode) =>
        (GameModePlayer ?? figureModels.FirstOrDefault())?.RequestStartGameMode(gameMode) ?? Promise<bool>.Resolved(false);

    public Promise RequestOnConnectEvents() => Promise.All([.. figureModels.Select(static figure => figure.RequestOnConnectEvents())]);

    private bool StopWatching(IFigureModel figure)
    {
        figure.OnGameEngineEgressEvent -= CountCoins;
        return watched.Remove(figure);
    }

    /// <summary>
    /// Handles the coins of the first report. Coins earned without the app come last in it, but belong to levels before the running one.
    /// </summary>
    private void CloseFirstReport(IFigureModel figure)
    {
        if (!firstReports.Remove(figure, out var report)) return;
        var (earnedAlone, level) = (report.FindAll(IsEarnedAlone), report.FindAll(static happened => !IsEarnedAlone(happened)));
        foreach (var happened in earnedAlone) OnDisconnectedCoinInLevelPlayCollectionEvent?.Invoke(figure.DeviceID, happened.Value);
        var totals = new Dictionary<GameEvent, int>();
        foreach (var happened in level)
            if (KindOf(happened) is { } kind) totals[kind] = happened.Value;
        OnLevelReported?.Invoke(figure.DeviceID, totals);
        foreach (var happened in level) RouteCoins(figure, happened);
    }

    /// <summary>Handles what has arrived of a report whose end is missing, because the figure will not repeat it.</summary>
    private void BreakOffFirstReport(IFigureModel figure)
    {
        if (!firstReports.Remove(figure, out var report)) return;
        foreach (var happened in report)
            if (IsEarnedAlone(happened)) OnDisconnectedCoinInLevelPlayCollectionEvent?.Invoke(figure.DeviceID, happened.Value);
            else RouteCoins(figure, happened);
    }

    private void VolumeUpdated(IZEKODevice device, int volume) => Update(device, new DeviceVolumeLevel(volume), VolumeSubscription);
    private void NameUpdated(IZEKODevice device, string name) => Update(device, new DeviceName(name), NameSubscription);
    private void BatteryUpdated(IZEKODevice device, int percentage) =>
        Update(device, new DeviceBatteryLevel(percentage), BatterySubscription);

    private void Update<T>(IZEKODevice device, T attribute, EventSubscription<T> subscription) where T : DeviceAttribute
    {
        if (TryGetFigureModel(device.DeviceID, out var figure)) Update(figure, attribute, subscription);
    }

    private void Update(IFigureModel figure, FigureConnectedState now)
    {
        logger.Debug($"FigureConnectedState for deviceID {figure.DeviceID} changed to: {(now.IsConnected ? "Connected" : "Disconnected")}");
        Update(figure, now, ConnectedSubscription);
    }

    private static void Update<T>(IFigureModel figure, T value, EventSubscription<T> subscription)
    {
        figure.Set(value);
        subscription.Invoke(figure.DeviceID, value);
    }

    /// <summary>
    /// Handles an event. An unknown event or an error in a listener must not prevent the following events from being handled.
    /// </summary>
    private void UpdateFigureModel(IFigureModel figure, FigureEgressEventWrapper happened)
    {
        try { Route(figure, happened); }
        catch (Exception error)
        {
            logger.Error($"A figure's event went wrong: {happened}", error);
            // Events that the app does not know fail as casts. Else a listener has failed, which is reported even while this log is off.
            if (error is not InvalidCastException) EngineLog.Error(error, this);
        }
    }

    /// <summary>
    /// Handles the events of a figure that is watched, but not added yet. Only those about its levels and coins are used.
    /// </summary>
    private void CountCoins(IFigureModel figure, FigureEgressEventWrapper happened)
    {
        if (happened is { SystemType: EventSystemType.States, Descriptor: (int)StateDescriptor.GamePlayState })
            OnLevelNoticed?.Invoke(figure.DeviceID, happened.GetValueAsEnum<GamePlayStateValue>());
        else if (happened is { SystemType: EventSystemType.RaceModeEgress, Descriptor: (int)RaceModeEgressDescriptor.RaceState }
            && happened.GetValueAsEnum<RaceStateValue>() == RaceStateValue.RaceStarted)
            OnLevelNoticed?.Invoke(figure.DeviceID, GamePlayStateValue.LevelPlay);
        else if (IsAboutCoins(happened) || happened.IsGameEngineReadyEvent) UpdateFigureModel(figure, happened);
    }

    private void Route(IFigureModel figure, FigureEgressEventWrapper happened)
    {
        var id = figure.DeviceID;
        var value = happened.Value;
        if (IsAboutCoins(happened))
        {
            if (firstReports.TryGetValue(figure, out var report))
            {
                if (IsEarnedAlone(happened)) report.RemoveAll(IsEarnedAlone); // a figure that is asked again repeats its total
                report.Add(happened);
            }
            else if (!IsEarnedAlone(happened)) RouteCoins(figure, happened);
            return;
        }
        switch (happened.SystemType)
        {
            case EventSystemType.Commands when happened.Descriptor == (int)EgressCommandDescriptor.TagId:
                Update(figure, happened.GetValueAsEnum<TagId>(), TagIdSubscription);
                break;
            case EventSystemType.Commands when happened.Descriptor == (int)EgressCommandDescriptor.Outfit:
                ChangeOutfit(figure, happened.GetValueAsEnum<OutfitValue>());
                break;
            case EventSystemType.States when happened.Descriptor == (int)StateDescriptor.GamePlayState:
                Update(figure, happened.GetValueAsEnum<GamePlayStateValue>(), GamePlayStateSubscription);
                break;
            case EventSystemType.DisconnectedData when happened.IsGameEngineReadyEvent:
                CloseFirstReport(figure);
                break;
            case EventSystemType.AppGameModeCommonEgress:
                RouteGameMode(figure, (AppGameModeCommonEgressDescriptors)happened.Descriptor, value);
                break;
            case EventSystemType.AppGameModeSpecifics:
                GameModeEvent?.Invoke(id, happened);
                break;
            // These values are not stored, so later subscribers do not get the current state of the crown or the race.
            case EventSystemType.RaceModeEgress when happened.Descriptor == (int)RaceModeEgressDescriptor.OnCrownChange:
                OnCrownChangedSubscription.Invoke(id, happened.GetValueAsEnum<OnCrownChangedValue>());
                break;
            case EventSystemType.RaceModeEgress when happened.Descriptor == (int)RaceModeEgressDescriptor.RaceState:
                RaceStateSubscription.Invoke(id, happened.GetValueAsEnum<RaceStateValue>());
                break;
            case EventSystemType.LevelPlay when happened.Descriptor == (int)LevelPlayDescriptors.LevelPlayCoinScore:
                logger.Info(happened);
                OnLevelPlayCoinsEarnedEvent?.Invoke(id, value);
                break;
            case EventSystemType.TagEvents:
                OnTagEvent?.Invoke(id, happened.GetDescriptorEnum<TagEventDescriptors>(), value);
                break;
            default:
                if (!Enum.IsDefined(happened.SystemType))
                    throw new InvalidCastException($"Figures know no such type of event: {happened.SystemType}");
                break;
        }
    }

    private static bool IsEarnedAlone(FigureEgressEventWrapper happened) =>
        happened is { SystemType: EventSystemType.DisconnectedData, Descriptor: (int)DisconnectedDataDescriptor.LevelPlay };

    private static bool IsOfGameMode(FigureEgressEventWrapper happened) => happened is
    { SystemType: EventSystemType.AppGameModeCommonEgress, Descriptor: (int)AppGameModeCommonEgressDescriptors.Coins };

    private static bool IsAboutCoins(FigureEgressEventWrapper happened) => IsEarnedAlone(happened) || IsOfGameMode(happened)
        || happened.SystemType is EventSystemType.ConnectedCoinCollection or EventSystemType.FriendshipMoment;

    /// <summary>Returns null for an event that only newer figures have.</summary>
    private GameEvent? KindOf(FigureEgressEventWrapper happened) =>
        IsOfGameMode(happened) ? GameEvent.AppGameModeCoins : gamePlayEvents.GetGameEventData(happened.Descriptor)?.GameEvent;

    private void RouteCoins(IFigureModel figure, FigureEgressEventWrapper happened)
    {
        logger.Info(happened);
        if (KindOf(happened) is not { } kind) return;
        (IsOfGameMode(happened) ? OnGameModeCoinEvent : OnGamePlayCoinEvent)?.Invoke(figure.DeviceID, kind, happened.Value);
    }

    private void RouteGameMode(IFigureModel figure, AppGameModeCommonEgressDescriptors descriptor, int value)
    {
        switch (descriptor)
        {
            case AppGameModeCommonEgressDescriptors.Ready or AppGameModeCommonEgressDescriptors.Finish:
                ChangeGameMode(figure, value);
                break;
            case AppGameModeCommonEgressDescriptors.ElapsedTimeInLevelPlay:
                OnElapsedTimeInLevelPlay?.Invoke(figure.DeviceID, value);
                break;
        }
    }

    private void ChangeGameMode(IFigureModel figure, int code)
    {
        // A figure that refuses a mode stays in the one that it is in. It tells its mode again whenever it is asked for everything.
        if ((ushort)code != GameModeConstants.GameModeRequestRejected && code != GameModeOf(figure.DeviceID))
        {
            figure.Set(code);
            gameModePlayers.Remove(figure);
            if (code != GameModeConstants.NoGameMode) gameModePlayers.Add(figure);
        }
        GameModeSubscription.Invoke(figure.DeviceID, code);
    }

    /// <summary>Notifies listeners of a new outfit while the figure still holds the previous one.</summary>
    private void ChangeOutfit(IFigureModel figure, OutfitValue outfit)
    {
        OutfitSubscription.Invoke(figure.DeviceID, outfit);
        figure.Set(outfit);
        logger.Info($"Costume changed on {figure.FigureType}: [{outfit}]");
    }
}

internal sealed class FigureModelManagerInstaller : Installer
{
    public override void InstallBindings() => Bind<FigureModelManager>().ToSelfAndInterfaces().AtOnce();
}
