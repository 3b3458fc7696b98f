namespace App.Play;

/// <summary>One figure's part in a level. One that comes from a saved creation has no figure.</summary>
public sealed class FigureLevelPlayEventCollection(IEnumerable<LevelPlayGameEvent>? events, CustomBlockSetting[]? customBlockSettings)
{
    private const int CustomBlocks = 3;

    private readonly List<LevelPlayGameEvent> events = [.. events ?? []];

    public IReadOnlyList<LevelPlayGameEvent> LevelPlayGameEvents => events;

    /// <summary>Of the first block, the second and the time block.</summary>
    public CustomBlockSetting[] CustomBlockSettings => [.. Enumerable.Range(0, CustomBlocks).Select(SettingOf)];

    public int CoinScore => events.Sum(each => each.Coins);

    private CustomBlockSetting SettingOf(int block) =>
        customBlockSettings is { } settings && block < settings.Length ? settings[block] : CustomBlockSetting.NotSet;
}

/// <summary>A whole level: what each figure met and earned.</summary>
public sealed class LevelPlayGameEventCollection(int gameModeActiveHex, List<FigureLevelPlayEventCollection> figureLevelPlayEvents)
{
    /// <summary>The game mode's code, 0 for none.</summary>
    public int GameModeActiveHex { get; } = gameModeActiveHex;
    public List<FigureLevelPlayEventCollection> FigureLevelPlayEvents { get; } = figureLevelPlayEvents;

    public bool IsEmpty => FigureLevelPlayEvents.TrueForAll(figure => figure.LevelPlayGameEvents.Count == 0);
    public int TotalCoins => FigureLevelPlayEvents.Sum(figure => figure.CoinScore);
}
