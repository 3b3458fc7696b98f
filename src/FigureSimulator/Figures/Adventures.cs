using DeviceSdk.Figures;

namespace FigureSimulator.Figures;

/// <summary>What a figure can meet in a level, one thing after the other, so that there is something to report.</summary>
internal static class Adventures
{
    private static readonly (byte Kind, int Coins)[]
        level =
        [
            (0x57, 6), (0x20, 5), (0x7F, 10), (0x52, 3), (0x57, 4), (0x24, 1), (0x5A, 6), (0x33, 2), (0x54, 4), (0x2B, 8),
            (0x16, 2), (0x1B, 7), (0x11, 3), (0x65, 5), (0x37, 4), (0x1F, 3), (0x69, 1), (0x3D, 9), (0x2E, 1), (0x1C, 6),
        ],
        race = [(0xDD, 5), (0xDF, 6), (0xE0, 2), (0xDC, 4), (0xDD, 3), (0xDB, 8)];

    /// <summary>One in this many things is a block whose effect the child has chosen; it gives no coins.</summary>
    private const int BlocksEvery = 4;

    /// <summary>One in this many things is a moment with a friend, if one plays in the same level.</summary>
    private const int MomentsEvery = 8;
    private const byte FriendshipMoment = 0xAE;

    /// <param name="count">How many things the figure has met before.</param>
    public static void Meet(Figure figure, int count, bool isRace)
    {
        if (!isRace && count % BlocksEvery == BlocksEvery - 1)
        {
            figure.ChooseBlock(TagEventDescriptors.CustomizableBlockTime, count / BlocksEvery % 4);
            return;
        }
        if (!isRace && figure.HasCompany && count % MomentsEvery == 1)
        {
            figure.CollectCoins(FriendshipMoment, 4);
            return;
        }
        var way = isRace ? race : level;
        var (kind, coins) = way[count % way.Length];
        figure.CollectCoins(kind, coins);
    }
}
