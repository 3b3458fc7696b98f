using App.ConnectionManagement;
using App.ConnectionManagement.Access;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using static App.UI.Navigation.UiScreenType;
using static App.UI.Popups.PopupIcon;

namespace App.UI.Popups;

/// <summary>
/// While the app waits for what it needs to find figures, this asks for one missing thing after the other, each on a page
/// of its own. Other popups and running changes come first.
/// </summary>
internal sealed class PopupMissingPermissionsOrFeaturesManager : IDisposable
{
    private readonly IMoskLogger logger = new MoskLogger<PopupMissingPermissionsOrFeaturesManager>();
    private IAccessHandler accessHandler = null!;
    private IConnectionStateManager? connectionStateManager;
    private INavigationController navigationController = null!;
    private INavigationModel navigationModel = null!;
    private readonly CancellationTokenSource end = new();
    private ScreenParameterPopup? popup;
    private Missing popupAbout;
    private bool needsUpdate, isUpdating;

    /// <summary>Where Cancel leads.</summary>
    private UiScreenType cancelScreen;

    /// <summary>The screen under the pages.</summary>
    private UiScreenType previousScreen;

    /// <summary>In the order in which they are asked for.</summary>
    private enum Missing { LocationPermission, BluetoothPermission, LocationServices, Bluetooth, Nothing }

    private bool IsOwnPopupShown => navigationModel.IsPopupActive() && navigationModel.CurrentParameters == popup;

    public void InjectDependencies(IAccessHandler accessHandler, IConnectionStateManager? connectionStateManager,
        INavigationController navigationController, INavigationModel navigationModel)
    {
        (this.accessHandler, this.connectionStateManager) = (accessHandler, connectionStateManager);
        (this.navigationController, this.navigationModel) = (navigationController, navigationModel);
        connectionStateManager?.OnPermissionsRequired += PermissionsRequired;
    }

    public void Dispose()
    {
        connectionStateManager?.OnPermissionsRequired -= PermissionsRequired;
        end.Cancel();
        end.Dispose();
    }

    private void PermissionsRequired(bool arePermissionsRequired) => UpdatePopup();

    private void UpdatePopup()
    {
        needsUpdate = true;
        if (!isUpdating) UpdatePopupAsync().Unawaited();
    }

    private async Task UpdatePopupAsync()
    {
        isUpdating = true;
        try
        {
            while (needsUpdate)
            {
                await Frames.Until(() => !navigationModel.IsInTransition() && (!navigationModel.IsPopupActive() || IsOwnPopupShown), end.Token);
                var missing = FindMissing();
                // Only one popup can be open: the last page goes before the next comes. A refused request is made again.
                if (IsOwnPopupShown && missing != popupAbout) ClosePopup();
                else needsUpdate = !IsOwnPopupShown && missing != Missing.Nothing && !ShowPopup(missing);
                if (needsUpdate) await Frames.Next(end.Token);
            }
        }
        finally { isUpdating = false; }
    }

    private Missing FindMissing()
    {
        if (connectionStateManager!.CurrentState == State.Idling) return Missing.Nothing;
        if (!accessHandler.HasPermissionsGranted()) return accessHandler.HasLocationPermission() ? Missing.BluetoothPermission : Missing.LocationPermission;
        if (!accessHandler.HasFeaturesEnabled()) return accessHandler.HasLocationFeature() ? Missing.Bluetooth : Missing.LocationServices;
        return Missing.Nothing;
    }

    private void ClosePopup() =>
        navigationController.RequestChangeScreen(previousScreen, TransitionConfigType.PopupOut, TransitionConfigType.None, deactivateOriginScreen: false);

    private bool ShowPopup(Missing missing)
    {
        previousScreen = navigationModel.CurrentScreenType;
        logger.Debug($"Showing Features/Permissions Popup. Current State: {connectionStateManager!.CurrentState}, Current screen: {previousScreen}.");
        SetupCancelScreen();
        ButtonData[] buttons =
        [
            new() { TextTerm = "MOSK_UI/Ok", StyleType = ButtonStyle.ButtonStyleType.Primary, Action = () => Request(missing) },
            new() { TextTerm = "MOSK_UI/Cancel", StyleType = ButtonStyle.ButtonStyleType.Secondary, Action = CancelPopup },
        ];
        var icon = missing is Missing.LocationPermission or Missing.LocationServices ? PopupIconType.Location : PopupIconType.Bluetooth;
        (popup, popupAbout) = (new(previousScreen, icon, ContentAbout(missing), buttons, (OnExit, true), isLineVisible: false, returnScreenParameters: null), missing);
        return navigationController.RequestChangeScreen(Popup, TransitionConfigType.None, TransitionConfigType.PopupIn, popup,
            usePreviousParameters: true, deactivateOriginScreen: false, notificationToShowOnOpen: null);
    }

    private static IPopupContentData[] ContentAbout(Missing missing)
    {
        const string permissions = "MOSK_UI/Bluetooth Permissions Title", permissionsBody = "MOSK_UI/Bluetooth Permissions Body Fennix figure";
        const string features = "MOSK_UI/Bluetooth Functionality Title", featuresBody = "MOSK_UI/Bluetooth Functionality Body Fennix figure";
        const string rationale = "MOSK_UI/Bluetooth Rationale";
        return missing switch
        {
            Missing.LocationPermission => CreatePopupContentDataArray(permissions, permissionsBody, "MOSK_UI/Location Services", rationale),
            Missing.BluetoothPermission => CreatePopupContentDataArray(permissions, permissionsBody, "MOSK_UI/Bluetooth Permission", ""),
            Missing.LocationServices => CreatePopupContentDataArray(features, featuresBody, "MOSK_UI/Location On Off", rationale),
            _ => CreatePopupContentDataArray(features, featuresBody, "MOSK_UI/Bluetooth On Off", ""),
        };
    }

    private static IPopupContentData[] CreatePopupContentDataArray(string headline, string body, string bodyTitle, string rationale) =>
        [new PopupHeaderData(headline), new PopupBodyData(body), new PopupBodyData(bodyTitle), new PopupRationaleData(rationale)];

    /// <summary>Unless it has been given meanwhile.</summary>
    private void Request(Missing missing)
    {
        logger.Debug("OK-button pressed on Popup.");
        if (FindMissing() != missing) UpdatePopup();
        else switch (missing)
        {
            case Missing.LocationPermission: accessHandler.RequestLocationPermission(); break;
            case Missing.BluetoothPermission: accessHandler.RequestBluetoothPermission(); break;
            case Missing.LocationServices: accessHandler.RequestLocationFeature(); break;
            case Missing.Bluetooth: accessHandler.RequestBluetoothFeature(); break;
        }
    }

    /// <summary>Never to a screen that would ask for figures again at once, or that cannot be entered from the side.</summary>
    private void SetupCancelScreen()
    {
        var origin = navigationController.EnteredFromScreenType;
        if (origin != Popup) cancelScreen = origin;
        cancelScreen = cancelScreen switch
        {
            DeviceFlashFigureDisconnected or ConnectAgain or DeviceFlashing or DeviceFlashBegin => DeviceRoster,
            VideoContent => FieldUi,
            Zorv => TrainingGroup,
            0 when navigationModel.LastMainScreenType is not 0 and var main => main,
            0 => FieldUi,
            _ => cancelScreen,
        };
        logger.Verbose($"CancelScreen is now: {cancelScreen}.");
    }

    private void CancelPopup()
    {
        logger.Debug("Cancel button pressed on Popup.");
        if (accessHandler.HasPermissionsGranted() && accessHandler.HasFeaturesEnabled())
        {
            logger.Verbose("All permissions and features are enabled. Updating popup without force exiting device roster.");
            UpdatePopup();
            return;
        }
        if (cancelScreen is ScanQrCode or DeepLinkIntro) cancelScreen = FieldUi;
        logger.Verbose($"Permission/Feature request was cancelled. Returning to screen = {cancelScreen}");
        Leave(cancelScreen);
    }

    private void OnExit() => Leave(FieldUi);

    private void Leave(UiScreenType target) =>
        navigationController.RequestChangeScreen(target, TransitionConfigType.PopupOut, TransitionConfigType.None, deactivateOriginScreen: false);
}

internal sealed class PopupMissingPermissionsOrFeaturesInstaller : Installer
{
    public override void InstallBindings() => Bind<PopupMissingPermissionsOrFeaturesManager>().AtOnce();
}
