/*
 * Sets the corner radii, line widths and shadow widths of the design, each as a constant for
 * direct use and in a table for look-up by an enumeration member. TokenTable.Of pairs members and
 * values by position alone, so the order of an enumeration and the order of the arguments for its
 * table must change together.
 */
namespace DesignSystem.Tokens;

public enum BorderRadius { None, Xxs, Xs, Sm, Md, Lg, Xl, Xxl, Round }

public enum BorderWidth { None, Thin, Subtle, Medium, Bold, Chunky }

public enum ShadowLevel { None, Level1, Level2, Level3, Level4, Level5 }

public static class Border
{
    public static class Radius
    {
        public const int none = 0, xxs = 4, xs = 8, sm = 16, md = 20, lg = 24, xl = 32, xxl = 40;

        /// <summary>Rounds the corners as much as the element's size allows.</summary>
        public const int round = 999;

        /// <summary>
        /// BorderRadius.Sm has the number 3 and so gets the fourth argument, 16. Leaving a value
        /// out would shift the later ones and leave Round without an entry.
        /// </summary>
        public static readonly IReadOnlyDictionary<BorderRadius, int> values =
            TokenTable.Of<BorderRadius, int>(none, xxs, xs, sm, md, lg, xl, xxl, round);
    }

    public static class Width
    {
        public const int none = 0, thin = 1, subtle = 2, medium = 3, bold = 4, chunky = 8;

        public static readonly IReadOnlyDictionary<BorderWidth, int> values = TokenTable.Of<BorderWidth, int>(none, thin, subtle, medium,
            bold, chunky);
    }
}

public static class Shadow
{
    /// <summary>The widths of shadows.</summary>
    public static class Size
    {
        public const float none = 0, level1 = 2, level2 = 3, level3 = 5, level4 = 7, level5 = 12;

        public static readonly IReadOnlyDictionary<ShadowLevel, float> values =
            TokenTable.Of<ShadowLevel, float>(none, level1, level2, level3, level4, level5);
    }
}
