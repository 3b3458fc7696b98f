/*
 * Holds the palette from which the uses in the other part of this class take their colours, plus
 * the shadow and the product line colours. All fields are read-only and are filled once, when the
 * class is first needed. Static fields are initialised in textual order within a file, but the
 * order between the parts of a partial class is not defined. Palette fields should therefore stay
 * together in this part, and a field that refers to another must come after it.
 */
using Engine.Maths;

namespace DesignSystem.Tokens;

/// <summary>
/// The palette, and below it the colours by their use. Widgets take a colour by its use, so that it stays right when the palette
/// changes.
/// </summary>
public static partial class Colors
{
    /// <summary>
    /// The number orders the shades of a family: in the yellows, 50 is the lightest and 1100 the
    /// darkest. The numbers are labels and not evenly spaced.
    /// </summary>
    public static readonly Color Yellow50 = Hex("FFF5AD"), Yellow75 = Hex("FFEF7A"), Yellow100 = Hex("FFE636"), Yellow200 = Hex("FFD502"),
        Yellow400 = Hex("FFAE18"), Yellow500 = Hex("EF9F00"), Yellow600 = Hex("E88B00"), Yellow800 = Hex("D16300"),
        Yellow900 = Hex("BE5100"),
        Yellow1100 = Hex("8A3400");

    public static readonly Color Orange100 = Hex("955025"), Orange1000 = Hex("955025");

    public static readonly Color Red100 = Hex("FBDEDF"), Red200 = Hex("FECDCF"), Red500 = Hex("FF9090"), Red700 = Hex("FF554F"),
        Red800 = Hex("FB1514"), Red900 = Hex("DD0000"), Red1100 = Hex("9B0000"), Red1300 = Hex("450302");

    public static readonly Color White = Hex("FFFFFF"), OffWhite = Hex("FCFCFC");

    public static readonly Color Gray50 = Hex("F2F2F2"), Gray75 = Hex("EDEDED"), Gray100 = Hex("E5E5E5"), Gray200 = Hex("D9D9D9"),
        Gray300 = Hex("BFBFBF"), Gray400 = Hex("BEBEBE"), Gray500 = Hex("F2F2F2"), Gray900 = Hex("747474"), Gray1000 = Hex("636363"),
        Gray1300 = Hex("242424");

    public static readonly Color Slate500 = Hex("AEB0BC"), Slate800 = Hex("828393"), Slate1000 = Hex("000000"), Slate1100 = Hex("000000");

    public static readonly Color Black = Hex("000000"), OffBlack = Hex("141414");

    public static readonly Color Purple50 = Hex("FAF5FF"), Purple300 = Hex("DEBFFF"), Purple500 = Hex("CB9BFF"), Purple900 = Hex("9A37FC"),
        Purple1000 = Hex("861EE3"), Purple1100 = Hex("6E13BC"), Purple1200 = Hex("52138E"), Purple1300 = Hex("300C54");

    public static readonly Color Azure50 = Hex("DDF6FD"), Azure100 = Hex("BEEDFC"), Azure500 = Hex("2BBDEF"), Azure700 = Hex("009CD3"),
        Azure800 = Hex("008CC0"), Azure900 = Hex("007BAA"), Azure1000 = Hex("006993"), Azure1100 = Hex("005678");

    public static readonly Color Green50 = Hex("E6F5E5"), Green100 = Hex("D0EDCF"), Green500 = Hex("5FC473"), Green600 = Hex("35B75B"),
        Green800 = Hex("00973E"), Green900 = Hex("008439"), Green1000 = Hex("007133"), Green1100 = Hex("005D2B");

    public static readonly Color Blue50 = Hex("E5F2FF"), Blue400 = Hex("90C2F9"), Blue600 = Hex("60A5F4"), Blue700 = Hex("4695F0"),
        Blue900 = Hex("006FE3"), Blue1000 = Hex("005AD2"), Blue1100 = Hex("0045B7"), Blue1200 = Hex("003290");

    /// <summary>
    /// The number rises with the opacity: the whites have about 46% and 64%, the blacks 20%, 36%
    /// and 60%.
    /// </summary>
    public static readonly Color Transparent = Hex("00000000"), TransparentWhite300 = Hex("FFFFFF75"),
        TransparentWhite600 = Hex("FFFFFFA3"),
        TransparentBlack300 = Hex("00000033"), TransparentBlack600 = Hex("0000005C"), TransparentBlack1000 = Hex("00000099");

    /// <summary>The shadow of every raised element.</summary>
    public static readonly Color Shadow = Hex("004D7E29");

    /// <summary>The colours of the product lines, for those whose theme sets none.</summary>
    public static class Franchise
    {
        /// <summary>
        /// The first four follow the palette when it changes; the two Bx colours are written out
        /// and do not.
        /// </summary>
        public static readonly Color DefaultIdentityLight = White, DefaultIdentityDark = Gray50,
            VandrelIdentityLight = Purple1000, VandrelIdentityDark = Purple1200,
            DefaultBxLight = Hex("DAECFB"), DefaultBxDark = Hex("6390B6");
    }

    /// <summary>
    /// Takes six digits for an opaque colour, or eight with the opacity last, without a leading
    /// sign. It is private, yet the nested classes can call it too.
    /// </summary>
    private static Color Hex(string text) => Color.Hex(text);
}
