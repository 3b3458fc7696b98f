using App.Audio;
using App.Counts;
using App.Data.UserCreations;
using App.Data.UserData;
using App.Toys;
using App.Toys.Levels;
using DeviceSdk.Figures;
using Engine.Time;
using Foundation.Logging;

namespace App.Play;

/// <summary>Counts the score of a level, from its start until the coins are added to the user's total.</summary>
public interface IGameController
{
    /// <summary>Called when a figure has reported the same score twice, which means that it has counted all coins.</summary>
    Action? OnAllCoinsCollected { get; set; }

    void StartLevelPlay();
    void EndLevelPlay();
    bool IsInLevelPlay { get; }

    /// <summary>The events of the current or the last level; null before the first one.</summary>
    LevelPlayGameEventCollection? LevelPlayGameEventCollection { get; }

    /// <summary>
    /// Where the level that is shown, or was shown last, leads. The launcher says so when it opens the level; as soon as that is over, this
    /// names its creation.
    /// </summary>
    PlayLoopContext Context { get; set; }
    void IgnoreLevelPlayEvents();
    IReadOnlyList<CustomBlockSetting> LastLevelCustomBlockSettings { get; }

    /// <summary>The figures that have begun the running level. A friend may play another one, or still celebrate the last.</summary>
    List<FigureLevelPlayEventCollection> Players { get; }

    /// <summary>
    /// Whether no <see cref="Players">player</see> is connected any more that still plays. Nothing ends the level unless one comes back.
    /// </summary>
    bool IsLost { get; }

    /// <summary>A connected figure whose level the app has not shown, because it began when no screen allowed it; null if none.</summary>
    IFigureModel? UnseenPlayer { get; }
    bool IsRacing(string deviceId);

    /// <summary>The coins that figures earned without the app. They are added to the total at the end of the next level.</summary>
    int DisconnectedPlayCoins { get; }

    /// <summary>The figure that wears the crown; null if nobody leads, or only one figure plays.</summary>
    string? Crowned { get; }

    /// <summary>Whether the last race is the best one. It can still become so while a figure is in it.</summary>
    bool IsBestRace { get; }
}

public sealed class GameController : IGameController, IDisposable
{
    private const int Blocks = 4; // indexed by the number of their event, which starts at 1
    private const float SecondsInATick = 0.1f;

    /// <summary>More than a level lasts, even if each block adds time to it.</summary>
    private const double LongestLevel = 300;

    private readonly IMoskLogger logger = new MoskLogger<GameController>();
    private readonly IGameModel gameModel;
    private readonly CreationRoom creations;
    private readonly FigureModelManager figureModelManager;
    private readonly CustomBlockSetting[] customizableBlockSettings = [.. Enumerable.Repeat(CustomBlockSetting.NotSet, Blocks)];
    private readonly LevelRoom levels;
    private readonly RaceRoom races;
    private readonly OwnerRoom owners;

    /// <summary>What each figure plays, or has played last.</summary>
    private readonly Dictionary<string, FigurePlay> plays = [];
    private RaceResult? lastRace;
    private LevelCreation? creation;

    public GameController(IGameModel gameModel, CreationRoom creations, FigureModelManager figureModelManager, LevelRoom levels,
        CoinRoom coins, RaceRoom races, OwnerRoom owners)
    {
        (this.gameModel, this.creations, this.figureModelManager) = (gameModel, creations, figureModelManager);
        (this.levels, this.races, this.owners) = (levels, races, owners);
        coins.AddToTotalCoinCount(levels.CoinsOfLevel); // from a level that was not ended before the program was killed
        levels.EndLevel();
        figureModelManager.OnGamePlayCoinEvent += AddConnectedLevelPlayCoins;
        figureModelManager.OnGameModeCoinEvent += AddConnectedLevelPlayCoins;
        figureModelManager.OnLevelPlayCoinsEarnedEvent += AddLevelPlayEarnedCoins;
        figureModelManager.OnDisconnectedCoinInLevelPlayCollectionEvent += AddDisconnectedPlayCoinsInLevelPlay;
        figureModelManager.OnElapsedTimeInLevelPlay += SetElapsedTimeInLevelPlay;
        figureModelManager.OnTagEvent += OnTagEvent;
        figureModelManager.GamePlayStateSubscription.Change += OnGamePlayStateChanged;
        figureModelManager.OnLevelNoticed += OnGamePlayStateChanged;
        figureModelManager.OnLevelReported += RecogniseLevel;
        figureModelManager.RaceStateSubscription.Change += OnRaceStateChanged;
        figureModelManager.OnCrownChangedSubscription.Change += OnCrownChanged;
        figureModelManager.GameModeEvent += OnGameModeEvent;
        figureModelManager.GameModeSubscription.Change += OnGameModeChanged;
        figureModelManager.ConnectedSubscription.Change += OnConnectedChanged;
    }

    /// <summary>Raised with the figure's id and the number of new coins.</summary>
    public event Action<string, GameEvent, int>? NewCoinEvent;

    public Action? OnAllCoinsCollected { get; set; }
    public bool IsInLevelPlay { get; private set; }
    public LevelPlayGameEventCollection? LevelPlayGameEventCollection { get; private set; }
    public PlayLoopContext Context { get; set; }
    public IReadOnlyList<CustomBlockSetting> LastLevelCustomBlockSettings { get; private set; } =
        [CustomBlockSetting.NotSet, CustomBlockSetting.NotSet, CustomBlockSetting.NotSet];
    public List<FigureLevelPlayEventCollection> Players =>
        IsInLevelPlay ? LevelPlayGameEventCollection!.FigureLevelPlayEvents.FindAll(static figure => figure.HasBegun) : [];
    public bool IsLost => LevelPlayGameEventCollection is { End: null } && Players is [_, ..] players && !players.Exists(player =>
        PlayOf(player.DeviceId!).Stage != PlayStage.Ended && figureModelManager.IsDeviceConnected(player.DeviceId!));
    public IFigureModel? UnseenPlayer =>
        figureModelManager.FigureModels.FirstOrDefault(figure => PlayOf(figure.DeviceID) is { IsGoingOn: true, ShownIn: null });
    public int DisconnectedPlayCoins => levels.CoinsEarnedAlone;
    public string? Crowned { get; private set; }
    public bool IsBestRace => lastRace is { IsBest: true };
    public int ConnectedPlayCoins { get; private set; }

    public bool IsRacing(string deviceId) => PlayOf(deviceId).IsRacing;

    /// <summary>
    /// The game mode in which a figure plays its level; 0 for none. A figure can enter a mode during a level, or leave it and come back to
    /// it; that counts for its next one.
    /// </summary>
    public int GameModePlayedBy(string deviceId)
    {
        var now = figureModelManager.GameModeOf(deviceId);
        return (PlayOf(deviceId).GameMode ?? now) == now ? now : GameModeConstants.NoGameMode;
    }

    /// <summary>Ends the current level, because nothing else would end it afterwards.</summary>
    public void Dispose() => EndLevelPlay();

    public void StartLevelPlay()
    {
        logger.Debug("Starting level play.");
        FeedbackEventBus.OnBeginLevelPlay.Publish();
        var players = FindPlayers();
        if (IsInLevelPlay) levels.CountLevelAgain(); // the second figure of a race has started
        LevelPlayGameEventCollection = new(GameModeConstants.NoGameMode,
            [.. figureModelManager.FigureModelsOrdered.Select(figure => new FigureLevelPlayEventCollection(figure)
            {
                CountedBefore = levels.ToldOfLevel(figure.DeviceID), HasBegun = players.Contains(figure.DeviceID),
            })]);
        foreach (var player in players)
        {
            var play = PlayOf(player);
            play.GameMode = LevelPlayGameEventCollection.GetFigureEventCollection(player)!.GameMode = GameModePlayedBy(player);
            play.ShownIn = LevelPlayGameEventCollection;
        }
        IsInLevelPlay = true;
    }

    public void IgnoreLevelPlayEvents()
    {
        if (LevelPlayGameEventCollection is not { } level) return;
        NoteLeader(); // it may have led before the app has shown the level
        level.IgnoreEvents = true;
    }

    public void EndLevelPlay()
    {
        if (!IsInLevelPlay) return;
        logger.Debug("Ending Level Play.");
        LevelPlayGameEventCollection!.ReconcileCoinScores();
        if (creation?.Level == LevelPlayGameEventCollection) creation.Save();
        ConnectedPlayCoins += LevelPlayGameEventCollection.TotalCoins;
        SavePlayedLevel();
        IsInLevelPlay = false;
    }

    /// <summary>Adds an event that gives no coins but is shown in the recap.</summary>
    public void AddConnectedLevelPlayWithoutCoins(string deviceId, GameEvent gameEvent) =>
        AddConnectedLevelPlayCoins(deviceId, gameEvent, 0);

    private FigurePlay PlayOf(string deviceId) => plays.TryGetValue(deviceId, out var play) ? play : plays[deviceId] = new();

    /// <summary>A figure repeats that it plays when it is asked how it stands. Unasked, it says so when a level begins.</summary>
    private void OnGamePlayStateChanged(string deviceId, GamePlayStateValue state)
    {
        var play = PlayOf(deviceId);
        if (state is GamePlayStateValue.LevelPlay or GamePlayStateValue.LevelPlayHurryUp)
        {
            var isNew = state == GamePlayStateValue.LevelPlay && !figureModelManager.IsReporting(deviceId);
            if (isNew || play.Stage == PlayStage.Ended) BeginLevel(deviceId);
            else play.Stage = PlayStage.Running;
            return;
        }
        play.Stage = PlayStage.Ended;
        levels.ForgetLevelOf(deviceId);
        if (state == GamePlayStateValue.FreePlay)
        {
            if (IsLost) KeepLevel();
            return;
        }
        play.Race?.Save();
        if (EventsOf(deviceId) is { HasBegun: true } player) EndWith(player, state);
    }

    /// <summary>The first figure that tells of its end has ended the level. After a time-out, its friend can still finish it.</summary>
    private void EndWith(FigureLevelPlayEventCollection player, GamePlayStateValue state)
    {
        var level = LevelPlayGameEventCollection!;
        if (level.End is not null && (!level.End.IsTimedOut || state != GamePlayStateValue.LevelPlayFinish)) return;
        level.End = new(player, state == GamePlayStateValue.LevelPlayTimedOut);
        IgnoreLevelPlayEvents();
        KeepLevel();
    }

    /// <summary>
    /// Called as soon as the level is over, or lost. The child may never see its recap, because it follows a link or closes the app, or
    /// because a friend begins the next level. What is counted until <see cref="EndLevelPlay"/> is added.
    /// </summary>
    private void KeepLevel()
    {
        if (creation?.Level != LevelPlayGameEventCollection)
        {
            creation = new(creations, LevelPlayGameEventCollection!, Context.PlayPortalType);
            Context = Context with { CreationUid = creation.Uid };
            if (Context is { CreationType: CreationType.Training or CreationType.Starter, OnComplete: { } complete })
            {
                Context = Context with { OnComplete = null };
                Guard.Run(complete, this);
            }
        }
        creation!.Save();
    }

    /// <summary>During a race, figures report no other state until the hurry-up mode begins.</summary>
    private void OnRaceStateChanged(string deviceId, RaceStateValue state)
    {
        if (state != RaceStateValue.RaceStarted)
        {
            PlayOf(deviceId).HasLeft = true;
            return;
        }
        var isOfFriend = lastRace is not null && !lastRace.Has(deviceId)
            && figureModelManager.FigureModels.Any(friend => PlayOf(friend.DeviceID) is { IsRacing: true } play && play.Race == lastRace);
        if (!isOfFriend) lastRace = new(gameModel, races, owners);
        lastRace!.Join(deviceId, Begin(deviceId, lastRace));
    }

    /// <summary>Called when a figure begins a level or a race, which the app may or may not show. Its totals start again at 0.</summary>
    private FigurePlay Begin(string deviceId, RaceResult? race = null)
    {
        levels.ForgetLevelOf(deviceId);
        return plays[deviceId] = new()
        {
            Stage = PlayStage.Running, GameMode = figureModelManager.GameModeOf(deviceId), Race = race,
        };
    }

    /// <summary>
    /// A figure that begins a level during the app's one takes part in that. A lost one ends instead; but a figure that is only coming back
    /// leaves it to its friend, which may still play it.
    /// </summary>
    private void BeginLevel(string deviceId)
    {
        var isApart = IsLost && !figureModelManager.IsDeviceConnected(deviceId)
            && Players.Exists(player => player.DeviceId != deviceId && PlayOf(player.DeviceId!).Stage != PlayStage.Ended);
        if (IsLost && !isApart) EndLevelPlay();
        var play = Begin(deviceId);
        if (!IsInLevelPlay || LevelPlayGameEventCollection!.GetFigureEventCollection(deviceId) is not { } figure) return;
        if (isApart)
        {
            figure.HasBegun = false;
            return;
        }
        figure.BeginAgain(figureModelManager.GameModeOf(deviceId));
        // While somebody is celebrated, it is still to be shown: by the next level.
        if (!LevelPlayGameEventCollection.IgnoreEvents) play.ShownIn = LevelPlayGameEventCollection;
    }

    /// <summary>
    /// Called once for each connection. The figure may have begun another level since the last one: then the totals that were counted before
    /// are forgotten. Within a level, no total decreases, and none lasts that long. Otherwise its end shows whether it is still the same.
    /// </summary>
    private void RecogniseLevel(string deviceId, IReadOnlyDictionary<GameEvent, int> totals)
    {
        var play = PlayOf(deviceId);
        if (!IsInLevelPlay || play.ShownIn != LevelPlayGameEventCollection) play.ShownIn = null; // to be shown, perhaps once more
        if (play.HasLeft)
        {
            CountAnew(deviceId);
            return;
        }
        var (told, secondsAgo) = (levels.ToldOfLevel(deviceId), levels.SecondsSinceTold(deviceId));
        if (told.Count == 0) return;
        if (secondsAgo > LongestLevel || told.Any(kind => kind.Value > totals.GetValueOrDefault(kind.Key))) CountAnew(deviceId);
        else play.Breaks.Add(secondsAgo, told);
    }

    /// <summary>What a lost player has earned alone belongs to its level: most likely it has ended no other one since.</summary>
    private void AddDisconnectedPlayCoinsInLevelPlay(string deviceId, int earned)
    {
        if (earned <= 0) return;
        if (EventsOf(deviceId) is { HasBegun: true } player)
        {
            player.AddEarnedAlone(earned);
            levels.KeepOfLevel(earned);
        }
        else levels.KeepEarnedAlone(earned);
        CountAnew(deviceId);
    }

    /// <summary>Called when the figure has ended a level without the app. It may be playing the next one.</summary>
    private void CountAnew(string deviceId)
    {
        if (PlayOf(deviceId).Stage == PlayStage.Running) BeginLevel(deviceId);
        else levels.ForgetLevelOf(deviceId);
    }

    /// <summary>
    /// Returns the figures that play the level which begins now. One whose friend has finished the level before it may still play that one.
    /// </summary>
    private List<string> FindPlayers()
    {
        var last = LevelPlayGameEventCollection;
        var playing = figureModelManager.FigureModels.Select(static figure => figure.DeviceID)
            .Where(id => PlayOf(id) is { Stage: not PlayStage.Ended, HasLeft: false }).ToList();
        var unseen = playing.FindAll(id => PlayOf(id).ShownIn is null);
        // The second figure of a race joins the first one. A level that was interrupted can begin again, too.
        var goesOn = last is { IgnoreEvents: false } && (IsInLevelPlay || unseen.Count == 0);
        var players = goesOn ? playing.FindAll(id => PlayOf(id).ShownIn is not { } shown || shown == last) : unseen;
        return players.Count > 0 ? players : playing;
    }

    private void OnGameModeChanged(string deviceId, int code)
    {
        if (PlayOf(deviceId) is { GameMode: not null } play) play.GameMode = GameModePlayedBy(deviceId);
    }

    /// <summary>
    /// What happens in a game mode names the one in which the figure's level has begun, by the first byte of its code. Its beginning may
    /// not have been heard.
    /// </summary>
    private void OnGameModeEvent(string deviceId, FigureEgressEventWrapper happened)
    {
        var gameMode = happened.Descriptor << 8;
        PlayOf(deviceId).GameMode = gameMode;
        if (EventsOf(deviceId) is { HasBegun: true } figure) figure.GameMode = gameMode;
    }

    /// <summary>Returns null if the app does not count the figure's level.</summary>
    private FigureLevelPlayEventCollection? EventsOf(string deviceId) =>
        IsInLevelPlay && LevelPlayGameEventCollection!.GetFigureEventCollection(deviceId) is { } figure
            && (figure.HasBegun || PlayOf(deviceId).Stage != PlayStage.Running) ? figure : null;

    private void AddConnectedLevelPlayCoins(string deviceId, GameEvent gameEvent, int total)
    {
        if (gameEvent == GameEvent.Invalid) return;
        if (EventsOf(deviceId) is null) AddCoinsOfOwnLevel(deviceId, gameEvent, total);
        else LevelPlayGameEventCollection!.AddPlayEvent(deviceId, gameEvent, total, newCoins =>
        {
            levels.KeepOfLevel(deviceId, gameEvent, total, newCoins);
            NewCoinEvent?.Invoke(deviceId, gameEvent, newCoins);
        });
        PlayOf(deviceId).Count(gameEvent, total);
        PlayOf(deviceId).Race?.SaveGrown();
    }

    /// <summary>
    /// Adds coins directly to the total if the app does not count this figure's level: the previous level is still shown, the figure
    /// connected after the level had started, or it still plays the one before.
    /// </summary>
    private void AddCoinsOfOwnLevel(string deviceId, GameEvent gameEvent, int total)
    {
        if (PlayOf(deviceId).Stage != PlayStage.Running) return;
        var newCoins = total - levels.ToldOfLevel(deviceId).GetValueOrDefault(gameEvent);
        if (newCoins <= 0) return;
        levels.Note(deviceId, gameEvent, total);
        gameModel.AddToTotalCoinCount(newCoins);
    }

    private void AddLevelPlayEarnedCoins(string deviceId, int coinScore)
    {
        var play = PlayOf(deviceId);
        var isFinal = play.Score.IsFinal(coinScore);
        play.Score.UpdateLastScoreForFigure(coinScore);
        EventsOf(deviceId)?.AddLevelPlayEarnedCoins(coinScore);
        play.Race?.SaveGrown();
        if (isFinal) OnAllCoinsCollected?.Invoke();
    }

    private void SetElapsedTimeInLevelPlay(string deviceId, int ticks)
    {
        var (seconds, figure) = (ticks * SecondsInATick, EventsOf(deviceId));
        if (figure is not null) figure.LevelPlayTime = seconds;
        var uncounted = PlayOf(deviceId).Breaks.TakeFromBefore(seconds);
        if (uncounted.Count == 0) return;
        foreach (var (kind, coins) in uncounted) figure?.AddUncounted(kind, coins);
        if (figure is not null) levels.KeepOfLevel(uncounted.Values.Sum());
        else gameModel.AddToTotalCoinCount(uncounted.Values.Sum());
    }

    private void OnTagEvent(string deviceId, TagEventDescriptors block, int option)
    {
        if (CustomBlocks.SettingOf(block, option) is not { } setting) return;
        EventsOf(deviceId)?.ApplyCustomBlockSetting(block, setting);
        customizableBlockSettings[(int)block] = setting;
        if (CustomBlocks.EventOf(block, setting) is { } happened) AddConnectedLevelPlayWithoutCoins(deviceId, happened);
    }

    private void OnConnectedChanged(string deviceId, FigureConnectedState state)
    {
        if (!state.IsConnected) OnCrownChanged(deviceId, OnCrownChangedValue.NoCrown);
        if (figureModelManager.TryGetFigureModel(deviceId, out var figure)) EventsOf(deviceId)?.FigureModel = figure;
        if (IsLost) KeepLevel();
    }

    private void OnCrownChanged(string deviceId, OnCrownChangedValue crown)
    {
        if (crown == OnCrownChangedValue.HasCrown)
        {
            Crowned = deviceId;
            NoteLeader();
        }
        else if (Crowned == deviceId) Crowned = null;
    }

    private void NoteLeader()
    {
        if (Crowned is not null && EventsOf(Crowned) is { HasBegun: true }) LevelPlayGameEventCollection!.LastCrowned = Crowned;
    }

    private void SavePlayedLevel()
    {
        var alone = levels.TakeEarnedAlone();
        if (alone > 0) AnalyticsEventBus.OffloadingCoinsEvent.Publish(alone);
        var stash = alone + ConnectedPlayCoins;
        levels.EndLevel();
        ConnectedPlayCoins = 0;
        gameModel.AddToTotalCoinCount(stash);
        LastLevelCustomBlockSettings = customizableBlockSettings;
    }
}
