using App.Audio;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups;

/// <summary>The screen for all popups. At each opening it is rebuilt from the caller's description.</summary>
public sealed class NavigationScreenPopup : NavigationScreenGeneric<ScreenParameterPopup>
{
    [field: Designed] public PopupIconManager PopupIconManager { get; set; } = null!;
    [field: Designed] public PopupButtonManager PopupButtonManager { get; set; } = null!;
    [field: Designed] public PopupContentManager PopupContentManager { get; set; } = null!;
    [field: Designed] public PopupSizeManager PopupSizeManager { get; set; } = null!;
    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;

    /// <summary>Contains all buttons of the popup.</summary>
    [field: Designed] public UiGroup Panel { get; set; } = null!;

    private ScreenParameterPopup? screenParameters;
    private Action? onBack;

    public override bool CanComeBack => false;

    /// <summary>Called by the back key and by every button that returns.</summary>
    public override void Return() => onBack?.Invoke();

    public override void OnTransitionInStart()
    {
        // The popup cannot close before it has arrived: a button would run its action, and the popup would stay.
        Panel.Usable = false;
        if (screenParameters is not null) SetupPopup(screenParameters);
        FeedbackEventBus.PopupAppearing.Publish();
    }

    public override void OnTransitionInEnd() => Panel.Usable = true;

    /// <summary>Builds a popup while the program loads, so that the first one opens as quickly as later ones.</summary>
    protected override void Created() => SetupPopup(new(0, PopupIcon.PopupIconType.Bluetooth,
        [new PopupHeaderData("MOSK_UI/Done"), new PopupBodyData("MOSK_UI/Done")], [new() { TextTerm = "MOSK_UI/Ok" }], default,
        false, null));

    protected override void SetSpecificParameters(ScreenParameterPopup? parameters) => screenParameters = parameters;

    private void SetupPopup(ScreenParameterPopup parameters)
    {
        AppendBackActionToButtonsData(parameters.ButtonsData);
        SetReturnBehaviour(parameters.BackBehaviour);
        PopupIconManager.UpdatePopupIcon(parameters.PopupIconType);
        PopupIconManager.SetIconLine(parameters.IsLineVisible);
        PopupButtonManager.CreateButtons(parameters.ButtonsData);
        PopupContentManager.SetContent(parameters.PopupContentData);
        PopupSizeManager.ResizePopup();
        ScrollRect.Position = new(0, 1);
    }

    private void AppendBackActionToButtonsData(IReadOnlyList<ButtonData> buttons)
    {
        foreach (var button in buttons)
        {
            if (!button.ShouldExecuteBackAction) continue;
            button.Action -= Return; // the same description may be shown a second time
            button.Action += Return;
        }
    }

    private void SetReturnBehaviour((Action? Action, bool ReplacesReturn) behaviour) =>
        onBack = behaviour.ReplacesReturn ? behaviour.Action : (Action)DefaultReturnAction + behaviour.Action;

    private void DefaultReturnAction()
    {
        if (screenParameters is not { } popup) return;
        NavigationController.RequestChangeScreen(popup.ReturnScreen, TransitionConfigType.PopupOut, TransitionConfigType.None,
            popup.ReturnScreenParameters);
    }
}
