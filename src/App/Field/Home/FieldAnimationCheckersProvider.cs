using Engine;

namespace App.Field.Home;

/// <summary>Tells which animations are running on the home field. The field sets the checks; without a field nothing is running.</summary>
public static class FieldAnimationCheckersProvider
{
    static FieldAnimationCheckersProvider() => StaticState.Cleared += static () => SetUp(Nothing, Nothing, Nothing);

    public static Func<bool> IsConstructionSiteRemovingAnimationPlaying { get; private set; } = Nothing;
    public static Func<bool> IsSkuCatalogueButtonFlyInAnimationPlaying { get; private set; } = Nothing;

    /// <summary>Whether the hand is pointing at a set, or may do so as soon as the field's changes have been shown.</summary>
    public static Func<bool> IsHandPointing { get; private set; } = Nothing;

    public static void SetUp(Func<bool> constructionSiteRemoving, Func<bool> catalogueButtonFlyIn, Func<bool> handPointing)
    {
        IsConstructionSiteRemovingAnimationPlaying = constructionSiteRemoving;
        IsSkuCatalogueButtonFlyInAnimationPlaying = catalogueButtonFlyIn;
        IsHandPointing = handPointing;
    }

    private static bool Nothing() => false;
}
