namespace Journeys.Walks.Figures;

/// <summary>A race as its figures have run it themselves.</summary>
internal sealed class OwnRace(List<OwnLevel> runners)
{
    private readonly double began = runners[0].Began;
    private readonly Dictionary<OwnLevel, int> coins = [];

    /// <summary>Whether a figure has finished. It may have friends that still run.</summary>
    public bool HasResult { get; private set; }

    /// <summary>Whether the app was connected to all figures from the beginning until they had finished.</summary>
    public bool IsHeard { get; private set; } = true;
    public int Coins => coins.Values.Sum();

    /// <summary>Called at each look.</summary>
    public void Follow(Predicate<OwnLevel> isHeard)
    {
        foreach (var runner in runners.ToArray())
        {
            if (runner.Began == began) coins[runner] = runner.Coins;
            if (runner.Began == began && runner.IsRunning) IsHeard &= isHeard(runner);
            else
            {
                // Else it has been switched off, or plays something else, or counts down to it.
                HasResult |= runner.Began == began && runner.Figure is { IsOn: true, IsInRace: false };
                IsHeard &= runner.Figure.IsConnected; // the app takes what it begins next for this race, until that has ended
                runners.Remove(runner);
            }
        }
    }
}
