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
/// What a figure plays, or has played last: a level or a race, whether the app shows it or not. Whatever it begins next is another one, so
/// that nothing of the last one has to be cleared, or can be taken for the next one's.
/// </summary>
/// <remarks>
/// A figure that is away plays on. If it comes back in the middle of its friend's race, the app connects it only when that friend has
/// finished (<c>FriendshipManager</c>). Its first report then shows what it has done meanwhile (<c>GameController.RecogniseLevel</c>):
/// If it is still in the race, it goes on here. The coins that it has not told before are added to the race's result.
/// If it has ended the race, what it has earned alone is no part of that result: some of it may come from a level of its own.
/// If it has begun something else, that is another play, no part of the race. It is shown as soon as a screen allows it.
/// </remarks>
internal sealed class FigurePlay
{
    private readonly Dictionary<GameEvent, int> totals = [];

    public PlayStage Stage { get; set; }

    /// <summary>The game mode in which the figure has begun, or 0 as soon as it has left it; null if its beginning was not heard.</summary>
    public int? GameMode { get; set; }

    /// <summary>The race in which the figure has begun, alone or with a friend; null for a level.</summary>
    public RaceResult? Race { get; init; }

    /// <summary>
    /// Whether the figure has told that its race is over, or that it counts down to another one. Until it has begun that, it says that it
    /// still plays.
    /// </summary>
    public bool HasLeft { get; set; }
    public bool IsGoingOn => Stage == PlayStage.Running && !HasLeft;
    public bool IsRacing => Race is not null && IsGoingOn;

    /// <summary>The level of the app that shows it, or has shown it; null until then.</summary>
    public LevelPlayGameEventCollection? ShownIn { get; set; }
    public BreaksInLevel Breaks { get; } = new();
    public FinalCoinScoreController Score { get; } = new();

    /// <summary>The coins that count for a race: the figure's own score has all of them.</summary>
    public int Coins => Math.Max(totals.Values.Sum(), Score.Last ?? 0);

    /// <param name="total">The total of this kind since the beginning.</param>
    public void Count(GameEvent kind, int total)
    {
        if (IsRacing) totals[kind] = Math.Max(totals.GetValueOrDefault(kind), total);
    }
}
