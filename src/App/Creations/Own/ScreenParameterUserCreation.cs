using App.Creations.SocialContent;
using App.UI.Navigation.Screens;

namespace App.Creations.Own;

public sealed class ScreenParameterUserCreation : ScreenParameter
{
    /// <summary>The creation to show.</summary>
    public MoskInspirationContentData? MoskInspirationContentData { get; set; }

    /// <summary>The screen from which the page was opened.</summary>
    public UiScreenType? ReturnScreenType { get; set; }
}
