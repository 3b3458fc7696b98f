using System.Collections;
using DeviceSdk.Figures;
using Engine;
using Engine.Time;

namespace FigureSimulator.Figures;

/// <summary>What a figure does by itself during a level while a game mode is on: steps that repeat.</summary>
internal static class GameModes
{
    private const short CaughtState = 2;
    private const double CaughtSeconds = 3;

    private readonly record struct Step(double Seconds, short State, int Coins = 0);

    // The guard hides, then looks; a figure that stands still meanwhile earns coins.
    private static readonly Step[] guard = [new(4, 0), new(2, 1, Coins: 3)];

    // Hints lead over grass, sand and water to the treasure.
    private static readonly Step[] treasure = [new(3, 0), new(3, 1), new(3, 3), new(3, 2), new(2, 4, Coins: 10)];

    /// <summary>Whether the game mode has a guard. A treasure hunt has none.</summary>
    public static bool HasGuard(int gameMode) => StepsOf(gameMode) == guard;

    /// <param name="isCaught">Whether the figure moved while the guard looked: the steps then begin again after a pause.</param>
    public static IEnumerator Run(int gameMode, bool isCaught, Action<FigureEgressEventWrapper> tell, Action<int> earn)
    {
        var (number, steps) = ((byte)(gameMode >> 8), StepsOf(gameMode));
        if (steps.Length == 0)
        {
            EngineLog.Warning($"The simulated figures have no steps for the game mode {gameMode:X4}.");
            yield break;
        }
        if (isCaught)
        {
            tell(new(EventSystemType.AppGameModeSpecifics, number, CaughtState));
            yield return Wait.Seconds(CaughtSeconds);
        }
        while (true)
            foreach (var step in steps)
            {
                tell(new(EventSystemType.AppGameModeSpecifics, number, step.State));
                if (step.Coins > 0) earn(step.Coins);
                yield return Wait.Seconds(step.Seconds);
            }
    }

    private static Step[] StepsOf(int gameMode) => gameMode switch
    {
        GameModeCodes.BewareOfVumble or GameModeCodes.Gnarlok => guard,
        GameModeCodes.TreasureHunt => treasure,
        _ => [],
    };
}
