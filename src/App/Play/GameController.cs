using App.Audio;
using App.Counts;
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
    void IgnoreLevelPlayEvents();
    IReadOnlyList<CustomBlockSetting> LastLevelCustomBlockSettings { get; }

    /// <summary>
    /// Whether a figure that has begun the current level is connected and still plays it. Without one, nothing would end the level; a
    /// friend that only watches does not.
    /// </summary>
    bool IsPlayerConnected { get; }

    /// <summary>Whether all figures that have begun the current level have ended it.</summary>
    bool IsPlayedOut { get; }

    /// <summary>A connected figure whose level the app has not shown, because it began when no screen allowed it; null if none.</summary>
    string? UnseenPlayer { get; }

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

    /// <summary>The settings of each block, in the order of the options that can be chosen on the toy.</summary>
    private static readonly IReadOnlyDictionary<TagEventDescriptors, CustomBlockSetting[]> options =
        new Dictionary<TagEventDescriptors, CustomBlockSetting[]>
        {
            [TagEventDescriptors.CustomizableBlock1] =
                [CustomBlockSetting.StarBonus, CustomBlockSetting.ZedevuZareruze, CustomBlockSetting.Rivovedo,
                    CustomBlockSetting.CoinsFromCustomBlock1],
            [TagEventDescriptors.CustomizableBlock2] =
                [CustomBlockSetting.StarBonus, CustomBlockSetting.ZedevuZareruze, CustomBlockSetting.Rivovedo,
                    CustomBlockSetting.CoinsFromCustomBlock2],
            [TagEventDescriptors.CustomizableBlockTime] =
                [CustomBlockSetting.Add10Seconds, CustomBlockSetting.Add15Seconds, CustomBlockSetting.Add30Seconds,
                    CustomBlockSetting.EnterHurryUpMode],
        };

    private readonly IMoskLogger logger = new MoskLogger<GameController>();
    private readonly IGameModel gameModel;
    private readonly FigureModelManager figureModelManager;
    private readonly FinalCoinScoreController finalScoreController = new();
    private readonly CustomBlockSetting[] customizableBlockSettings = [.. Enumerable.Repeat(CustomBlockSetting.NotSet, Blocks)];
    private readonly LevelRoom levels;
    private readonly BreaksInLevels breaks = new();

    /// <summary>Whether each figure is playing a level, even if the app does not show it.</summary>
    private readonly Dictionary<string, bool> isPlaying = [];

    /// <summary>The app's level to which that of each figure belongs or has belonged; missing until the app has shown it.</summary>
    private readonly Dictionary<string, LevelPlayGameEventCollection> seen = [];

    /// <summary>The race in which each figure is, until it begins something else.</summary>
    private readonly Dictionary<string, RaceResult> races = [];

    /// <summary>The game mode in which each figure has begun its last level.</summary>
    private readonly Dictionary<string, int> gameModes = [];
    private readonly RaceRoom raceRoom;
    private readonly OwnerRoom owners;
    private RaceResult? lastRace;

    public GameController(IGameModel gameModel, FigureModelManager figureModelManager, LevelRoom levels, CoinRoom coins, RaceRoom raceRoom,
        OwnerRoom owners)
    {
        (this.gameModel, this.figureModelManager, this.levels) = (gameModel, figureModelManager, levels);
        (this.raceRoom, this.owners) = (raceRoom, owners);
        var left = levels.CoinsOfLevel; // from a level that was not ended before the program was killed
        coins.AddToTotalCoinCount(left);
        levels.LeaveLevel(left);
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
        figureModelManager.ConnectedSubscription.Change += (deviceId, _) => OnCrownChanged(deviceId, OnCrownChangedValue.NoCrown);
    }

    /// <summary>Raised with the figure's id and the number of new coins.</summary>
    public event Action<string, GameEvent, int>? NewCoinEvent;

    public Action? OnAllCoinsCollected { get; set; }
    public bool IsInLevelPlay { get; private set; }
    public LevelPlayGameEventCollection? LevelPlayGameEventCollection { get; private set; }
    public IReadOnlyList<CustomBlockSetting> LastLevelCustomBlockSettings { get; private set; } =
        [CustomBlockSetting.NotSet, CustomBlockSetting.NotSet, CustomBlockSetting.NotSet];
    public bool IsPlayerConnected => LevelPlayGameEventCollection?.FigureLevelPlayEvents.Exists(figure =>
        figure.HasBegun && IsPlaying(figure.DeviceId!) && figureModelManager.IsDeviceConnected(figure.DeviceId!)) ?? false;
    public bool IsPlayedOut => IsInLevelPlay
        && LevelPlayGameEventCollection!.FigureLevelPlayEvents.FindAll(static figure => figure.HasBegun) is { Count: > 0 } players
        && players.TrueForAll(player => !IsPlaying(player.DeviceId!));
    public string? UnseenPlayer => figureModelManager.FigureModels
        .FirstOrDefault(figure => isPlaying.GetValueOrDefault(figure.DeviceID) && !seen.ContainsKey(figure.DeviceID))?.DeviceID;
    public int DisconnectedPlayCoins => levels.CoinsEarnedAlone;
    public string? Crowned { get; private set; }
    public bool IsBestRace => lastRace is { IsBest: true };
    public int ConnectedPlayCoins { get; private set; }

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
            LevelPlayGameEventCollection.GetFigureEventCollection(player)!.GameMode = FindGameMode(player);
            seen[player] = LevelPlayGameEventCollection;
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
        ConnectedPlayCoins += LevelPlayGameEventCollection.TotalCoins;
        SavePlayedLevel();
        IsInLevelPlay = false;
    }

    /// <summary>Adds an event that gives no coins but is shown in the recap.</summary>
    public void AddConnectedLevelPlayWithoutCoins(string deviceId, GameEvent gameEvent) =>
        AddConnectedLevelPlayCoins(deviceId, gameEvent, 0);

    /// <summary>
    /// Returns the figures that play the level which begins now. One whose friend has finished the level before it may still play that one.
    /// </summary>
    private List<string> FindPlayers()
    {
        var playing = figureModelManager.FigureModels.Where(figure => IsPlaying(figure.DeviceID)).ToList();
        // The second figure of a race joins the first one. A level that was interrupted can begin again, too.
        var goesOn = LevelPlayGameEventCollection is { IgnoreEvents: false }
            && (IsInLevelPlay || playing.TrueForAll(figure => seen.ContainsKey(figure.DeviceID)));
        var players = playing.FindAll(figure => !seen.TryGetValue(figure.DeviceID, out var level)
            || goesOn && level == LevelPlayGameEventCollection
            || level.GetFigureEventCollection(figure.DeviceID)?.FigureModel != figure); // it was away, and may have begun another one
        return [.. (players.Count > 0 ? players : playing).Select(static figure => figure.DeviceID)];
    }

    /// <summary>A figure can enter a game mode during a level, or leave it; that counts for its next one.</summary>
    private int FindGameMode(string deviceId)
    {
        var now = figureModelManager.GameModeOf(deviceId);
        return gameModes.GetValueOrDefault(deviceId, now) == now ? now : GameModeConstants.NoGameMode;
    }

    /// <summary>What happens in a game mode also shows that a figure plays in it whose level has begun unheard.</summary>
    private void OnGameModeEvent(string deviceId, FigureEgressEventWrapper happened)
    {
        if (PlayOf(deviceId) is { HasBegun: true, GameMode: GameModeConstants.NoGameMode } figure)
            figure.GameMode = figureModelManager.GameModeOf(deviceId);
    }

    /// <summary>A figure that has not told yet may be playing.</summary>
    private bool IsPlaying(string deviceId) => isPlaying.GetValueOrDefault(deviceId, true);

    private void AddConnectedLevelPlayCoins(string deviceId, GameEvent gameEvent, int total)
    {
        if (gameEvent == GameEvent.Invalid) return;
        if (PlayOf(deviceId) is null) AddCoinsOfOwnLevel(deviceId, gameEvent, total);
        else LevelPlayGameEventCollection!.AddPlayEvent(deviceId, gameEvent, total, newCoins =>
        {
            levels.KeepOfLevel(deviceId, gameEvent, total, newCoins);
            NewCoinEvent?.Invoke(deviceId, gameEvent, newCoins);
        });
        if (!races.TryGetValue(deviceId, out var race)) return;
        race.Count(deviceId, gameEvent, total);
        SaveGrownRace(race);
    }

    /// <summary>
    /// Adds coins directly to the total if the app does not count this figure's level: the previous level is still shown, the figure
    /// connected after the level had started, or it still plays the one before.
    /// </summary>
    private void AddCoinsOfOwnLevel(string deviceId, GameEvent gameEvent, int total)
    {
        if (!isPlaying.GetValueOrDefault(deviceId)) return;
        var newCoins = total - levels.ToldOfLevel(deviceId).GetValueOrDefault(gameEvent);
        if (newCoins <= 0) return;
        levels.Note(deviceId, gameEvent, total);
        gameModel.AddToTotalCoinCount(newCoins);
    }

    private void AddLevelPlayEarnedCoins(string deviceId, int coinScore)
    {
        var isFinal = finalScoreController.IsFinal(deviceId, coinScore);
        if (!isFinal) finalScoreController.UpdateLastScoreForFigure(deviceId, coinScore);
        PlayOf(deviceId)?.AddLevelPlayEarnedCoins(coinScore);
        if (races.TryGetValue(deviceId, out var race))
        {
            race.Report(deviceId, coinScore);
            SaveGrownRace(race);
        }
        if (isFinal) OnAllCoinsCollected?.Invoke();
    }

    private void AddDisconnectedPlayCoinsInLevelPlay(string deviceId, int earned)
    {
        if (earned <= 0) return;
        levels.KeepEarnedAlone(earned);
        if (races.TryGetValue(deviceId, out var race) && Clock.Running - race.Began <= LongestLevel)
        {
            race.AddEarnedAlone(deviceId, earned);
            SaveGrownRace(race);
        }
        CountAnew(deviceId);
    }

    /// <summary>
    /// Forgets the totals that were counted before the connection was lost if the figure has begun another level since: within a level, no
    /// total decreases, and none lasts that long. Otherwise the end of the level shows whether it is still the same.
    /// </summary>
    private void RecogniseLevel(string deviceId, IReadOnlyDictionary<GameEvent, int> totals)
    {
        var (told, secondsAgo) = (levels.ToldOfLevel(deviceId), levels.SecondsSinceTold(deviceId));
        if (told.Count == 0) return;
        if (secondsAgo > LongestLevel || told.Any(kind => kind.Value > totals.GetValueOrDefault(kind.Key))) CountAnew(deviceId);
        else breaks.Add(deviceId, secondsAgo, told);
    }

    /// <summary>A figure that reconnects during a level reports its totals again; in a new level they start again at 0.</summary>
    private void OnGamePlayStateChanged(string deviceId, GamePlayStateValue state)
    {
        var plays = state is GamePlayStateValue.LevelPlay or GamePlayStateValue.LevelPlayHurryUp;
        var isNew = plays && isPlaying.TryGetValue(deviceId, out var played) && !played;
        isPlaying[deviceId] = plays;
        if (!plays || isNew) ForgetLevelOf(deviceId);
        if (isNew)
        {
            LeaveLast(deviceId);
            JoinLevel(deviceId);
        }
        else if (races.TryGetValue(deviceId, out var race))
        {
            if (plays && !race.IsRunning(deviceId)) races.Remove(deviceId); // it has left the race for a level
            if (plays) return;
            race.End(deviceId);
            if (state != GamePlayStateValue.FreePlay) SaveRace(race);
        }
    }

    /// <summary>During a race, figures report no other state until the hurry-up mode begins. Their totals start again at 0.</summary>
    private void OnRaceStateChanged(string deviceId, RaceStateValue state)
    {
        if (state != RaceStateValue.RaceStarted)
        {
            if (races.TryGetValue(deviceId, out var left)) left.End(deviceId);
            return;
        }
        isPlaying[deviceId] = true;
        ForgetLevelOf(deviceId);
        LeaveLast(deviceId);
        var others = figureModelManager.FigureModels.Select(static figure => figure.DeviceID);
        lastRace = lastRace is { } race && !race.Has(deviceId) && others.Any(race.IsRunning) ? race : new(DisconnectedPlayCoins);
        lastRace.Join(deviceId);
        races[deviceId] = lastRace;
    }

    /// <summary>Called when a figure begins a level or a race, which the app may or may not show.</summary>
    private void LeaveLast(string deviceId)
    {
        seen.Remove(deviceId);
        races.Remove(deviceId);
        gameModes[deviceId] = figureModelManager.GameModeOf(deviceId);
        finalScoreController.Forget(deviceId);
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
        if (Crowned is not null && PlayOf(Crowned) is { HasBegun: true }) LevelPlayGameEventCollection!.LastCrowned = Crowned;
    }

    /// <summary>Saves the result of a race in which a figure has finished.</summary>
    private void SaveRace(RaceResult race)
    {
        var stats = raceRoom.GetRacingStats();
        // Since it was saved, the results may have been reset, or another user's may be shown.
        if (race.Saved is { } saved && (saved >= race.Coins || saved != stats.LastRaceCoins)) return;
        // What is shown after a sign-out is still its user's, but what is saved now would go to whoever signs in next.
        if (race.Owner.Length > 0 && race.Owner != owners.SignedIn) return;
        race.Save(owners.SignedIn, stats.BestRaceCoins);
        gameModel.SaveRace(race.Coins);
    }

    private void SaveGrownRace(RaceResult race)
    {
        if (race.Saved is not null) SaveRace(race);
    }

    private void ForgetLevelOf(string deviceId)
    {
        levels.ForgetLevelOf(deviceId);
        breaks.Forget(deviceId);
    }

    /// <summary>Called when the figure has ended a level without the app. It may be playing the next one.</summary>
    private void CountAnew(string deviceId)
    {
        ForgetLevelOf(deviceId);
        if (!isPlaying.GetValueOrDefault(deviceId)) return;
        races.Remove(deviceId);
        JoinLevel(deviceId);
    }

    /// <summary>Lets a figure that begins its level during the app's one take part in that.</summary>
    private void JoinLevel(string deviceId)
    {
        if (!IsInLevelPlay || LevelPlayGameEventCollection!.GetFigureEventCollection(deviceId) is not { } figure) return;
        figure.BeginAgain(figureModelManager.GameModeOf(deviceId));
        if (!LevelPlayGameEventCollection.IgnoreEvents) seen[deviceId] = LevelPlayGameEventCollection;
    }

    /// <summary>Returns null if the app does not count the figure's level.</summary>
    private FigureLevelPlayEventCollection? PlayOf(string deviceId) =>
        IsInLevelPlay && LevelPlayGameEventCollection!.GetFigureEventCollection(deviceId) is { } figure
            && (figure.HasBegun || !isPlaying.GetValueOrDefault(deviceId)) ? figure : null;

    private void SetElapsedTimeInLevelPlay(string deviceId, int ticks)
    {
        var (seconds, figure) = (ticks * SecondsInATick, PlayOf(deviceId));
        if (figure is not null) figure.LevelPlayTime = seconds;
        var uncounted = breaks.TakeFromBefore(deviceId, seconds);
        if (uncounted.Count == 0) return;
        foreach (var (kind, coins) in uncounted) figure?.AddUncounted(kind, coins);
        if (figure is not null) levels.KeepOfLevel(uncounted.Values.Sum());
        else gameModel.AddToTotalCoinCount(uncounted.Values.Sum());
    }

    private void OnTagEvent(string deviceId, TagEventDescriptors block, int option)
    {
        if (!options.TryGetValue(block, out var settings) || (uint)option >= settings.Length) return;
        var setting = settings[option];
        PlayOf(deviceId)?.ApplyCustomBlockSetting(block, setting);
        customizableBlockSettings[(int)block] = setting;
        // Blocks that give coins report them as separate events.
        if (setting is CustomBlockSetting.CoinsFromCustomBlock1 or CustomBlockSetting.CoinsFromCustomBlock2) return;
        AddConnectedLevelPlayWithoutCoins(deviceId, block switch
        {
            TagEventDescriptors.CustomizableBlock1 => GameEvent.ItemsCustomizableBlock1,
            TagEventDescriptors.CustomizableBlock2 => GameEvent.ItemsCustomizableBlock2,
            _ => GameEvent.ItemsCustomizableTimeBlock,
        });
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

    /// <summary>Detects that a figure has counted all coins, which is the case when it reports the same score again.</summary>
    private sealed class FinalCoinScoreController
    {
        private readonly Dictionary<string, int> last = [];

        public bool IsFinal(string deviceId, int score) => last.TryGetValue(deviceId, out var before) && before == score;
        public void UpdateLastScoreForFigure(string deviceId, int score) => last[deviceId] = score;
        public void Forget(string deviceId) => last.Remove(deviceId);
    }
}
