using App.UI.Buttons;
using App.UI.Navigation.Screens;

namespace App.UI.Popups;

/// <summary>
/// Describes a popup. Create a new description with new buttons for every request: the popup adds its return to the buttons' actions, and
/// keeps the state of check boxes in the content.
/// </summary>
public sealed class ScreenParameterPopup(
    UiScreenType returnScreen, PopupIcon.PopupIconType popupIconType, IPopupContentData[] popupContentData, ButtonData[] buttonsData,
    (Action? Action, bool ReplacesReturn) backBehaviour = default, bool isLineVisible = false,
    ScreenParameter? returnScreenParameters = null) : ScreenParameter
{
    /// <summary>The screen that opens when the popup closes.</summary>
    public UiScreenType ReturnScreen { get; } = returnScreen;
    public PopupIcon.PopupIconType PopupIconType { get; } = popupIconType;
    public IReadOnlyList<IPopupContentData> PopupContentData { get; } = popupContentData;

    /// <summary>The main button first.</summary>
    public IReadOnlyList<ButtonData> ButtonsData { get; } = buttonsData;

    /// <summary>
    /// The behaviour of the back key and of returning buttons: return and then run the action, or run only the action. If the return is
    /// replaced by no action, the back key is ignored.
    /// </summary>
    public (Action? Action, bool ReplacesReturn) BackBehaviour { get; } = backBehaviour;
    public bool IsLineVisible { get; } = isLineVisible;

    /// <summary>If null, the return screen gets its last parameters again.</summary>
    public ScreenParameter? ReturnScreenParameters { get; } = returnScreenParameters;
}
