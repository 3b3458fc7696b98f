using App.SocialContent;

namespace App.UI.Navigation.Screens.MyCreations;

public sealed class ScreenParameterUserCreation : ScreenParameter
{
    /// <summary>The creation to show.</summary>
    public MoskInspirationContentData? MoskInspirationContentData { get; set; }

    /// <summary>The screen from which the page was opened.</summary>
    public UiScreenType? ReturnScreenType { get; set; }
}
