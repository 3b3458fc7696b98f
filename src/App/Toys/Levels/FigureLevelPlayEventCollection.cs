using DeviceSdk.Figures;
using Engine.Time;
using Foundation.Logging;

namespace App.Toys.Levels;

/// <summary>
/// The events of one figure in a level. The running totals that the figure reports are converted into the coins of single
/// events. An instance that comes from a saved creation has no figure.
/// </summary>
public sealed class FigureLevelPlayEventCollection
{
    private const int CustomBlocks = 3;

    /// <summary>Events that give coins continuously; consecutive reports are combined into one event.</summary>
    private static readonly HashSet<GameEvent> batched =
    [
        GameEvent.ItemsCoinTag, GameEvent.PlatformFerrisWheel, GameEvent.PlatformCaptainsWheel, GameEvent.PlatformBalancePlatform,
        GameEvent.PlatformGearCloud, GameEvent.PlatformRotateKey, GameEvent.PlatformCloudSpinner,
    ];

    private readonly IMoskLogger logger = new MoskLogger<FigureLevelPlayEventCollection>();
    private readonly List<LevelPlayGameEvent> events;
    private readonly CustomBlockSetting[] blocks = new CustomBlockSetting[CustomBlocks];
    private int? reportedScore;

    /// <summary>Whether the figure has ended its level. It then tells its score, too.</summary>
    private bool isScoreDue;

    public FigureLevelPlayEventCollection(IFigureModel? figureModel, IEnumerable<LevelPlayGameEvent>? events = null,
        CustomBlockSetting[]? customBlockSettings = null)
    {
        FigureModel = figureModel;
        this.events = [.. events ?? []];
        for (var i = 0; i < CustomBlocks; i++)
            blocks[i] = i < customBlockSettings?.Length ? customBlockSettings[i] : CustomBlockSetting.NotSet;
    }

    /// <summary>The figure in its last connection.</summary>
    public IFigureModel? FigureModel { get; set; }
    public string? DeviceId => FigureModel?.DeviceID;

    /// <summary>Whether the figure has started this level. Until then its reported score belongs to the previous level.</summary>
    public bool HasBegun { get; set; } = true;

    /// <summary>The code of the game mode in which the figure has started this level; 0 for none.</summary>
    public int GameMode { get; set; }

    /// <summary>The level's duration in seconds; 0 until the figure has reported it.</summary>
    public float LevelPlayTime
    {
        get;
        set
        {
            field = value;
            isScoreDue = true;
        }
    }

    /// <summary>
    /// The totals by kind that the figure had reported for this level before its connection was lost; they have already been
    /// counted. Negative if the figure has started again while the others are still playing, so that its earlier coins are
    /// kept.
    /// </summary>
    public Dictionary<GameEvent, int> CountedBefore { get; set; } = [];
    public IReadOnlyList<LevelPlayGameEvent> LevelPlayGameEvents => events;

    /// <summary>The settings of the first block, the second block and the time block.</summary>
    public CustomBlockSetting[] CustomBlockSettings => [.. blocks];
    public int CoinScore => events.Sum(static each => each.Coins);
    public OutfitValue OutfitValue =>
        FigureModel is not null && FigureModel.TryGet<OutfitValue>(out var outfit) ? outfit : OutfitValue.NoOutfit;

    public void ApplyCustomBlockSetting(TagEventDescriptors block, CustomBlockSetting setting) => blocks[(int)block - 1] = setting;

    /// <summary>Stores the score that the figure has counted.</summary>
    public void AddLevelPlayEarnedCoins(int coinScore)
    {
        if (HasBegun) reportedScore = coinScore;
    }

    /// <summary>Called when the totals of the figure start again at 0.</summary>
    /// <param name="gameMode">The code of the game mode in which it is now.</param>
    public void BeginAgain(int gameMode)
    {
        if (gameMode != 0) GameMode = gameMode;
        if (reportedScore is not null) ReconcileCoinScore();
        (reportedScore, isScoreDue, HasBegun) = (null, false, true);
        CountedBefore = events.GroupBy(static each => each.GameEvent).ToDictionary(static kind => kind.Key,
            static kind => -kind.Sum(static each => each.Coins));
    }

    /// <param name="total">The total of this kind since the level began.</param>
    /// <param name="onNewCoins">Called with the number of new coins if the total has increased.</param>
    public void TryAddGameEvent(GameEvent gameEvent, int total, Action<int>? onNewCoins = null)
    {
        if (total < CountedBefore.GetValueOrDefault(gameEvent)) CountedBefore = []; // this is a new level
        var newCoins = total - CountedBefore.GetValueOrDefault(gameEvent) - SumOf(gameEvent);
        if (newCoins < 0)
        {
            logger.Error($"DeviceId: {DeviceId}: Play Event: {gameEvent} has Coin count = {newCoins}. Ignoring...");
            return;
        }
        if (newCoins == 0 && !IsWithoutCoins(gameEvent))
        {
            logger.Info($"DeviceId: {DeviceId}: Ignoring Play Event: {gameEvent}, coins: {total}");
            return;
        }
        Record(gameEvent, newCoins);
        if (newCoins > 0) onNewCoins?.Invoke(newCoins);
    }

    /// <summary>Adds coins that were left out because they seemed to have been counted before this level.</summary>
    public void AddUncounted(GameEvent gameEvent, int coins)
    {
        CountedBefore[gameEvent] = CountedBefore.GetValueOrDefault(gameEvent) - coins;
        Record(gameEvent, coins);
    }

    /// <summary>Adds coins that the figure has collected without the app before it ended the level. It does not tell for what.</summary>
    public void AddEarnedAlone(int coins) => Record(GameEvent.CoinRewardsLevelScore, coins);

    /// <summary>Uses the higher one of the app's score and the figure's.</summary>
    public void ReconcileCoinScore()
    {
        if (reportedScore is null)
        {
            var report = "Coin Reconciliation: No LevelPlayCoinScore was received from Figure. Reconciliation impossible. "
                + $"Using App Coin Score. Device Id: {DeviceId}";
            if (isScoreDue) logger.Error(report);
            else logger.Info(report); // it plays on, or only its friend has played
            return;
        }
        var counted = CoinScore;
        var score = ReconcilableCoinScore.Of(counted, reportedScore - CountedBefore.Values.Sum());
        switch (score.ReconciliationType)
        {
            case CoinScoreReconciliation.AppIsBehind:
                logger.Error(
                    $"Coin Reconciliation: App has calculated FEWER coins than reported by Figure. App Coin Score: {counted}, "
                    + $"Figure Coin Score: {reportedScore}. Using Figure Coin Score. Device Id: {DeviceId}");
                Record(GameEvent.CoinRewardsLevelScore, score.AppVsFigureDifference);
                break;
            case CoinScoreReconciliation.FigureIsBehind:
                logger.Error(
                    $"Coin Reconciliation: App has calculated MORE coins then reported by Figure. App Coin Score: {counted}, "
                    + $"Figure Coin Score: {reportedScore}. Using App Coin Score. Device Id: {DeviceId}");
                break;
            default:
                logger.Info(
                    $"Coin Reconciliation: App and Figure has identical Coin Score. Coin Score: {score.CoinScore}. Device Id: {DeviceId}");
                break;
        }
    }

    public override string ToString() =>
        $"Device Id: {DeviceId}, Coins: {CoinScore}, Event Count: {events.Count}, "
        + $"Figure Type: {FigureModel?.FigureType ?? FigureType.Unknown}.";

    private int SumOf(GameEvent gameEvent)
    {
        var sum = 0;
        foreach (var each in events)
            if (each.GameEvent == gameEvent) sum += each.Coins;
        return sum;
    }

    private void Record(GameEvent gameEvent, int coins)
    {
        if (events is [.., var last] && last.GameEvent == gameEvent && batched.Contains(gameEvent))
        {
            events[^1] = new(gameEvent, last.Coins + coins, last.Timestamp, last.CustomBlockSettings);
            logger.Info(
                $"DeviceId: {DeviceId}: Adding Batched Play Event: {gameEvent}, previous coin count: {last.Coins}, "
                + $"new coin count: {last.Coins + coins}");
            return;
        }
        events.Add(new(gameEvent, coins, (float)Clock.Now, SettingOf(gameEvent)));
        logger.Info($"DeviceId: {DeviceId}: Adding Single Play Event: {gameEvent}, coins: {coins}");
    }

    /// <summary>Blocks that are set to give coins report them as separate events.</summary>
    private bool IsWithoutCoins(GameEvent gameEvent) => gameEvent switch
    {
        GameEvent.ItemsCustomizableTimeBlock => true,
        GameEvent.ItemsCustomizableBlock1 => SettingOf(gameEvent) != CustomBlockSetting.CoinsFromCustomBlock1,
        GameEvent.ItemsCustomizableBlock2 => SettingOf(gameEvent) != CustomBlockSetting.CoinsFromCustomBlock2,
        _ => false,
    };

    private CustomBlockSetting SettingOf(GameEvent gameEvent) => gameEvent switch
    {
        GameEvent.ItemsCustomizableBlock1 => blocks[0],
        GameEvent.ItemsCustomizableBlock2 => blocks[1],
        GameEvent.ItemsCustomizableTimeBlock => blocks[2],
        _ => CustomBlockSetting.NotSet,
    };
}
