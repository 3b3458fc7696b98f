namespace App.UI.Navigation;

/// <summary>The bars that a screen can ask for.</summary>
public enum UiNavigationBarType
{
    MainNavigationBar = 1,
    TovanBar = 2,
    PlayPortalBar = 3,
    InvisiblePlayPortal = 4,
    InternetConnection = 9,
    DeepLinking = 12,
}
