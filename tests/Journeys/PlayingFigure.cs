using System.Globalization;
using App.Toys;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys;

/// <summary>A figure with the coins that it has given.</summary>
internal sealed class PlayingFigure(Figure figure)
{
    /// <summary>The seconds that a figure needs after a loss of power until it can begin a level.</summary>
    private const double FastestStart = 2;

    private readonly Dictionary<string, int> told = [];
    private double lastCoin;
    private int coins;
    private bool wasInLevel, isLevelLost, isUnsure, hasToldAll;

    public Figure Figure => figure;

    /// <summary>
    /// All coins of levels that have ended. Of a level that ended with the figure's power, only what the app was told counts.
    /// </summary>
    public int Given { get; private set; }
    public double SecondsSinceLastCoin => Clock.Now - lastCoin;

    public override string ToString() => $"{figure.Kind.Name}{(figure.IsOn ? figure.IsConnected ? "+" : "" : "-")}";

    /// <summary>Begins a level or a race, collects in it, or ends it.</summary>
    public void PlayOn(Random random, Action<string> note)
    {
        if (!figure.IsInLevel && isLevelLost && SecondsSinceLastCoin < FastestStart) return;
        if (!figure.IsInLevel)
        {
            note($"{this} begins");
            if (random.Next(5) == 0) figure.StartRace();
            else figure.StartLevel();
        }
        else if (random.Next(3) == 0)
        {
            note($"{this} finishes");
            figure.Finish();
        }
        else
        {
            note($"{this} collects");
            for (var finds = random.Next(1, 5); finds > 0; finds--) figure.MeetSomething();
        }
    }

    /// <summary>Reads a remark about a radio message from the figure, such as "coins, 5 of kind 48".</summary>
    public void Hear(string words)
    {
        if (words.Split(' ') is ["coins,", var total, "of", "kind", var kind]) told[kind] = Number(total);
        else if (words.Split(' ') is [var earned, "coins", "in", ..]) told["game mode"] = Number(earned);
        else if (words == "has told all") hasToldAll = true;

        static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>Called after each frame.</summary>
    public void Count(IFigureModelManager registry)
    {
        hasToldAll &= figure.IsConnected;
        // Only the end of a level that began unheard after a loss of power tells the app that it is not the one before it.
        if (isUnsure && hasToldAll && figure.IsInLevel) figure.Finish();
        isLevelLost = !registry.IsDeviceConnected(figure.Id) && (isLevelLost || wasInLevel && !figure.IsOn);
        var isInLevel = figure.IsInLevel;
        if (wasInLevel && (!isInLevel || figure.Coins < coins)) // it has ended, or the next one has begun
        {
            Given += figure.IsOn && !isInLevel ? figure.Coins : told.Values.Sum();
            told.Clear();
        }
        if (isInLevel && !wasInLevel) isUnsure = isLevelLost;
        if (isInLevel && figure.Coins > coins) lastCoin = Clock.Now;
        coins = isInLevel ? figure.Coins : 0;
        wasInLevel = isInLevel;
    }
}
