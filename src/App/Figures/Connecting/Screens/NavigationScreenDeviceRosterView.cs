using System.Collections;
using App.Figures.Access;
using App.Figures.Connecting.Screens.Cards;
using App.Toys;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using DeviceSdk.Devices;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;

namespace App.Figures.Connecting.Screens;

/// <summary>
/// All figures that advertise themselves. A tap on a card connects one; while there is none, the screen shows how to find one.
/// </summary>
public sealed class NavigationScreenDeviceRosterView : NavigationScreenGeneric<ScreenParameterDevicePairing>, IDeviceRosterView
{
    private const float VideoVolume = 0.1f;
    private const double SecondsUntilPairing = 1, SecondsUntilHelpGoes = 2, LongestWaitForFigure = 5;
    private const int CardsInSight = 3;
    private const float NarrowGap = 4;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenDeviceRosterView>();

    /// <summary>Keyed by device id, in the order in which they were found.</summary>
    private readonly OrderedDictionary<string, DeviceConnectionCardView> availableDeviceViews = [];
    private IConnectionStateManager connectionStateManager = null!;
    private IFigureModelManager figureModelManager = null!;
    private FriendshipManager friendshipManager = null!;
    private KnownFriends knownFriends = null!;
    private IAccessHandler? access;
    private ScreenParameterDevicePairing parameters = new();

    /// <summary>Between two cards, in points.</summary>
    private float gap;

    /// <summary>The device that is being connected because its card was tapped.</summary>
    private IZEKODevice? connectingDevice;

    [Designed] public string videoAddress = "";
    [Designed] public Engine.Media.VideoPlayer videoPlayer = null!;
    [Designed] public TexturePicture videoPicture = null!;
    [Designed] public SceneObject deviceSelector = null!, content = null!;
    [Designed] public BluetoothAdvertising bluetoothAdvertising = null!;

    /// <summary>Says what is missing, and asks for it. Shown as long as no figure can be found without it.</summary>
    [Designed] public Button accessButton = null!;
    [field: Designed] public HelpButton HelpButton { get; set; } = null!;
    [field: Designed] public Button CloseButton { get; set; } = null!;
    [field: Designed] public Label Title { get; set; } = null!;

    private bool IsCurrent => NavigationController.CurrentScreenType == ScreenType;

    public void InjectDependencies(IConnectionStateManager connectionStateManager, IFigureModelManager figureModelManager,
        FriendshipManager friendshipManager, KnownFriends knownFriends, IAccessHandler? access)
    {
        this.connectionStateManager = connectionStateManager;
        this.figureModelManager = figureModelManager;
        this.friendshipManager = friendshipManager;
        this.knownFriends = knownFriends;
        this.access = access;
        connectionStateManager.SetRosterScreen(this);
    }

    public void DeviceFound(IZEKODevice device, string? deviceName, FigureType figureType)
    {
        if (!IsCurrent || availableDeviceViews.ContainsKey(device.DeviceID)) return;
        logger.Debug($"Roster: Device found: {device.DeviceID}");
        CreateCardOrRevealFriend(device);
    }

    public void DeviceStoppedAdvertising(IZEKODevice device)
    {
        logger.Debug($"Roster: Device stopped advertising: {device.DeviceID}");
        HideFriend(device.DeviceID);
        RemoveCard(device.DeviceID);
        if (IsCurrent) ShowKnownDevices(); // a friend that shared another figure's card now needs its own
    }

    public override void OnTransitionInStart()
    {
        connectingDevice = null;
        // A question, such as that for Bluetooth, has interrupted the attempt.
        foreach (var card in availableDeviceViews.Values.Where(static card => card.IsConnecting)) card.SetReady();
        foreach (var figure in figureModelManager.FigureModels) ShowConnected(figure.Device);
        WaitingChanged(); // behind the help, for example
        ShowKnownDevices();
        ShowMissingAccess(connectionStateManager.IsAccessMissing);
        (videoPlayer.Source, videoPlayer.Volume, videoPlayer.Loops) = (Packaged.File(videoAddress) ?? "", VideoVolume, true);
        videoPlayer.Play();
    }

    public override void OnTransitionInEnd()
    {
        connectionStateManager.OnStateChanged += StateChanged;
        if (connectionStateManager.CurrentState is State.Idling or State.Scanning or State.AwaitingPermissions)
            connectionStateManager.StartScanning(this);
        else ShowFriendJoining();
        if (parameters.PreviousScreenType != UiScreenType.DeviceRosterHelp && availableDeviceViews.Count == 0) HelpButton.EnableHelp();
    }

    public override void OnTransitionOutStart() => connectionStateManager.OnStateChanged -= StateChanged;

    public override void OnTransitionOutEnd()
    {
        NavigationController.EnableTouchInput(true);
        videoPlayer.Pause();
    }

    public override void OnCleanUp()
    {
        if (connectionStateManager.CurrentState is State.Scanning or State.AwaitingPermissions) connectionStateManager.Cancel(this);
        base.OnCleanUp();
    }

    public override void Return()
    {
        if (availableDeviceViews.Values.Any(static card => card.IsConnecting)) return;
        switch (NavigationController.WayBack)
        {
            case UiScreenType.ScanQrCode:
                NavigationController.RequestChangeScreen(UiScreenType.FieldUi);
                break;
            case UiScreenType.TrainingGroup when NavigationController.CanChangeScreen(UiScreenType.TrainingGroup):
                NavigationController.ActivateViewBehind(UiScreenType.TrainingGroup, null);
                NavigationController.RequestChangeScreen(UiScreenType.TrainingGroup, TransitionConfigType.SlideOutToBottom,
                    TransitionConfigType.None, deactivateOriginScreen: true);
                break;
            default:
                Return(parameters.ReturnTargetTransitionOut, parameters.ReturnTargetTransitionIn, parameters: null,
                    deactivateOriginScreen: true);
                break;
        }
    }

    protected override void SetSpecificParameters(ScreenParameterDevicePairing? parameters)
    {
        HelpButton.DisableHelp();
        if (parameters is null) logger.Warning("No specific parameters set. Setting ReturnScreenType to FieldUi.");
        this.parameters = parameters ?? new() { ReturnScreenType = UiScreenType.FieldUi };
    }

    protected override void Created()
    {
        gap = content.Get<Row>()!.Spacing;
        ShowDeviceSelector(false);
        CloseButton.Clicked += Return;
        accessButton.Clicked += connectionStateManager.AskForAccess;
        connectionStateManager.OnPermissionsRequired += ShowMissingAccess;
        HelpButton.SetOnClick(GoToHelp);
        videoPlayer.Prepared += player => videoPicture.Texture = player.Texture;
        figureModelManager.ConnectedSubscription.Subscribe(ConnectedStateChanged);
        friendshipManager.OnWaitingChanged += WaitingChanged;
    }

    protected override void Enabled() => Run(LayOutTitle());

    /// <summary>The cards stay until the next screen has covered them.</summary>
    protected override void Disabled()
    {
        foreach (var id in availableDeviceViews.Keys.ToArray()) RemoveCard(id);
    }

    protected override void Destroyed()
    {
        figureModelManager.ConnectedSubscription.Unsubscribe(ConnectedStateChanged);
        friendshipManager.OnWaitingChanged -= WaitingChanged;
        connectionStateManager.OnPermissionsRequired -= ShowMissingAccess;
    }

    private IEnumerator LayOutTitle()
    {
        yield return null;
        Title.Rect.LayoutNow();
    }

    /// <summary>Skips figures that are connected to another device, and other toys.</summary>
    private void ShowKnownDevices()
    {
        foreach (var device in connectionStateManager.KnownDevices)
            if (device.State == DeviceState.DisconnectedAdvertising && device.IsConnectionAllowed()) CreateCardOrRevealFriend(device);
    }

    private void CreateCardOrRevealFriend(IZEKODevice device)
    {
        if (availableDeviceViews.ContainsKey(device.DeviceID)) return;
        var code = device.FriendshipCode;
        // A third figure can have the same code, and gets a card of its own.
        if (device.HasFriend() && availableDeviceViews.Values.OfType<DeviceFriendConnectionCardView>()
            .FirstOrDefault(card => card.FriendshipCode == code && (card.Friend ?? device.DeviceID) == device.DeviceID) is { } friend)
        {
            logger.Debug($"Found friend card on roster based on code {code}");
            friend.RevealFriend(device);
            knownFriends.Remember(friend.Device.GetFigureType(), device.GetFigureType(), code);
            return;
        }
        var isAlone = !device.HasFriend() || code == friendshipManager.AppFriendshipCode && !IsWaiting(device);
        if (isAlone && device.HasFriend())
            logger.Info($"Device advertising with app friendCode. Invalid case, don't display friend card! code: {code}");
        ShowDeviceSelector(true);
        var card = isAlone ? Templates.Copy<DeviceConnectionCardView>(content) : Templates.Copy<DeviceFriendConnectionCardView>(content);
        card.Object.Name = device.DeviceID;
        card.AddOnClickBehaviour(() => CardClicked(card));
        card.SetupView(device);
        if (card is DeviceFriendConnectionCardView pair) pair.ShowMissingFriend(knownFriends.FriendOf(device));
        availableDeviceViews.Add(device.DeviceID, card);
        ArrangeCards();
    }

    private void ShowConnected(IZEKODevice device)
    {
        CreateCardOrRevealFriend(device);
        if (availableDeviceViews.TryGetValue(device.DeviceID, out var card) && !card.IsConnected) card.SetConnected();
        PointAtNextStep();
    }

    private bool IsWaiting(IZEKODevice device) => friendshipManager.WaitingFigure?.DeviceID == device.DeviceID;

    /// <summary>A tap on the card of the figure that waits for its friend continues its pairing.</summary>
    private void ShowWaitingFigure()
    {
        if (friendshipManager.WaitingFigure?.Device is not { } device) return;
        CreateCardOrRevealFriend(device);
        if (availableDeviceViews.TryGetValue(device.DeviceID, out var card))
            card.SetWaiting(friendshipManager.MissingFriend, friendshipManager.IsFriendNear);
        PointAtNextStep();
    }

    private void WaitingChanged()
    {
        if (!IsCurrent) return;
        foreach (var card in availableDeviceViews.Values.Where(card =>
            card.IsWaiting && !IsWaiting(card.Device) && !figureModelManager.IsDeviceConnected(card.Device.DeviceID)).ToArray())
            RemoveCard(card.Device.DeviceID);
        ShowWaitingFigure();
    }

    /// <summary>A friend that shares another figure's card may go alone.</summary>
    private void HideFriend(string id)
    {
        foreach (var card in availableDeviceViews.Values.OfType<DeviceFriendConnectionCardView>())
            if (card.Friend == id) card.HideFriend();
    }

    private void RemoveCard(string id)
    {
        var isThere = availableDeviceViews.Remove(id, out var card);
        logger.Debug($"View available?: {isThere}");
        if (!isThere) return;
        if (Object.ActiveInScene) card!.Get<DeviceConnectionCardAnimation>()!.Leave(Object);
        else card!.Object.Destroy();
        ArrangeCards();
        if (availableDeviceViews.Count == 0) ShowDeviceSelector(false);
    }

    /// <summary>Keeps the edge of a partly visible card in sight, so that the user notices there are more.</summary>
    private void ArrangeCards()
    {
        PointAtNextStep();
        content.Get<Row>()!.Spacing = availableDeviceViews.Count > CardsInSight ? NarrowGap : gap;
    }

    /// <summary>Highlights the first card that can be connected.</summary>
    private void PointAtNextStep()
    {
        var next = availableDeviceViews.Values.FirstOrDefault(static card => card is { IsConnected: false, IsWaiting: false });
        foreach (var card in availableDeviceViews.Values) card.IsNextStep = card == next;
    }

    private void ShowMissingAccess(bool isMissing)
    {
        accessButton.Object.Active = isMissing;
        accessButton.Label().Get<Localize>()!.SetTerm(access is null || access.HasPermissionsGranted()
            ? "MOSK_UI/Bluetooth Functionality Title" : "MOSK_UI/Bluetooth Permissions Title");
    }

    private void ShowDeviceSelector(bool isShown)
    {
        if (deviceSelector.Active == isShown) return;
        deviceSelector.Active = isShown;
        bluetoothAdvertising.ShowTwoFigureIllustration(!isShown);
        if (isShown) Routine.Start(TurnHelpOff());
        else if (IsCurrent) HelpButton.EnableHelp();

        IEnumerator TurnHelpOff()
        {
            yield return Wait.Seconds(SecondsUntilHelpGoes);
            if (this.Exists() && deviceSelector.Active) HelpButton.DisableHelp();
        }
    }

    /// <summary>Blocks touches until the next screen has arrived, or the attempt ends without one.</summary>
    private void CardClicked(DeviceConnectionCardView card)
    {
        if (card.IsWaiting)
        {
            Run(Ask(() => !IsCurrent || GoToPairing(card.Device)));
            return;
        }
        NavigationController.EnableTouchInput(false);
        card.SetConnecting();
        Run(Connect(card));
    }

    /// <summary>
    /// The app may not be scanning yet. And a figure that was gone for a moment, as while Bluetooth is off, comes back as another device.
    /// </summary>
    private IEnumerator Connect(DeviceConnectionCardView card)
    {
        for (var until = Clock.Now + LongestWaitForFigure; Clock.Now < until && IsToConnect()
            && connectionStateManager.CurrentState is State.AwaitingPermissions or State.Scanning;)
        {
            if (connectionStateManager.CurrentState == State.Scanning
                && connectionStateManager.KnownDevices.FirstOrDefault(known => known.DeviceID == card.Device.DeviceID) is { } device)
            {
                friendshipManager.MakeRoomFor(device);
                logger.Info($"Connecting to device: {device.DeviceID}");
                connectingDevice = device;
                if (connectionStateManager.ConnectManually(device)) yield break;
                connectingDevice = null; // the app will be scanning again soon
            }
            yield return null;
            if (!IsCurrent) yield break;
        }
        if (IsToConnect()) card.SetReady();
        NavigationController.EnableTouchInput(true);
        if (card.IsWaiting) CardClicked(card);

        // The app may have connected it by itself, as the friend of another one, or to wait for its own.
        bool IsToConnect() => availableDeviceViews.ContainsValue(card) && card is { IsConnected: false, IsWaiting: false };
    }

    private void StateChanged(State state)
    {
        switch (state)
        {
            case State.Connecting when connectingDevice is { } device: Run(GoToPairingSoon(device)); break;
            case State.Connecting: ShowFriendJoining(); break;
            case State.Idling: connectionStateManager.StartScanning(this); break;
        }
    }

    /// <summary>The friend of the waiting figure is connected without a tap.</summary>
    private void ShowFriendJoining()
    {
        if (friendshipManager.WaitingFigure is { } waiting) Run(GoToPairingSoon(waiting.Device));
    }

    private IEnumerator GoToPairingSoon(IZEKODevice device)
    {
        connectingDevice = null;
        yield return Wait.Seconds(SecondsUntilPairing);
        yield return Ask(() => !IsCurrent || GoToPairing(device));
    }

    private bool GoToPairing(IZEKODevice device)
    {
        if (!NavigationController.CanChangeScreen(UiScreenType.DevicePairing)) return false;
        logger.Info($"Navigating to Pair Device with zeko device: {device.DeviceID}");
        if (parameters.PreviousScreen.Exists()) parameters.PreviousScreen.Active = false;
        return NavigationController.RequestChangeScreen(UiScreenType.DevicePairing, TransitionConfigType.Disappear,
            TransitionConfigType.PairingIn, new ScreenParameterDevicePairing
            {
                ReturnScreenType = parameters.ReturnScreenType, Device = device, PreviousScreen = Object,
                ReturnTargetTransitionOut = TransitionConfigType.SlideOutToBottom, ReturnTargetTransitionIn = TransitionConfigType.Appear,
            });
    }

    /// <summary>The help explains how to find a figure, which is of no use before the app may search for one.</summary>
    private void GoToHelp()
    {
        if (connectionStateManager.IsAccessMissing)
        {
            connectionStateManager.AskForAccess();
            return;
        }
        NavigationController.RequestChangeScreen(UiScreenType.DeviceRosterHelp,
            TransitionConfigType.SlideOutToBottom, TransitionConfigType.SlideInFromBottom,
            new ScreenParameterDevicePairing
            {
                ReturnScreenType = ScreenType,
                ReturnTargetTransitionOut = TransitionConfigType.SlideOutToBottom,
                ReturnTargetTransitionIn = TransitionConfigType.Appear,
            });
    }

    private void ConnectedStateChanged(string deviceId, FigureConnectedState state)
    {
        if (state.IsConnected)
        {
            // The figure may have been found before this screen was open.
            if (IsCurrent && figureModelManager.GetDeviceById(deviceId) is { } device) ShowConnected(device);
            return;
        }
        HideFriend(deviceId);
        if (!availableDeviceViews.TryGetValue(deviceId, out var card)) return;
        logger.Debug($"Id: {deviceId} NOT CONNECTED ANYMORE - card state: {card.IsConnected}");
        if (card.IsConnected) RemoveCard(deviceId);
    }
}
