using App.Toys.Levels;

namespace App.Play;

internal enum PlayStage
{
    /// <summary>The figure has not told yet whether it plays.</summary>
    Unheard,
    Running,
    Ended,
}

/// <summary>
/// What a figure plays, or has played last: a level or a race, whether the app shows it or not. Whatever the figure begins next is another
/// one. So nothing here is ever taken back, and what belongs to the last level cannot be mistaken for the next one's.
/// <para>
/// A figure that is away plays on. When it is back, its first report shows what has become of a race that it runs with a friend. It is still
/// in it: all goes on, and only coins that the app has not heard of yet are new. It has ended it: what it has earned alone is added to the
/// result, also when the friend has finished by then. It plays something else: that is another one, which is no part of the race.
/// </para>
/// </summary>
internal sealed class FigurePlay
{
    private readonly Dictionary<GameEvent, int> totals = [];
    private int earnedAlone;

    public PlayStage Stage { get; set; }

    /// <summary>The game mode in which the figure has begun; null if that was not heard.</summary>
    public int? GameMode { get; init; }

    /// <summary>The race in which the figure has begun, alone or with a friend; null for a level.</summary>
    public RaceResult? Race { get; init; }

    /// <summary>Whether the figure has told that its race is over, or that it counts down to the next one.</summary>
    public bool HasLeftRace { get; set; }
    public bool IsRacing => Race is not null && !HasLeftRace && Stage == PlayStage.Running;

    /// <summary>The level of the app that shows it, or has shown it; null until then.</summary>
    public LevelPlayGameEventCollection? ShownIn { get; set; }
    public BreaksInLevel Breaks { get; } = new();
    public FinalCoinScoreController Score { get; } = new();

    /// <summary>The coins that count for a race: the figure's own score has all of them.</summary>
    public int Coins => Math.Max(totals.Values.Sum() + earnedAlone, Score.Last ?? 0);

    /// <param name="total">The total of this kind since the beginning.</param>
    public void Count(GameEvent kind, int total)
    {
        if (IsRacing) totals[kind] = Math.Max(totals.GetValueOrDefault(kind), total);
    }

    /// <summary>Adds what a figure that was away has earned until the end of its race, unless that end was heard.</summary>
    public void AddEarnedAlone(int coins)
    {
        if (Score.Last is null && earnedAlone == 0) earnedAlone = coins;
    }
}
