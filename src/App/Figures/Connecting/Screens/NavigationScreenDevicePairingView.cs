using System.Collections;
using App.Audio;
using App.Data;
using App.Figures.Pictures;
using App.Figures.Updating;
using App.Figures.Updating.Screens;
using App.Toys;
using App.UI.Decorations;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Texts;
using App.Utility;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using UiTools.TweenSequencer;

namespace App.Figures.Connecting.Screens;

/// <summary>A figure's place on the pairing screen.</summary>
/// <param name="Display">The icon on its belly display.</param>
public sealed record PairingSlot(UiRect Root, FigureImageSelector FigureImageSelector, FigureCustomIcon FigureCustomIcon, LineIcon Display);

/// <summary>Shows how the tapped figure is connected, and then its friend.</summary>
public sealed class NavigationScreenDevicePairingView : NavigationScreenGeneric<ScreenParameterDevicePairing>
{
    private const float ConnectionTimeout = 60;
    private const double SecondsUntilNextPicture = 1, SecondsUntilReturn = 2;

    private readonly IMoskLogger logger = new MoskLogger<NavigationScreenDevicePairingView>();
    private readonly List<IZEKODevice> watched = [];
    private IAppFocusUtility appFocusUtility = null!;
    private IConnectionStateManager connectionStateManager = null!;
    private IFigureModelManager figureModelManager = null!;
    private FriendshipManager friendshipManager = null!;
    private KnownFriends knownFriends = null!;
    private UserOnboardingManager userOnboardingManager = null!;
    private ScreenParameterDevicePairing? parameters;
    private Routine? timeOut;
    private bool isIn;

    /// <summary>A connected figure that may stay only if it gets a friend. The user can leave the screen meanwhile.</summary>
    private IFigureModel? alone;

    /// <summary>Why the figure that is being connected may not stay.</summary>
    private FriendshipTrouble trouble;

    /// <summary>Results of this connection that arrived before the screen did.</summary>
    private Action? outcome;

    [Designed] public Button backButton = null!;
    [Designed] public Label title = null!;
    [Designed] public PairingSlot figure = null!, friend = null!;
    [Designed] public SceneObject pendingIndicator = null!;
    [Designed] public BurstAnimation burstAnimation = null!;
    [Designed]
    public TweenAnimationController onFriendConnectingAnimator = null!, onFriendConnectedAnimator = null!,
        friendRewindAnimator = null!;

    private bool IsConnectingNobody => connectionStateManager.CurrentState is State.Idling or State.Scanning;
    private bool CanReturn { set => backButton.Object.Active = ScreenGroup.Usable = value; }

    public void InjectDependencies(IAppFocusUtility appFocusUtility, IConnectionStateManager connectionStateManager,
        IFigureModelManager figureModelManager,
        FriendshipManager friendshipManager, KnownFriends knownFriends, UserOnboardingManager userOnboardingManager)
    {
        this.appFocusUtility = appFocusUtility;
        this.connectionStateManager = connectionStateManager;
        this.figureModelManager = figureModelManager;
        this.friendshipManager = friendshipManager;
        this.knownFriends = knownFriends;
        this.userOnboardingManager = userOnboardingManager;
        connectionStateManager.OnConnecting += ForgetLastOutcome;
        connectionStateManager.OnFigureConnected += FigureConnected;
        connectionStateManager.OnConnectionFailed += ConnectionFailed;
        connectionStateManager.OnFlashingRequired += FlashingRequired;
        friendshipManager.OnFriendConnecting += FriendConnecting;
        friendshipManager.OnFigureRefused += KeepTrouble;
    }

    /// <summary>A figure that waits for its friend is shown on the roster.</summary>
    public override bool CanComeBack => false;

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    public override string GetNavigationAnalyticsEvent() => userOnboardingManager.HasSeenIntroVideo ? "connect_prompt" : "first_connect";

    /// <summary>
    /// Returns to the roster, where another figure can be chosen. A figure that waits for its friend goes on waiting; one that has just
    /// begun to look for a friend is disconnected.
    /// </summary>
    public override void Return()
    {
        if (!backButton.Object.Active || !Return(TransitionConfigType.SlideOutToBottom, TransitionConfigType.Appear)) return;
        if (alone == friendshipManager.WaitingFigure) alone = null;
        LetGo();
    }

    public override void OnTransitionInStart()
    {
        foreach (var slot in (PairingSlot[])[figure, friend]) slot.Root.SetAnchoredXPosition(0);
        friend.Root.Object.Active = false;
        friendRewindAnimator.Play();
    }

    public override void OnTransitionInEnd()
    {
        isIn = true;
        if (parameters?.PreviousScreen is { IsGone: false } previous) previous.Active = false;
        timeOut ??= Run(TimeOut());
        logger.Info($"connectionStateManager.CurrentState is: {connectionStateManager.CurrentState}");
        outcome?.Invoke();
        outcome = null;
    }

    public override void OnTransitionOutStart()
    {
        isIn = false;
        StopRoutines();
        timeOut = null;
        watched.ForEach(device => device.OnDeviceStateUpdated -= DeviceStateUpdated);
        watched.Clear();
    }

    protected override void Created() => backButton.Clicked += Return;

    protected override void SetSpecificParameters(ScreenParameterDevicePairing? parameters)
    {
        this.parameters = parameters
            ?? throw new ArgumentNullException(nameof(parameters), "ScreenParameters should not be null in Device Pairing");
        (alone, CanReturn, ScreenGroup.Usable) = (null, false, true);
        pendingIndicator.Active = true;
        if (parameters.Device is not { } device) return;
        ShowConnecting(device, figure);
        // The user comes back to a figure that is connected already, or has just given up waiting for its friend.
        if (friendshipManager.WaitingFigure is { } waiting && waiting.DeviceID == device.DeviceID) outcome = () => ShowConnected(waiting);
        else if (device.State is DeviceState.DisconnectedAdvertising or DeviceState.DisconnectedNotAdvertising
            || IsConnectingNobody && !figureModelManager.IsDeviceConnected(device.DeviceID)) // its link may just be closing
            outcome ??= LeaveWithFailure;
    }

    protected override void Destroyed()
    {
        connectionStateManager.OnConnecting -= ForgetLastOutcome;
        connectionStateManager.OnFigureConnected -= FigureConnected;
        connectionStateManager.OnConnectionFailed -= ConnectionFailed;
        connectionStateManager.OnFlashingRequired -= FlashingRequired;
        friendshipManager.OnFriendConnecting -= FriendConnecting;
        friendshipManager.OnFigureRefused -= KeepTrouble;
    }

    private void ForgetLastOutcome(FigureType type) => (outcome, trouble) = (null, FriendshipTrouble.None);
    private void KeepTrouble(FriendshipTrouble trouble) => this.trouble = trouble;
    private void FigureConnected(IFigureModel model) => Take(() => ShowConnected(model));
    private void ConnectionFailed() => Take(LeaveWithFailure);
    private void FlashingRequired(FigureFlashContainer container) => Take(LeaveForUpdate);

    private void FriendConnecting(IZEKODevice device) => Take(() =>
    {
        CanReturn = false; // the friend will be connected in a moment
        ShowFriendConnecting(device);
    });

    /// <summary>Handles a result now, or once the screen has arrived: an attempt can end before that.</summary>
    private void Take(Action outcome)
    {
        if (isIn) outcome();
        else this.outcome += outcome;
    }

    private void ShowConnecting(IZEKODevice device, PairingSlot slot)
    {
        title.Object.Active = true;
        ShowTitle("MOSK_DEVICE_UPDATE/Firmware Update Connecting");
        slot.FigureCustomIcon.UpdateFigureCustomIcon(device.DeviceName);
        slot.FigureImageSelector.SetFigureSprite(OutfitValue.NoOutfit, device.GetFigureType());
        slot.Display.Path = FigureIcons.Connect;
        slot.Display.Object.Active = true;
    }

    private void ShowTitle(string term) => title.ShowComposed(() => term.Localize());

    /// <summary>Counts only the time in which the app has the focus.</summary>
    private IEnumerator TimeOut()
    {
        for (var remaining = ConnectionTimeout; remaining > 0;)
        {
            if (appFocusUtility.AppHasFocus) remaining -= Clock.Delta;
            yield return null;
        }
        logger.Info("Connecting to figure timed out");
        LeaveWithFailure();
    }

    private void ShowConnected(IFigureModel model)
    {
        var device = model.Device;
        StopRoutines(); // no timeout from here on: every following step ends by itself
        if (device.State != DeviceState.InterrogationFinished)
        {
            LeaveWithFailure(); // rejected right after it connected
            return;
        }
        watched.Add(device);
        device.OnDeviceStateUpdated += DeviceStateUpdated;
        Run(Succeed(model));
    }

    /// <summary>A figure that is not allowed to stay is disconnected only after it was connected.</summary>
    private void DeviceStateUpdated(IZEKODevice device, DeviceState old, DeviceState now)
    {
        if (now != DeviceState.InterrogationFinished) LeaveWithFailure();
    }

    private IEnumerator Succeed(IFigureModel model)
    {
        var device = model.Device;
        ScreenGroup.Usable = false;
        pendingIndicator.Active = false;
        ShowTitle(LabelsOf(device).Connected);
        (friend.Root.Object.Active ? friend : figure).Display.Path = LineIcon.Check;
        yield return Wait.Seconds(SecondsUntilNextPicture);

        var (isWaiting, isMeeting) = (false, false);
        yield return Wait.Until(() => (isWaiting = friendshipManager.OneFigureAwaitingFriendToJoin)
            || figureModelManager.IsDeviceConnected(device.DeviceID)
            || (isMeeting = friendshipManager.AnotherFigureConnectingAsFriend));
        if (!isWaiting && !isMeeting && !friendshipManager.TwoFigureAlreadyConnected)
        {
            burstAnimation.PlayOnce(() => Run(Complete()));
            yield break;
        }
        // It is not certain that they become friends until both are connected.
        if (!figureModelManager.IsDeviceConnected(device.DeviceID)) (alone, CanReturn) = (model, true);
        if (isWaiting) burstAnimation.PlayOnce(() => Run(AskForFriend(device)));
        else if (isMeeting) ShowFriendConnecting(figureModelManager.FigureModels[0].Device);
        yield return Wait.Until(() => figureModelManager.IsDeviceConnected(device.DeviceID));
        if (friendshipManager.TwoFigureAlreadyConnected)
            yield return JoinFriends(figureModelManager.FigureModels.First(other => other.DeviceID != parameters!.Device!.DeviceID).Device);
        else // the other one has left, so this one stays alone
        {
            (alone, CanReturn, friend.Root.Object.Active) = (null, false, false);
            friendRewindAnimator.Play();
            yield return Complete();
        }
    }

    /// <summary>Shows an empty place with the friend's silhouette, unless the friend is in reach and is connected in a moment.</summary>
    private IEnumerator AskForFriend(IZEKODevice device)
    {
        pendingIndicator.Active = true;
        yield return Wait.While(() => friendshipManager.IsFriendNear);
        if (friend.Root.Object.Active) yield break;
        friend.FigureCustomIcon.Object.Active = false;
        friend.Display.Object.Active = false;
        friend.Root.Object.Active = true;
        onFriendConnectingAnimator.Play();
        while (friendshipManager is { OneFigureAwaitingFriendToJoin: true, IsFriendNear: false })
        {
            var kind = friendshipManager.MissingFriend;
            title.ShowComposed(() => FriendshipTexts.SwitchOn(kind, device.GetFigureType()));
            friend.FigureImageSelector.ShowSilhouette(kind);
            yield return Wait.Until(() => friendshipManager.MissingFriend != kind || friendshipManager.IsFriendNear);
        }
    }

    private IEnumerator JoinFriends(IZEKODevice other)
    {
        (alone, CanReturn) = (null, false);
        ShowConnecting(other, friend);
        friend.Root.Object.Active = true;
        pendingIndicator.Active = false;
        figure.Display.Path = friend.Display.Path = LineIcon.Check;
        onFriendConnectedAnimator.Play();
        ShowTitle(LabelsOf(other).Connected);
        yield return Wait.While(() => onFriendConnectedAnimator.IsPlaying);
        ShowTitle("MOSK_DEVICE_UPDATE/You are ready to play");
        yield return Complete();
    }

    private IEnumerator Complete()
    {
        yield return Wait.Seconds(SecondsUntilReturn);
        if (TryLeave()) yield break;
        pendingIndicator.Active = true;
        yield return Ask(TryLeave);
    }

    /// <summary>Returns whether this screen closes or has been left.</summary>
    private bool TryLeave() => NavigationController.CurrentScreenType != ScreenType
        || NavigationController.RequestChangeScreen<ScreenParameter>(
            parameters!.ReturnScreenType, parameters.ReturnTargetTransitionOut, parameters.ReturnTargetTransitionIn, null);

    private void ShowFriendConnecting(IZEKODevice device)
    {
        ShowConnecting(device, friend);
        friend.Root.Object.Active = true;
        pendingIndicator.Active = true;
        onFriendConnectingAnimator.Play();
    }

    private void LeaveForUpdate()
    {
        var isFromTraining = parameters!.ReturnScreenType == UiScreenType.TrainingGroup;
        LeaveTo(UiScreenType.DeviceFlashBegin, TransitionConfigType.Disappear, TransitionConfigType.FadeInUiGroup,
            new ScreenParameterDeviceFlashBegin(ScreenType,
                isFromTraining ? UiScreenType.TrainingGroup : UiScreenType.DeviceRoster,
                isFromTraining ? UiScreenType.TrainingGroup : UiScreenType.FieldUi,
                shouldDisconnectDeviceOnCancel: true, Object));
    }

    private void LeaveWithFailure()
    {
        LetGo();
        if (parameters?.Device is { } device)
            LeaveTo(UiScreenType.ConnectAgain, TransitionConfigType.None, TransitionConfigType.SlideInFromBottom,
                new ScreenParameterDeviceConnectAgain(device.GetFigureType(), trouble, knownFriends.FriendOf(device)));
    }

    /// <summary>Disconnects a figure that has no friend yet: it could not be found again while the link is open.</summary>
    private void LetGo()
    {
        var figure = alone;
        alone = null;
        figure?.Disconnect();
    }

    /// <summary>Stops everything pending on this screen and goes to <paramref name="next"/>.</summary>
    private void LeaveTo<T>(UiScreenType next, TransitionConfigType @out, TransitionConfigType @in, T with) where T : ScreenParameter
    {
        StopRoutines();
        Run(Ask(() => NavigationController.CurrentScreenType != ScreenType
            || NavigationController.RequestChangeScreen(next, @out, @in, with)));
    }

    private static FigureLabels LabelsOf(IZEKODevice device) => FigureConstants.GetFigureConstants(device.SystemDeviceNumber).FigureLabels;
}
