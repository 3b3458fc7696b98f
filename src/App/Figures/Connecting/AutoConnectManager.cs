using App.Figures.Connecting.Screens;
using App.Figures.Updating;
using App.Figures.Updating.Screens;
using App.Toys;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Notifications;
using App.UI.Texts;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Connecting;

/// <summary>
/// Belongs to a screen that needs a figure. While it is active and no figure is connected, it shows a notification and
/// connects the nearest figure. Errors and updates are handled on the update screens, which then return to this screen; until then it
/// takes no figure, as these screens wait for a certain one.
/// </summary>
public sealed class AutoConnectManager : Component
{
    private readonly IMoskLogger logger = new MoskLogger<AutoConnectManager>();
    private NotificationBehaviour autoConnectNotification = null!;
    private Action? cancelAutoConnectHandle;
    private IConnectionStateManager connectionStateManager = null!;
    private IFigureModelManager figureModelManager = null!;
    private FriendshipManager friendshipManager = null!;
    private INavigationController navigationController = null!;
    private NotificationProvider notificationProvider = null!;
    private bool isNotificationOnActiveScreen, isScanningForFigure;
    private FigureType figureType = FigureType.Pelto;
    private UiScreenType returnScreenType;
    private ScreenParameter? backParameters;

    /// <summary>Whether a notification is shown while no figure is connected.</summary>
    [Designed] public bool shouldShowNotification = true;

    public void InjectDependencies(IFigureModelManager figureModelManager, IConnectionStateManager connectionStateManager,
        FriendshipManager friendshipManager, INavigationController navigationController, NotificationProvider notificationProvider)
    {
        (this.figureModelManager, this.connectionStateManager) = (figureModelManager, connectionStateManager);
        this.friendshipManager = friendshipManager;
        (this.navigationController, this.notificationProvider) = (navigationController, notificationProvider);
    }

    /// <param name="returnScreen">The screen to which the update screens return.</param>
    public void SetNotificationActiveOnScreen(UiScreenType returnScreen, ScreenParameter? backParams)
    {
        if (isNotificationOnActiveScreen)
        {
            logger.Info("AutoConnect started while already active. Resetting AutoConnect to allow new connections");
            SetNotificationInactive();
        }
        (returnScreenType, backParameters, isNotificationOnActiveScreen) = (returnScreen, backParams, true);
        connectionStateManager.OnFlashingRequired += FlashingRequired;
        connectionStateManager.OnConnectionFailed += ConnectionFailed;
        connectionStateManager.OnConnecting += Connecting;
        connectionStateManager.OnFigureConnected += FigureConnected;
        UpdateNotificationState();
    }

    public void SetNotificationInactive()
    {
        ShowNotification(false);
        isNotificationOnActiveScreen = false;
        connectionStateManager.OnFlashingRequired -= FlashingRequired;
        connectionStateManager.OnConnectionFailed -= ConnectionFailed;
        connectionStateManager.OnConnecting -= Connecting;
        connectionStateManager.OnFigureConnected -= FigureConnected;
        StopAutoConnecting();
    }

    protected override void Created()
    {
        autoConnectNotification = notificationProvider.GetNotificationTemplate(NotificationIdentifier.AutoConnect)
            .Copy<NotificationBehaviour>(Object);
        autoConnectNotification.SetOnClickBehaviour(autoConnectNotification.Get<NotificationResizer>()!.ToggleSize);
        friendshipManager.OnWaitingChanged += SayWhoIsMissing;
        NavigationEventBus.OnScreenChanged.Subscribe(FollowPage);
    }

    protected override void Enabled() => figureModelManager.ConnectedSubscription.Subscribe(ConnectedStateChanged);

    protected override void Disabled()
    {
        connectionStateManager.OnFlashingRequired -= FlashingRequired;
        figureModelManager.ConnectedSubscription.Unsubscribe(ConnectedStateChanged);
    }

    protected override void Destroyed()
    {
        friendshipManager.OnWaitingChanged -= SayWhoIsMissing;
        NavigationEventBus.OnScreenChanged.Unsubscribe(FollowPage);
        if (isNotificationOnActiveScreen) SetNotificationInactive();
    }

    protected override void FocusChanged(bool focused)
    {
        logger.Info($"OnAppFocused: {focused}");
        if (focused && isScanningForFigure) ShowNotification(true);
    }

    private void ConnectedStateChanged(string deviceId, FigureConnectedState state) => UpdateNotificationState();

    private void UpdateNotificationState()
    {
        if (!isNotificationOnActiveScreen) return;
        ShowNotification(!figureModelManager.IsFigureConnected);
        if (figureModelManager.IsFigureConnected) StopAutoConnecting();
        else StartAutoConnecting();
    }

    private void FollowPage(UiScreenType page)
    {
        if (IsHandledElsewhere) StopAutoConnecting();
        else if (isNotificationOnActiveScreen && !figureModelManager.IsFigureConnected) StartAutoConnecting();
    }

    /// <summary>
    /// Whether a screen is open that handles errors and updates itself. An update with two images, for example, is required again after the
    /// first one, and must not return to its beginning.
    /// </summary>
    private bool IsHandledElsewhere => navigationController.ScreenInFront is UiScreenType.DeviceRoster or UiScreenType.DevicePairing
        or UiScreenType.ConnectAgain or UiScreenType.DeviceFlashBegin or UiScreenType.DeviceFlashing or UiScreenType.DeviceFlashFinish
        or UiScreenType.DeviceFlashError or UiScreenType.DeviceFlashFigureDisconnected;

    private void ShowNotification(bool isShown)
    {
        if (!shouldShowNotification || !autoConnectNotification.Exists()) return;
        if (isShown) autoConnectNotification.Show();
        else autoConnectNotification.Hide();
    }

    /// <summary>Friends only play together: one that is found alone waits for the other one.</summary>
    private void SayWhoIsMissing()
    {
        var text = autoConnectNotification.LocalizedTexts.Single();
        text.Term = ""; // a friend is called by its name
        text.Get<Label>()!.ShowComposed(() => friendshipManager is { WaitingFigure: { } waiting, IsFriendNear: false }
            ? FriendshipTexts.SwitchOn(friendshipManager.MissingFriend, waiting.FigureType)
            : "MOSK_UI/Notification Auto Connect".Localize());
    }

    private void StartAutoConnecting()
    {
        if (isScanningForFigure || IsHandledElsewhere) return;
        logger.Info("Start AutoConnect");
        isScanningForFigure = true;
        cancelAutoConnectHandle = connectionStateManager.ConnectToNearestDevice(this, onConnecting: friendshipManager.MakeRoomFor);
    }

    private void StopAutoConnecting()
    {
        if (!isScanningForFigure) return;
        logger.Info("Cancel AutoConnect");
        isScanningForFigure = false;
        cancelAutoConnectHandle?.Invoke();
        cancelAutoConnectHandle = null;
    }

    private void Connecting(FigureType type) => figureType = type;

    /// <summary>Searches again if the figure may not stay, or leaves before its friend has come.</summary>
    private void FigureConnected(IFigureModel figure) => figure.OnDisconnect += _ =>
    {
        if (!isScanningForFigure) return;
        StopAutoConnecting();
        StartAutoConnecting();
    };

    private void FlashingRequired(FigureFlashContainer container) => Open(UiScreenType.DeviceFlashBegin, TransitionConfigType.Appear,
        new ScreenParameterDeviceFlashBegin(returnScreenType, previousScreen: null, shouldDisconnectDeviceOnCancel: true));

    private void ConnectionFailed() => Open(UiScreenType.DeviceFlashError, TransitionConfigType.None,
        new ScreenParameterDeviceFlashError(returnScreenType, figureType, backParameters, shouldDisconnectDeviceOnCancel: true));

    private void Open<T>(UiScreenType screen, TransitionConfigType @out, T parameters) where T : ScreenParameter =>
        Routine.Start(NavigationScreenBase.Ask(() => !isNotificationOnActiveScreen || IsHandledElsewhere
            || navigationController.RequestChangeScreen(screen, @out, TransitionConfigType.SlideInFromBottom, parameters)));
}
