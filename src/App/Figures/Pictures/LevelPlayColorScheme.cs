using App.Toys;
using Engine.Maths;

namespace App.Figures.Pictures;

/// <summary>The colours of a figure's background and picture frame during a level.</summary>
public sealed record LevelPlayColorScheme(Color BackgroundColor, Color StripesColor, Color Shadow, Color Pale, string FlagSprite)
{
    private static readonly LevelPlayColorScheme
        pelto = new(Color.Hex("F27524"), Color.Hex("F88F45"), Color.Hex("B94A0A"), Color.Hex("FFE3CC"), "flag-pelto"),
        varno = new(Color.Hex("00A2D9"), Color.Hex("2BB5E4"), Color.Hex("00729E"), Color.Hex("DDF3FC"), "flag-varno"),
        lirra = new(Color.Hex("6F42C6"), Color.Hex("8A63D6"), Color.Hex("471D95"), Color.Hex("E9DFF9"), "flag-lirra");

    public static LevelPlayColorScheme Of(FigureType type) => type switch
    {
        FigureType.Varno => varno,
        FigureType.Lirra => lirra,
        _ => pelto,
    };
}
