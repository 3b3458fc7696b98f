/*
 * Builds the theme that FranchiseData.FromResources asks for when it gets no name or "none". The
 * template path has to match the one put together there, "FranchiseDataAssets/" plus "Default".
 */
using DesignSystem.Tokens;
using Engine.Maths;
using Engine.Objects;

namespace InstructionsPlatform.Themes;

/// <summary>The theme for sets without one of their own.</summary>
[Template("FranchiseDataAssets/Default")]
internal static class DefaultFranchise
{
    private static readonly Color blue = Color.Hex("0070B4"), darkBlue = Color.Hex("004D7E"), paleBlue = Color.Hex("B9DDF4"),
        yellow = Color.Hex("FFD237"), darkYellow = Color.Hex("F0B730"), progress = Color.Hex("EF9F00");

    /// <summary>
    /// Properties left out keep their type's default, and Over takes those as not set. As no
    /// background is named here, LoadBackgroundImage goes by ThemeName, looks for
    /// "gfx_steps_bg_Default" and falls back to the grey picture.
    /// </summary>
    public static FranchiseData Make() => new()
    {
        ThemeName = "Default",
        PrimaryColor = blue,
        SecondaryColor = Color.Hex("00A2D9"),
        ProgressBarColor = progress,
        LoadingBarEmptyColor = Color.Hex("C9DFF0"),
        LoadingBarFullColor = Color.Hex("FFD502"),
        LoadingBackgroundColor = Color.Hex("8ABADA"),
        EopBackgroundColor = Color.White,
        EopOutlineColor = Color.Hex("D3D3D3"),
        ButtonOutlineColor = Color.Hex("7FB2D3"),
        SliderHandleBottomColor = darkYellow,
        SliderHandleTopColor = yellow,
        SliderHandleSizeMultiplier = 1,
        SideBarColor = darkBlue,
        PathCompleteColor = Color.Hex("009344"),
        AssemblyPathBackgroundColor = paleBlue,
        AssemblyPathOutlineColor = blue,
        CypBackgroundColor = paleBlue,
        BxLight = Colors.Franchise.DefaultBxLight,
        BxDark = Colors.Franchise.DefaultBxDark,
    };
}
