using System.Collections;
using DeviceSdk.Figures;
using Engine.Time;

namespace FigureSimulator.Figures;

/// <summary>What a figure does by itself during a level while a game mode is on: steps that repeat.</summary>
internal static class GameModes
{
    private readonly record struct Step(double Seconds, short State, int Coins = 0);

    // A guard hides, then looks; who stands still meanwhile earns coins.
    private static readonly Step[] guard = [new(4, 0), new(2, 1, Coins: 3)];

    // Hints lead over grass, sand and water to the treasure.
    private static readonly Step[] treasure = [new(3, 0), new(3, 1), new(3, 3), new(3, 2), new(2, 4, Coins: 10)];

    public static IEnumerator Run(int gameMode, Action<FigureEgressEventWrapper> tell, Action<int> earn)
    {
        var number = (byte)(gameMode >> 8);
        while (true)
            foreach (var step in number == 2 ? treasure : guard)
            {
                tell(new(EventSystemType.AppGameModeSpecifics, number, step.State));
                if (step.Coins > 0) earn(step.Coins);
                yield return Wait.Seconds(step.Seconds);
            }
    }
}
