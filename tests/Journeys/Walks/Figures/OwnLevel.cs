using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys.Walks.Figures;

/// <summary>A figure's last level as it has played it itself, whatever the app makes of it.</summary>
internal sealed class OwnLevel(Figure figure)
{
    private double began;

    public Figure Figure => figure;
    public bool IsRunning { get; private set; }

    /// <summary>When the level began and ended; not a number before the first one.</summary>
    public double Began { get; private set; } = double.NaN;
    public double Ended { get; private set; } = double.NaN;

    /// <summary>The game mode in which the level began, or 0 after the figure has left it.</summary>
    public int GameMode { get; private set; }
    public int FirstGameMode { get; private set; }
    public int Coins { get; private set; }
    public bool IsRace { get; private set; }

    /// <summary>The coins of all levels, with those that the app has not heard of.</summary>
    public int CoinsEver { get; private set; }

    /// <summary>Called at each look.</summary>
    public void Follow()
    {
        // A race begins while the last level is still running.
        if (figure.IsInLevel && (!IsRunning || figure.LevelBegan != began))
            (Began, GameMode, FirstGameMode, IsRace, Coins) = (Clock.Now, figure.GameMode, figure.GameMode, figure.IsInRace, 0);
        else if (figure.GameMode != GameMode) GameMode = 0;
        if (IsRunning && !figure.IsInLevel) Ended = Clock.Now;
        if (figure.IsInLevel || IsRunning)
        {
            CoinsEver += figure.Coins - Coins;
            Coins = figure.Coins;
        }
        (IsRunning, began) = (figure.IsInLevel, figure.LevelBegan);
    }
}
