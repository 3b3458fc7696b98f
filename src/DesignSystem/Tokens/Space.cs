/*
 * Defines the scales for padding, gaps, element sizes and the grid. Around, Between and Size give
 * the same SpaceSize different numbers, so a token means nothing until its scale is chosen. Their
 * tables are filled by position, so a new step must go into the enumeration and into all three
 * argument lists at the same place.
 */
namespace DesignSystem.Tokens;

public enum SpaceSize { None, Xs5, Xs4, Xs3, Xs2, Xs, Sm, Md, Lg, Xl, Xl2, Xl3, Xl4, Xl5 }

public static class Space
{
    /// <summary>Padding around contents.</summary>
    public static class Around
    {
        public const int None = 0, Xs5 = 4, Xs4 = 8, Xs3 = 12, Xs2 = 16, Xs = 20, Sm = 24, Md = 32, Lg = 40, Xl = 48, Xl2 = 56, Xl3 = 64,
            Xl4 = 72, Xl5 = 80;

        public static readonly IReadOnlyDictionary<SpaceSize, int> Values =
            TokenTable.Of<SpaceSize, int>(None, Xs5, Xs4, Xs3, Xs2, Xs, Sm, Md, Lg, Xl, Xl2, Xl3, Xl4, Xl5);
    }

    /// <summary>Distances between neighbouring elements.</summary>
    public static class Between
    {
        /// <summary>
        /// Stands for 8 points when looked up in the table below.
        /// </summary>
        public const SpaceSize Default = SpaceSize.Xs3;

        /// <summary>
        /// From Xs4 on, each gap equals the padding one step smaller: Between.Md is 24, like
        /// Around.Sm. None is 2 here, the same as Xs5, whereas Around.None is 0.
        /// </summary>
        public const int None = 2, Xs5 = 2, Xs4 = 4, Xs3 = 8, Xs2 = 12, Xs = 16, Sm = 20, Md = 24, Lg = 32, Xl = 40, Xl2 = 48, Xl3 = 56,
            Xl4 = 64, Xl5 = 72;

        public static readonly IReadOnlyDictionary<SpaceSize, int> Values =
            TokenTable.Of<SpaceSize, int>(None, Xs5, Xs4, Xs3, Xs2, Xs, Sm, Md, Lg, Xl, Xl2, Xl3, Xl4, Xl5);
    }
}

/// <summary>Sizes of elements.</summary>
public static class Size
{
    public const int None = 2, Xs5 = 8, Xs4 = 16, Xs3 = 24, Xs2 = 32, Xs = 40, Sm = 48, Md = 56, Lg = 64, Xl = 72, Xl2 = 80, Xl3 = 96,
        Xl4 = 112, Xl5 = 128;

    public static readonly IReadOnlyDictionary<SpaceSize, int> Values =
        TokenTable.Of<SpaceSize, int>(None, Xs5, Xs4, Xs3, Xs2, Xs, Sm, Md, Lg, Xl, Xl2, Xl3, Xl4, Xl5);
}

/// <summary>The steps of the design's grid. From 100 on, the numbers are hundredths of 8 points.</summary>
public static class Dimension
{
    /// <summary>
    /// Size350 is 3.5 times 8, so 28. Below 100 the rule does not hold exactly: Size40 is 3, not
    /// 3.2, and Size65 and Size75 are both 6.
    /// </summary>
    public const int Size10 = 1, Size25 = 2, Size40 = 3, Size50 = 4, Size65 = 6, Size75 = 6,
        Size100 = 8, Size125 = 10, Size150 = 12, Size175 = 14, Size200 = 16, Size225 = 18, Size250 = 20, Size275 = 22,
        Size300 = 24, Size350 = 28, Size400 = 32, Size450 = 36, Size500 = 40, Size550 = 44, Size600 = 48, Size650 = 52,
        Size700 = 56, Size800 = 64, Size900 = 72, Size1000 = 80, Size1200 = 96, Size1400 = 112, Size1600 = 128, Size1800 = 144,
        Size2000 = 160, Size2400 = 192, Size2800 = 224, Size3400 = 272, Size4000 = 320, Size4600 = 368, Size5200 = 416, Size6000 = 480;
}
