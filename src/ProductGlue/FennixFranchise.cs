using Engine.Maths;
using Engine.Objects;
using InstructionsPlatform.Themes;

namespace ProductGlue;

/// <summary>The product's theme for the instructions. Values that it does not set come from the platform's default theme.</summary>
[Template("FranchiseDataAssets/Fennix")]
internal static class FennixFranchise
{
    public static FranchiseData Make() => new FranchiseData
    {
        ThemeName = "Fennix",
        BackgroundTextureName = "gfx_steps_bg_Default",
        PrimaryColor = Color.Hex("FFD502"),
        SecondaryColor = Color.Hex("005AD2"),
        EopOutlineColor = Color.Hex("E5E5E5"),
        SliderHandleBottomColor = Color.White,
        SliderHandleTopColor = Color.White,
        BxLight = Color.Hex("DAECFB"),
        BxDark = Color.Hex("6390B6"),
    }.Over(FranchiseData.Default());
}
