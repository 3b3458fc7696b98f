namespace App.UI.Popups;

/// <summary>The maximum sizes of popups, in points.</summary>
public static class PopupConstraints
{
    public const float MaxPopupWidth = 564, MaxPopupHeight = 318, MaxContentWidth = 375, MaxContentHeight = 168.76f;
    public const int Spacing = 24, MarginVertical = 32, MarginHorizontal = 40, MaxLinebreaks = 6;
}
