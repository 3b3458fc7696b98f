using App.Toys.Levels;
using Engine.Time;

namespace App.Play;

/// <summary>
/// What figures had reported of a level when their connections were lost. Unheard, a figure can begin another level with as many coins.
/// Only the duration that it reports at the end shows this; the coins from before the level's beginning were then another level's.
/// </summary>
internal sealed class BreaksInLevels
{
    /// <summary>Reports arrive a little later than they were sent, and not all equally.</summary>
    private const double Tolerance = 1;

    private readonly Dictionary<string, List<Break>> breaks = [];

    private readonly record struct Break(double LastHeard, Dictionary<GameEvent, int> Totals);

    /// <param name="secondsAgo">The time since the figure last reported a total before the break.</param>
    public void Add(string deviceId, double secondsAgo, Dictionary<GameEvent, int> totals)
    {
        if (!breaks.TryGetValue(deviceId, out var known)) breaks.Add(deviceId, known = []);
        known.Add(new(Clock.Running - secondsAgo, totals));
    }

    public void Forget(string deviceId) => breaks.Remove(deviceId);

    /// <summary>
    /// Returns the totals that the figure had reported before the level that has just ended began, and forgets the figure's breaks.
    /// </summary>
    public Dictionary<GameEvent, int> TakeFromBefore(string deviceId, double levelSeconds)
    {
        if (!breaks.Remove(deviceId, out var known)) return [];
        var began = Clock.Running - levelSeconds;
        return known.FindLast(one => one.LastHeard + Tolerance < began).Totals ?? [];
    }
}
