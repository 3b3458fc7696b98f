using App.Toys;

namespace App.Field.Training;

/// <summary>Finds the figure of a starter set. Each figure is sold with its first course and separately.</summary>
public static class SkuToFigureTypeLookup
{
    public static FigureType GetFigureType(string skuNumber) => skuNumber switch
    {
        "81102" or "81112" => FigureType.Varno,
        "81103" or "81113" => FigureType.Lirra,
        _ => FigureType.Pelto, // 81101 and 81111, and all sets without a figure of their own
    };
}
