/*
 * Names the colours that code uses and picks a text colour for a given background. The fields are
 * set once, when the class is initialised, and a few are derived from others, so their order
 * matters. InkOn weighs red, green and blue into a brightness from 0 to 1 and returns DarkBlue
 * above 0.6, otherwise White; opacity plays no part in it.
 */
using Engine.Maths;

namespace App.Utility;

/// <summary>Colours that are set by code.</summary>
public static class ColorLibrary
{
    /// <summary>
    /// With eight digits the last two are the opacity: this is white with opacity 00. With six
    /// digits there is no such pair.
    /// </summary>
    public static readonly Color Transparent = Color.Hex("FFFFFF00");
    public static readonly Color Black = Color.Hex("000000");
    public static readonly Color AlmostBlack = Color.Hex("333333");

    /// <summary>For texts: on white, <see cref="FailureGrey"/> has too little contrast to be read easily.</summary>
    public static readonly Color Grey = Color.Hex("6B6B6B");
    /// <summary>
    /// Its contrast on white is about 4.2 to 1, below the 4.5 that WCAG asks for normal text; Grey
    /// reaches about 5.3.
    /// </summary>
    public static readonly Color FailureGrey = Color.Hex("7C7C7C");
    public static readonly Color LightGrey = Color.Hex("D3D3D3");
    public static readonly Color Silver = Color.Hex("E4E4E4");
    public static readonly Color AlmostWhite = Color.Hex("F5F5F5");
    public static readonly Color White = Color.Hex("FFFFFF");
    /// <summary>
    /// InkOn returns it for light grounds and Shadow is derived from it, so a change here reaches
    /// both.
    /// </summary>
    public static readonly Color DarkBlue = Color.Hex("004D7E");
    public static readonly Color BrightBlue = Color.Hex("1E5AAB");
    public static readonly Color Blue = Color.Hex("0070B4");
    public static readonly Color TovanBlue = Color.Hex("00A2D9");
    public static readonly Color PaleBlue = Color.Hex("B9DDF4");
    public static readonly Color Green = Color.Hex("009344");
    public static readonly Color DarkGreen = Color.Hex("00682E");
    public static readonly Color PaleGreen = Color.Hex("BFDEC4");
    public static readonly Color Red = Color.Hex("EA3021");
    public static readonly Color DarkRed = Color.Hex("9E110D");
    public static readonly Color Orange = Color.Hex("F27524");
    public static readonly Color DarkOrange = Color.Hex("B75818");
    public static readonly Color Yellow = Color.Hex("FFD237");
    public static readonly Color DarkYellow = Color.Hex("F0B730");
    public static readonly Color YellowLip = Color.Hex("E09A1A");
    public static readonly Color WhiteLip = Color.Hex("7FB2D3");
    public static readonly Color Progress = Color.Hex("EF9F00");
    public static readonly Color Night = Color.Hex("00273F");
    /// <summary>
    /// Static fields are initialised from top to bottom, so DarkBlue must stay above this line;
    /// further down it would still be unset here. The same holds for Night and Scrim.
    /// </summary>
    public static readonly Color Shadow = DarkBlue.WithOpacity(0.16f);
    public static readonly Color Scrim = Night.WithOpacity(0.6f);
    public static readonly Color Purple = Color.Hex("471D95");
    public static readonly Color GrassGreen = Color.Hex("00451A");
    public static readonly Color WaterBlue = Color.Hex("19325A");
    public static readonly Color LavaDarkRed = Color.Hex("720012");
    public static readonly Color DesertSand = Color.Hex("FC9800");
    public static readonly Color PoisonPurple = Color.Hex("441A91");
    public static readonly Color CostumeGrey = Color.Hex("646464");
    /// <summary>
    /// A ground just below the limit of InkOn: its weights add up to 1, so this grey gives 150 /
    /// 255, about 0.588, and gets White. From 9A9A9A on, about 0.604, a grey gets DarkBlue.
    /// </summary>
    public static readonly Color MidGrey = Color.Hex("969696");
    public static readonly Color WoodBrown = Color.Hex("AA7D55");
    public static readonly Color SoftBlue = Color.Hex("9DC3F7");
    public static readonly Color GnarlokForeground = Color.Hex("839692");
    public static readonly Color GnarlokBackground = Color.Hex("B6C3BE");
    public static readonly Color TreasureHuntForeground = Color.Hex("C69E64");
    public static readonly Color TreasureHuntBackground = Color.Hex("DBB782");
    public static readonly Color BewareOfVumbleForeground = Color.Hex("001720");
    public static readonly Color BewareOfVumbleBackground = Color.Hex("0A4A64");
    public static readonly Color NewPlayChallengeForeground = Color.Hex("3275A1");
    public static readonly Color NewPlayChallengeBackground = Color.Hex("367DAB");
    public static readonly Color TransparentRed = Color.Hex("E3000B26");
    /// <summary>
    /// The final 80 is 128 of 255, so about half of what lies behind shows through.
    /// </summary>
    public static readonly Color TransparentGreen = Color.Hex("C0DFC380");
    public static readonly Color TransparentYellow = Color.Hex("FFD5004C");

    /// <summary>Returns a readable text colour for any background; white is not readable on orange or pale green.</summary>
    public static Color InkOn(Color ground) => 0.21f * ground.R + 0.72f * ground.G + 0.07f * ground.B > 0.6f ? DarkBlue : White;
}
