using App.Audio;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;

namespace App.UI.Popups;

/// <summary>The one screen for all popups. Each time it opens it is built anew from what its caller describes.</summary>
public sealed class NavigationScreenPopup : NavigationScreenGeneric<ScreenParameterPopup>
{
    [field: Designed] public PopupIconManager PopupIconManager { get; set; } = null!;
    [field: Designed] public PopupButtonManager PopupButtonManager { get; set; } = null!;
    [field: Designed] public PopupContentManager PopupContentManager { get; set; } = null!;
    [field: Designed] public PopupSizeManager PopupSizeManager { get; set; } = null!;
    [field: Designed] public ScrollView ScrollRect { get; set; } = null!;

    /// <summary>All that can be pressed.</summary>
    [field: Designed] public UiGroup Panel { get; set; } = null!;

    private ScreenParameterPopup? screenParameters;
    private Action? onBack;

    /// <summary>For the back key and for every button that goes back.</summary>
    public override void Return() => onBack?.Invoke();

    public override void OnTransitionInStart()
    {
        // Until it is there it cannot leave either: a button would act, and the popup stay.
        Panel.Usable = false;
        if (screenParameters is not null) SetupPopup(screenParameters);
        FeedbackEventBus.PopupAppearing.Publish();
    }

    public override void OnTransitionInEnd() => Panel.Usable = true;

    /// <summary>Builds one while the program loads, so that the first popup opens as quickly as all others.</summary>
    protected override void Created() => SetupPopup(new(0, PopupIcon.PopupIconType.Bluetooth,
        [new PopupHeaderData("MOSK_UI/Done"), new PopupBodyData("MOSK_UI/Done")], [new() { TextTerm = "MOSK_UI/Ok" }], default, false, null));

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
            button.Action -= Return; // the same popup may come in a second time
            button.Action += Return;
        }
    }

    private void SetReturnBehaviour((Action? Action, bool ReplacesReturn) behaviour) =>
        onBack = behaviour.ReplacesReturn ? behaviour.Action : (Action)DefaultReturnAction + behaviour.Action;

    private void DefaultReturnAction()
    {
        if (screenParameters is not { } popup) return;
        NavigationController.RequestChangeScreen(popup.ReturnScreen, TransitionConfigType.PopupOut, TransitionConfigType.None,
            popup.ReturnScreenParameters, usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
    }
}
