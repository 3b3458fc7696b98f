using App.Data.UserData;

namespace App.Play;

/// <summary>
/// The coins of all figures in a race. They count as soon as one of them has finished, and grow in number until the last one has, whatever
/// the app shows by then.
/// </summary>
internal sealed class RaceResult(IGameModel gameModel, RaceRoom races, OwnerRoom owners)
{
    private readonly Dictionary<string, FigurePlay> runners = [];

    /// <summary>The result as it was saved last; null until a figure has finished.</summary>
    private int? saved;
    private int bestBefore;

    /// <summary>The account that got the result as it was saved last; empty if nobody was signed in.</summary>
    private string owner = "";

    public bool IsBest => saved > bestBefore;
    private int Coins => runners.Values.Sum(static runner => runner.Coins);

    public void Join(string deviceId, FigurePlay play) => runners.Add(deviceId, play);
    public bool Has(string deviceId) => runners.ContainsKey(deviceId);

    /// <summary>Called when a figure has finished.</summary>
    public void Save()
    {
        var stats = races.GetRacingStats();
        // Since it was saved, the results may have been reset, or another user's may be shown.
        if (saved is not null && (saved >= Coins || saved != stats.LastRaceCoins)) return;
        // What is shown after a sign-out is still its user's, but what is saved now would go to whoever signs in next.
        if (owner.Length > 0 && owner != owners.SignedIn) return;
        if (saved is null) bestBefore = stats.BestRaceCoins;
        (saved, owner) = (Coins, owners.SignedIn);
        gameModel.SaveRace(Coins);
    }

    /// <summary>Called when a figure has got further coins, which only count once one has finished.</summary>
    public void SaveGrown()
    {
        if (saved is not null) Save();
    }
}
