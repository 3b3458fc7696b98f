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

    // The guard hides, then looks; a figure that stands still meanwhile earns coins.
    private static readonly Course guard = new(["nobody looks", "somebody looks", "was caught"], [new(4, 0), new(2, 1, Coins: 3)]);

    // Hints lead over grass, sand and water to the treasure.
    private static readonly Course treasure = new(
        ["no treasure", "treasure in the grass", "treasure by the water", "treasure in the sand", "found the treasure"],
        [new(3, 0), new(3, 1), new(3, 3), new(3, 2), new(2, 4, Coins: 10)]);

    /// <summary>Whether the game mode has a guard. A treasure hunt has none.</summary>
    public static bool HasGuard(int gameMode) => CourseOf(gameMode) == guard;

    /// <summary>Describes a state of the game mode in words for people.</summary>
    public static string Describe(int gameMode, int state) =>
        CourseOf(gameMode)?.States.ElementAtOrDefault(state) ?? $"state {state} of game mode {gameMode:X4}";

    /// <param name="isCaught">Whether the figure moved while the guard looked: the steps then begin again after a pause.</param>
    public static IEnumerator Run(int gameMode, bool isCaught, Action<FigureEgressEventWrapper> tell, Action<int> earn)
    {
        if (CourseOf(gameMode) is not { } course)
        {
            EngineLog.Warning($"The simulated figures have no steps for the game mode {gameMode:X4}.");
            yield break;
        }
        if (isCaught)
        {
            tell(FigureEvent.GameModeState(gameMode, CaughtState));
            yield return Wait.Seconds(CaughtSeconds);
        }
        while (true)
            foreach (var step in course.Steps)
            {
                tell(FigureEvent.GameModeState(gameMode, step.State));
                if (step.Coins > 0) earn(step.Coins);
                yield return Wait.Seconds(step.Seconds);
            }
    }

    private static Course? CourseOf(int gameMode) => gameMode switch
    {
        GameModeCodes.BewareOfVumble or GameModeCodes.Gnarlok => guard,
        GameModeCodes.TreasureHunt => treasure,
        _ => null,
    };

    private readonly record struct Step(double Seconds, short State, int Coins = 0);

    /// <param name="States">The states in words, by their number.</param>
    /// <param name="Steps">What happens one after the other, again and again.</param>
    private sealed record Course(string[] States, Step[] Steps);
}
