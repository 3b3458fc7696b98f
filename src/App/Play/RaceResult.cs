using App.Toys.Levels;
using Engine.Time;

namespace App.Play;

/// <summary>
/// The coins of all figures in a race. They count as soon as one of them has finished, and grow in number until the last one has, whatever
/// the app shows by then.
/// </summary>
/// <param name="earnedBefore">The coins that figures had earned without the app when the race began.</param>
internal sealed class RaceResult(int earnedBefore)
{
    private readonly Dictionary<string, Runner> runners = [];
    private int bestBefore;

    public double Began { get; } = Clock.Running;
    public int Coins => earnedBefore + runners.Values.Sum(static runner => runner.Coins);

    /// <summary>The result as it was saved last; null until a figure has finished.</summary>
    public int? Saved { get; private set; }
    public bool IsBest => Saved > bestBefore;

    /// <summary>The account that got the result as it was saved last; empty if nobody was signed in.</summary>
    public string Owner { get; private set; } = "";

    public void Join(string deviceId) => runners.Add(deviceId, new());
    public bool Has(string deviceId) => runners.ContainsKey(deviceId);
    public bool IsRunning(string deviceId) => runners.TryGetValue(deviceId, out var runner) && !runner.HasEnded;
    public void End(string deviceId) => runners[deviceId].HasEnded = true;

    /// <param name="total">The total of this kind since the race began.</param>
    public void Count(string deviceId, GameEvent kind, int total)
    {
        if (!IsRunning(deviceId)) return;
        var totals = runners[deviceId].Totals;
        totals[kind] = Math.Max(totals.GetValueOrDefault(kind), total);
    }

    /// <summary>Takes the figure's own score, which has all its coins.</summary>
    public void Report(string deviceId, int score) => runners[deviceId].Score = score;

    /// <summary>Adds what a figure that was away has earned until the end of its race, unless that end was heard.</summary>
    public void AddEarnedAlone(string deviceId, int coins)
    {
        if (runners[deviceId] is { Score: null, Alone: 0 } runner) (runner.Alone, runner.HasEnded) = (coins, true);
    }

    /// <param name="owner">The account that is signed in; empty if there is none.</param>
    /// <param name="best">The best result until now.</param>
    public void Save(string owner, int best)
    {
        if (Saved is null) bestBefore = best;
        (Saved, Owner) = (Coins, owner);
    }

    private sealed class Runner
    {
        public readonly Dictionary<GameEvent, int> Totals = [];
        public int? Score;
        public int Alone;
        public bool HasEnded;
        public int Coins => Math.Max(Totals.Values.Sum() + Alone, Score ?? 0);
    }
}
