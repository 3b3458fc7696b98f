using App.Data.UserData;
using App.UI.Navigation;
using App.UI.Popups;
using Engine.Content;
using Engine.Objects;
using Engine.Pictures;
using static App.UI.Popups.PopupIcon;

namespace App.Field.Scanning;

/// <summary>
/// Opens two popups: one explains where to find the code, and is shown automatically the first time; the other says that a wrong code was
/// scanned.
/// </summary>
public sealed class QrCodePopupManager : Component
{
    private const float PopupImageHeight = 92;

    private INavigationController navigationController = null!;

    [field: Designed] public NavigationScreenScanQrCode ScreenScanQrCode { get; set; } = null!;

    /// <summary>The animation in the explaining popup.</summary>
    [field: Designed] public SceneObject QrPopupAnimation { get; set; } = null!;

    public void InjectDependencies(INavigationController navigationController) => this.navigationController = navigationController;

    public void TryShowHelp()
    {
        if (YesNoUserSettings.ShowQrHelpAutomatically.IsYes()
            && navigationController.EnteredFromScreenType == UiScreenType.SetCatalogScreen) OpenHelp(displayDontShowAgain: true);
    }

    public void OpenHelp()
    {
        if (!ScreenScanQrCode.IsDelayingScreenChange) OpenHelp(displayDontShowAgain: false);
    }

    public void ShowWrongQrCodeScanned() => OpenPopup(PopupIconType.WrongQrCode,
        new PopupImageData(Packaged.Load<Sprite>("pictures/wrong-code")!, PopupImageHeight, 100, 100),
        new PopupHeaderData("MOSK_BI/Wrong QR code"), new PopupBodyData("MOSK_BI/Find the QR code on the front"));

    private void OpenHelp(bool displayDontShowAgain)
    {
        var (picture, text) = (new PopupEmbeddedViewData(QrPopupAnimation), new PopupBodyData("MOSK_BI/Find the QR code and scan it"));
        if (displayDontShowAgain) OpenPopup(PopupIconType.QrCode, picture, text, new PopupDoNotShowAgainData());
        else OpenPopup(PopupIconType.QrCode, picture, text);
    }

    private void OpenPopup(PopupIconType icon, params IPopupContentData[] content) =>
        navigationController.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(UiScreenType.ScanQrCode, icon, content,
                [new() { TextTerm = "MOSK_UI/Got it", ShouldExecuteBackAction = true }]));
}
