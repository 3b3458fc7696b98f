using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;

namespace App.UI.Popups;

/// <summary>
/// Describes a whole popup. Make a new one, with new buttons, for every request: the popup adds its own return to the
/// buttons' actions and keeps the state of check boxes in the content.
/// </summary>
public sealed class ScreenParameterPopup(
    UiScreenType returnScreen, PopupIcon.PopupIconType popupIconType, IPopupContentData[] popupContentData, ButtonData[] buttonsData,
    (Action? Action, bool ReplacesReturn) backBehaviour, bool isLineVisible, ScreenParameter? returnScreenParameters) : ScreenParameter
{
    /// <summary>Where closing the popup leads.</summary>
    public UiScreenType ReturnScreen { get; } = returnScreen;
    public PopupIcon.PopupIconType PopupIconType { get; } = popupIconType;
    public IReadOnlyList<IPopupContentData> PopupContentData { get; } = popupContentData;

    /// <summary>The main action first.</summary>
    public IReadOnlyList<ButtonData> ButtonsData { get; } = buttonsData;

    /// <summary>
    /// What the back key and the buttons that go back do: return and then run the action, or run only the action. With
    /// no action to replace the return, the back key is ignored.
    /// </summary>
    public (Action? Action, bool ReplacesReturn) BackBehaviour { get; } = backBehaviour;
    public bool IsLineVisible { get; } = isLineVisible;

    /// <summary>Without them the return screen gets its last ones again.</summary>
    public ScreenParameter? ReturnScreenParameters { get; } = returnScreenParameters;
}
