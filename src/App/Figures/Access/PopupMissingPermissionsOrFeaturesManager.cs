using App.Figures.Connecting;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using Engine.Injection;
using Engine.Time;
using Foundation.Logging;
using static App.UI.Popups.PopupIcon;
using static App.UiScreenType;

namespace App.Figures.Access;

/// <summary>
/// While the app is waiting for permissions or features that it needs to find figures, this asks for them one after the other, each in its
/// own popup. It waits while other popups, screen changes or building instructions are open.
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

    /// <summary>The screen that Cancel opens.</summary>
    private UiScreenType cancelScreen;

    /// <summary>The screen below the popups.</summary>
    private UiScreenType previousScreen;

    /// <summary>In the order in which they are requested.</summary>
    private enum Missing { LocationPermission, BluetoothPermission, LocationServices, Bluetooth, Nothing }

    private bool IsOwnPopupShown => navigationModel.IsPopupActive() && navigationModel.CurrentParameters == popup;

    public void InjectDependencies(IAccessHandler accessHandler, IConnectionStateManager? connectionStateManager,
        INavigationController navigationController, INavigationModel navigationModel)
    {
        (this.accessHandler, this.connectionStateManager) = (accessHandler, connectionStateManager);
        (this.navigationController, this.navigationModel) = (navigationController, navigationModel);
        connectionStateManager?.OnPermissionsRequired += PermissionsRequired;
        accessHandler.OnPermissionsOrFeaturesUpdated += AccessUpdated;
    }

    public void Dispose()
    {
        connectionStateManager?.OnPermissionsRequired -= PermissionsRequired;
        accessHandler.OnPermissionsOrFeaturesUpdated -= AccessUpdated;
        end.Cancel();
        end.Dispose();
    }

    private void PermissionsRequired(bool arePermissionsRequired) => UpdatePopup();

    /// <summary>Only updates a popup that is already shown: the state may belong to a search that has ended.</summary>
    private void AccessUpdated(IAccessState state)
    {
        if (IsOwnPopupShown) UpdatePopup();
    }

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
                await Frames.Until(() => !navigationModel.IsInTransition() && navigationModel.CurrentScreenType != Zorv
                    && (!navigationModel.IsPopupActive() || IsOwnPopupShown), end.Token);
                var missing = FindMissing();
                // Only one popup can be open, so the last one closes before the next opens. A refused request is repeated.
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
        if (!accessHandler.HasPermissionsGranted())
            return accessHandler.HasLocationPermission() ? Missing.BluetoothPermission : Missing.LocationPermission;
        if (!accessHandler.HasFeaturesEnabled()) return accessHandler.HasLocationFeature() ? Missing.Bluetooth : Missing.LocationServices;
        return Missing.Nothing;
    }

    private void ClosePopup() =>
        navigationController.RequestChangeScreen(previousScreen, TransitionConfigType.PopupOut, TransitionConfigType.None);

    private bool ShowPopup(Missing missing)
    {
        logger.Debug(
            $"Showing Features/Permissions Popup. Current State: {connectionStateManager!.CurrentState}, "
            + $"Current screen: {navigationModel.CurrentScreenType}.");
        logger.Debug($"Setting previousScreen to: {navigationModel.CurrentScreenType}.");
        previousScreen = navigationModel.CurrentScreenType;
        SetupCancelScreen();
        var hasPermissions = accessHandler.HasPermissionsGranted();
        logger.Debug($"Permissions granted: {hasPermissions}. Features enabled: {accessHandler.HasFeaturesEnabled()}.");
        var (ok, icon, content) = hasPermissions ? GetFeaturePopupData() : GetPermissionPopupData();
        ButtonData[] buttons =
        [
            new() { TextTerm = "MOSK_UI/Ok", StyleType = ButtonStyle.ButtonStyleType.Primary, Action = ok },
            new() { TextTerm = "MOSK_UI/Cancel", StyleType = ButtonStyle.ButtonStyleType.Secondary, Action = CancelPopup },
        ];
        popup = new(previousScreen, icon, content, buttons, (OnExit, true));
        popupAbout = missing;
        return navigationController.RequestChangeScreen(Popup, TransitionConfigType.None, TransitionConfigType.PopupIn, popup);
    }

    private (Action Ok, PopupIconType Icon, IPopupContentData[] Content) GetPermissionPopupData()
    {
        const string headline = "MOSK_UI/Bluetooth Permissions Title", body = "MOSK_UI/Bluetooth Permissions Body Fennix figure";
        logger.Debug(
            $"Getting popup data. Requires Location: {accessHandler.RequiresLocation()}. "
            + $"Has location permission: {accessHandler.HasLocationPermission()}.");
        return accessHandler.HasLocationPermission()
            ? (accessHandler.RequestBluetoothPermission, PopupIconType.Bluetooth,
                CreatePopupContentDataArray(headline, body, "MOSK_UI/Bluetooth Permission", ""))
            : (accessHandler.RequestLocationPermission, PopupIconType.Location,
                CreatePopupContentDataArray(headline, body, "MOSK_UI/Location Services", "MOSK_UI/Bluetooth Rationale"));
    }

    private (Action Ok, PopupIconType Icon, IPopupContentData[] Content) GetFeaturePopupData()
    {
        const string headline = "MOSK_UI/Bluetooth Functionality Title", body = "MOSK_UI/Bluetooth Functionality Body Fennix figure";
        return accessHandler.HasLocationFeature()
            ? (SwitchBluetoothOn, PopupIconType.Bluetooth, CreatePopupContentDataArray(headline, body, "MOSK_UI/Bluetooth On Off", ""))
            : (SwitchLocationOn, PopupIconType.Location,
                CreatePopupContentDataArray(headline, body, "MOSK_UI/Location On Off", "MOSK_UI/Bluetooth Rationale"));
    }

    private static IPopupContentData[] CreatePopupContentDataArray(string headline, string body, string bodyTitle, string rationale) =>
        [new PopupHeaderData(headline), new PopupBodyData(body), new PopupBodyData(bodyTitle), new PopupRationaleData(rationale)];

    private void SwitchBluetoothOn()
    {
        logger.Debug("OK-button pressed on Popup.");
        if (accessHandler.HasFeaturesEnabled())
        {
            logger.Verbose("Features were granted without updating popup. Calling UpdatePopup.");
            UpdatePopup();
            return;
        }
        logger.Verbose("Bluetooth feature not granted. Requesting Bluetooth feature.");
        accessHandler.RequestBluetoothFeature();
    }

    private void SwitchLocationOn()
    {
        logger.Debug("OK-button pressed on Popup.");
        if (accessHandler.HasLocationFeature())
        {
            logger.Verbose("Location Feature was granted without updating popup. Calling UpdatePopup.");
            UpdatePopup();
            return;
        }
        logger.Verbose("Location feature required. Requesting Location feature.");
        accessHandler.RequestLocationFeature();
    }

    /// <summary>Avoids screens that would immediately search for figures again, or that cannot be opened directly.</summary>
    private void SetupCancelScreen()
    {
        var origin = navigationController.EnteredFromScreenType;
        if (origin == Popup) logger.Verbose($"EnteredFromScreenType == {origin}. CancelScreen remains {cancelScreen}.");
        else
        {
            cancelScreen = origin is DeviceFlashFigureDisconnected or ConnectAgain ? DeviceRoster : origin;
            logger.Verbose($"CancelScreen set to: {cancelScreen}.");
        }
        switch (cancelScreen)
        {
            case VideoContent:
                logger.Verbose("Permission/Feature request cancel return screen cannot be Video Content. Changing it to Field.");
                cancelScreen = FieldUi;
                break;
            case Zorv:
                logger.Verbose("Permission/Feature request cancel return screen cannot be ZORV. Changing it to TrainingGroup.");
                cancelScreen = TrainingGroup;
                break;
            case DeviceFlashing or DeviceFlashBegin:
                logger.Verbose("Permission/Feature request cancel return screen is changing to DeviceRoster.");
                cancelScreen = DeviceRoster;
                break;
            case 0:
                cancelScreen = navigationModel.LastMainScreenType is not 0 and var main ? main : FieldUi;
                break;
        }
        // A link may have led away from the screen before this one, and its way back is gone.
        var isGone = cancelScreen == origin && navigationModel.ScreenHistory.All(entry => entry.UiScreenType != origin);
        if (isGone || !navigationController.CanComeBackTo(cancelScreen)) cancelScreen = FieldUi;
        logger.Verbose($"CancelScreen is now: {cancelScreen}.");
    }

    private void CancelPopup()
    {
        logger.Debug("Cancel button pressed on Popup.");
        var (hasPermissions, hasFeatures) = (accessHandler.HasPermissionsGranted(), accessHandler.HasFeaturesEnabled());
        if (hasPermissions && hasFeatures)
        {
            logger.Verbose("All permissions and features are enabled. Updating popup without force exiting device roster.");
            UpdatePopup();
            return;
        }
        logger.Verbose(
            $"Permission/Feature request was cancelled. Permissions granted = {hasPermissions}. Features enabled = {hasFeatures}. "
            + $"Returning to screen = {cancelScreen}.");
        if (cancelScreen == ScanQrCode) cancelScreen = FieldUi;
        Leave(cancelScreen);
    }

    private void OnExit() => Leave(FieldUi);

    private void Leave(UiScreenType target) =>
        navigationController.RequestChangeScreen(target, TransitionConfigType.PopupOut, TransitionConfigType.None);
}

internal sealed class PopupMissingPermissionsOrFeaturesInstaller : Installer
{
    public override void InstallBindings() => Bind<PopupMissingPermissionsOrFeaturesManager>().AtOnce();
}
