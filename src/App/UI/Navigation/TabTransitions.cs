using static App.UI.Navigation.TransitionConfigType;

namespace App.UI.Navigation;

/// <summary>The transition from one base screen to another, which replaces the requested one: the tabs lie side by side.</summary>
internal static class TabTransitions
{
    public static TransitionConfigType GetOverrideTransition(UiScreenType origin, UiScreenType target) => (target, origin) switch
    {
        (UiScreenType.Community, UiScreenType.LocalUserCreationOverview) => SlideOutToBottom,
        (UiScreenType.Community, UiScreenType.FieldUi) => FieldToCommunity,
        (UiScreenType.Community, UiScreenType.PlayCenter) => PlayCenterToCommunity,
        (UiScreenType.FieldUi, UiScreenType.Community) => CommunityToField,
        (UiScreenType.FieldUi, UiScreenType.PlayCenter) => PlayCenterToField,
        (UiScreenType.PlayCenter, UiScreenType.Community) => CommunityToPlayCenter,
        (UiScreenType.PlayCenter, UiScreenType.FieldUi) => FieldToPlayCenter,
        _ => FadeToBlack,
    };
}
