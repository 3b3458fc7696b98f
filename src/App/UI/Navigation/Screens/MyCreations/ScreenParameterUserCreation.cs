using App.SocialContent;

namespace App.UI.Navigation.Screens.MyCreations;

public sealed class ScreenParameterUserCreation : ScreenParameter
{
    /// <summary>The level to show.</summary>
    public MoskInspirationContentData? MoskInspirationContentData { get; set; }

    /// <summary>Where it was opened from.</summary>
    public UiScreenType? ReturnScreenType { get; set; }
}
