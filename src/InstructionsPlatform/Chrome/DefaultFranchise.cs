/*
 * Builds a complete theme from the shared Look colours and one colour of its own for the loading
 * background. Each call of Make returns a new instance.
 */
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace InstructionsPlatform.Chrome;

/// <summary>The look of sets that bring none of their own.</summary>
[Template("FranchiseDataAssets/Default")]
internal static class DefaultFranchise
{
    /// <summary>
    /// The loading background has the same value as the ground colour in LoadingScreenTemplate. If
    /// only one is changed, a loading screen without a theme colour no longer matches this theme.
    /// </summary>
    public static FranchiseData Make() => new()
    {
        ThemeName = "Default",
        PrimaryColor = Look.Blue,
        SecondaryColor = Look.TovanBlue,
        ProgressBarColor = Look.Progress,
        LoadingBarEmptyColor = Look.PaleBlue,
        LoadingBarFullColor = Look.Progress,
        LoadingBackgroundColor = Color.Hex("8ABADA"),
        EopBackgroundColor = Look.White,
        EopOutlineColor = Look.Divider,
        ButtonOutlineColor = Look.WhiteLip,
        SliderHandleBottomColor = Look.DarkYellow,
        SliderHandleTopColor = Look.Yellow,
        SliderHandleSizeMultiplier = 1,
        SideBarColor = Look.DarkBlue,
        PathCompleteColor = Look.Green,
        AssemblyPathBackgroundColor = Look.PaleBlue,
        AssemblyPathOutlineColor = Look.Blue,
        CypBackgroundColor = Look.PaleBlue,
        BxLight = Look.PaleBlue,
        BxDark = Look.DarkBlue,
    };
}
