using App.Toys.Levels;
using Engine.Time;

namespace App.Play;

/// <summary>
/// What a figure had reported of a level when its connection was lost. Unheard, it can begin another level with as many coins. Only the
/// duration that it reports at the end shows this; the coins from before the level's beginning were then another level's.
/// </summary>
internal sealed class BreaksInLevel
{
    /// <summary>Reports arrive a little later than they were sent, and not all equally.</summary>
    private const double Tolerance = 1;

    private readonly List<Break> breaks = [];

    private readonly record struct Break(double LastHeard, Dictionary<GameEvent, int> Totals);

    /// <param name="secondsAgo">The time since the figure last reported a total before the break.</param>
    public void Add(double secondsAgo, Dictionary<GameEvent, int> totals) => breaks.Add(new(Clock.Running - secondsAgo, totals));

    /// <summary>
    /// Returns the totals that the figure had reported before the level that has just ended began, and forgets the breaks.
    /// </summary>
    public Dictionary<GameEvent, int> TakeFromBefore(double levelSeconds)
    {
        var began = Clock.Running - levelSeconds;
        var last = breaks.FindLast(one => one.LastHeard + Tolerance < began);
        breaks.Clear();
        return last.Totals ?? [];
    }
}
