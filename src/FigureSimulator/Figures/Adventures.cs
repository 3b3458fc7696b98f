using DeviceSdk.Figures;

namespace FigureSimulator.Figures;

/// <summary>What a figure can meet in a level, one thing after the other, so that there is something to report.</summary>
internal static class Adventures
{
    private static readonly (byte Kind, int Coins)[]
        level = [(0x55, 6), (0x20, 5), (0x7F, 10), (0x52, 3), (0x55, 4), (0x24, 1), (0x5A, 6), (0x33, 2), (0x54, 4), (0x2B, 8)],
        race = [(0xDD, 5), (0xDF, 6), (0xE0, 2), (0xDC, 4), (0xDD, 3), (0xDB, 8)];

    /// <summary>One in this many things is a block whose effect the child has chosen; it gives no coins.</summary>
    private const int BlocksEvery = 4;

    /// <param name="count">How many things the figure has met before.</param>
    public static void Meet(Figure figure, int count, bool isRace)
    {
        if (!isRace && count % BlocksEvery == BlocksEvery - 1)
        {
            figure.ChooseBlock(TagEventDescriptors.CustomizableBlockTime, count / BlocksEvery % 4);
            return;
        }
        var way = isRace ? race : level;
        var (kind, coins) = way[count % way.Length];
        figure.CollectCoins(kind, coins);
    }
}
