using App.Toys.Levels;

namespace App.Play.Recap;

/// <summary>One card of the recap.</summary>
/// <param name="IsStacked">Whether the card stands for several events of the same kind.</param>
public readonly record struct RecapGameEvent(GameEvent GameEvent, int Coins, CustomBlockSetting CustomBlockSetting, bool IsStacked = false);

/// <summary>Groups the events that a figure had in a level for the recap.</summary>
public static class RecapEvents
{
    private const int TopEvents = 3;

    /// <summary>In chronological order; consecutive events of the same kind share one card.</summary>
    public static List<RecapGameEvent> Timeline(IEnumerable<LevelPlayGameEvent> events)
    {
        var runs = new List<RecapGameEvent>();
        foreach (var each in events)
        {
            if (runs is [.., var last] && last.GameEvent == each.GameEvent) runs[^1] = last with { Coins = last.Coins + each.Coins };
            else runs.Add(new(each.GameEvent, each.Coins, each.CustomBlockSettings));
        }
        return runs;
    }

    /// <summary>One card per kind of event, ordered by first occurrence.</summary>
    public static List<RecapGameEvent> Summary(IEnumerable<LevelPlayGameEvent> events) =>
        [.. events.GroupBy(static each => each.GameEvent)
            .Select(static kind => new RecapGameEvent(kind.Key, kind.Sum(static each => each.Coins), kind.First().CustomBlockSettings,
                kind.Count() > 1))];

    /// <summary>The kinds that gave the most coins; of equal ones, the first to occur.</summary>
    public static HashSet<GameEvent> TopThree(IEnumerable<LevelPlayGameEvent> events) =>
        [.. Summary(events).OrderByDescending(static kind => kind.Coins).Take(TopEvents).Select(static kind => kind.GameEvent)];
}
