namespace App.Figures;

/// <summary>Which figure comes with a starter set. Each is sold with its first course, and alone.</summary>
public static class SkuToFigureTypeLookup
{
    public static FigureType GetFigureType(string skuNumber) => skuNumber switch
    {
        "81102" or "81112" => FigureType.Varno,
        "81103" or "81113" => FigureType.Lirra,
        _ => FigureType.Pelto, // 81101 and 81111, and whoever has none of its own
    };
}
