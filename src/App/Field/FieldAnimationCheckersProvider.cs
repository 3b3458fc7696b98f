using Engine;

namespace App.Field;

/// <summary>What moves on the home field just now. The field sets it; without one nothing does.</summary>
public static class FieldAnimationCheckersProvider
{
    static FieldAnimationCheckersProvider() => EngineRun.Cleared += static () => SetUp(Nothing, Nothing, Nothing);

    public static Func<bool> IsConstructionSiteRemovingAnimationPlaying { get; private set; } = Nothing;
    public static Func<bool> IsSkuCatalogueButtonFlyInAnimationPlaying { get; private set; } = Nothing;

    /// <summary>A hand shows the child a set.</summary>
    public static Func<bool> IsHandPointing { get; private set; } = Nothing;

    public static void SetUp(Func<bool> constructionSiteRemoving, Func<bool> catalogueButtonFlyIn, Func<bool> handPointing) =>
        (IsConstructionSiteRemovingAnimationPlaying, IsSkuCatalogueButtonFlyInAnimationPlaying, IsHandPointing) = (constructionSiteRemoving, catalogueButtonFlyIn, handPointing);

    private static bool Nothing() => false;
}
