using App.Sets;

namespace App.Field.Home;

/// <summary>Calculates the size of a set on the home field in percent: more expensive sets are larger.</summary>
public static class ScaleCalculator
{
    private const float Costume = 45, Small = 55, Medium = 80, Full = 100;
    private const int FirstWaveOfLargeBundles = 6;

    public static float CalculateSkuScale(MoskContentData set, bool isUnboxed) =>
        isUnboxed ? CalculateModelRenderScalePercentage(set) : CalculateBoxScalePercentage(set);

    public static float CalculateBoxScalePercentage(MoskContentData set) =>
        set.IsCostume ? Costume
            : set.IsStarterCourse || set.IsCollectibleBundle ? Medium
            : CalculateScaleFromPrice(set.MoskCatalogData.SuggestedRetailPrice);

    public static float CalculateModelRenderScalePercentage(MoskContentData set)
    {
        if (set.IsCostume) return Costume;
        if (set.IsStarterCourse) return Full;
        if (set.IsCollectibleBundle) return set.WaveNumber < FirstWaveOfLargeBundles ? Medium : Full;
        return CalculateScaleFromPrice(set.MoskCatalogData.SuggestedRetailPrice);
    }

    public static float CalculateScaleFromPrice(float price) => price switch { < 10 => Small, < 30 => Medium, _ => Full };
}
