using System.Collections;
using App.Toys;
using DeviceSdk.Devices;
using DeviceSdk.Figures;
using Engine.Maths;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Figures.Connecting;

/// <summary>Why a figure may not stay connected.</summary>
public enum FriendshipTrouble
{
    None = 0,

    /// <summary>The figure has a friend, which has not appeared.</summary>
    FriendIsMissing = 1,

    /// <summary>The connected figure belongs to another friendship.</summary>
    AreNotFriends = 2,

    /// <summary>Two figures without friends did not find each other.</summary>
    HaveNotMet = 3,
    TwoAreConnected = 4,
}

/// <summary>
/// Decides whether a figure stays connected after its services are available. At most two figures can be connected, and only
/// if they are friends, which means that they have the same friendship code. A figure without a code gets the app's own.
/// </summary>
public sealed class FriendshipManager
{
    public const double FriendshipFormingTimeoutDuration = 30, AutoConnectTimeoutDuration = 10;
    public const int MaxAllowedConnections = 2;

    private const double SecondsUntilNextSearch = 1;
    private const int LowestCode = 257, CodeLimit = 65278;

    private readonly IMoskLogger logger = new MoskLogger<FriendshipManager>();
    private readonly IFigureModelManager figureModelManager;
    private readonly IConnectionStateManager connectionStateManager;
    private readonly KnownFriends knownFriends;
    private readonly List<IFigureModel> pendingFiguresForConnection = [];

    /// <summary>Null when the friend has been found.</summary>
    private Action? endSearchForFriend;

    /// <summary>A second figure that is just becoming a friend of the connected one.</summary>
    private IFigureModel? newcomer;
    private short friendshipCode = FriendshipServiceAccess.NoFriendshipCode;

    /// <summary>The figures that are in a level or race, until its end has been celebrated.</summary>
    private readonly HashSet<string> players = [];

    /// <summary>Whether the only connected figure has met a friend while it was in a level.</summary>
    private bool isFriendExpected;

    /// <summary>The friend that was found after the connected figure had met it.</summary>
    private string? friendFound;

    public FriendshipManager(IFigureModelManager figureModelManager, IConnectionStateManager connectionStateManager,
        KnownFriends knownFriends)
    {
        this.figureModelManager = figureModelManager;
        this.connectionStateManager = connectionStateManager;
        this.knownFriends = knownFriends;
        connectionStateManager.OnFigureConnected += OnFigureConnected;
        connectionStateManager.OnStateChanged += state =>
        {
            if (state == State.Idling) SearchAgainSoon();
        };
        // An update has the air for itself, and takes longer than a figure waits. The updated figure finds its friend again.
        connectionStateManager.OnFlashingStarted += _ => WaitingFigure?.Disconnect();
        figureModelManager.ConnectedSubscription.Change += (_, _) => EndFriendshipWithoutFigures();
        figureModelManager.GamePlayStateSubscription.Change += (id, state) => FollowPlay(id, state != GamePlayStateValue.FreePlay);
        figureModelManager.RaceStateSubscription.Change += (id, state) => FollowPlay(id, state != RaceStateValue.RaceEnded);
        connectionStateManager.OnConnectionFailed += () => friendFound = null;
    }

    /// <summary>Raised when the friend of a waiting figure has been found.</summary>
    public event Action<IZEKODevice>? OnFriendConnecting;

    /// <summary>Raised before a figure is disconnected because it may not stay.</summary>
    public event Action<FriendshipTrouble>? OnFigureRefused;

    /// <summary>
    /// Raised when a figure begins or ends to wait for its friend, when the friend appears or disappears, and when it has to be called
    /// something else.
    /// </summary>
    public event Action? OnWaitingChanged;

    /// <summary>
    /// The connected figure that waits for its friend, if there is one. Until the friend has come, it is not among the figures of the
    /// <see cref="IFigureModelManager"/>.
    /// </summary>
    public IFigureModel? WaitingFigure => pendingFiguresForConnection.FirstOrDefault();

    /// <summary>The kind of figure for which the <see cref="WaitingFigure"/> waits, if it can be named.</summary>
    public FigureType MissingFriend => WaitingFigure is { } waiting ? knownFriends.FriendOf(waiting.Device) : FigureType.Unknown;

    /// <summary>Whether the waiting figure's friend is switched on; it is then connected without the user's help.</summary>
    public bool IsFriendNear { get; private set; }

    /// <summary>Whether a second figure is just becoming a friend of the connected one.</summary>
    public bool AnotherFigureConnectingAsFriend { get; private set; }

    /// <summary>The code of the current friendship; a random one is created if there is none.</summary>
    public short AppFriendshipCode
    {
        get
        {
            while (!CanBeAdvertised(friendshipCode)) friendshipCode = (short)(LowestCode + Chance.Below(CodeLimit - LowestCode));
            return friendshipCode;
        }
    }

    public bool NoFiguresConnected => figureModelManager.FigureModels.Count == 0 && pendingFiguresForConnection.Count == 0;
    public bool OneFigureAlreadyConnected => figureModelManager.FigureModels.Count == 1;
    public bool OneFigureAwaitingFriendToJoin => pendingFiguresForConnection.Count == 1;
    public bool TwoFigureAlreadyConnected => figureModelManager.FigureModels.Count == MaxAllowedConnections;

    private bool IsPlaying => players.Overlaps(figureModelManager.FigureModels.Select(static figure => figure.DeviceID));

    private bool IsAnotherBeingConnected =>
        connectionStateManager.CurrentState is not (State.Idling or State.Scanning or State.AwaitingPermissions);

    private bool IsFull =>
        figureModelManager.FigureModels.Count + pendingFiguresForConnection.Count + (newcomer is null ? 0 : 1) >= MaxAllowedConnections;

    /// <summary>Figures advertise their code in two bytes. One that begins with 0 or 255 is read as no code.</summary>
    private static bool CanBeAdvertised(short code) => (byte)code is not (0 or 0xFF);

    /// <summary>
    /// Disconnects the figure that waits for its friend if the device to be connected is another one: they could not stay together.
    /// </summary>
    public void MakeRoomFor(IZEKODevice device)
    {
        if (WaitingFigure is { } waiting && !device.IsFriendOf(waiting.Device)) waiting.Disconnect();
    }

    private void OnFigureConnected(IFigureModel figure)
    {
        // A search may connect the same figure whose card is tapped; the second connection would be treated as its friend.
        if (figureModelManager.IsDeviceConnected(figure.DeviceID)
            || pendingFiguresForConnection.Exists(pending => pending.DeviceID == figure.DeviceID)) return;
        AnotherFigureConnectingAsFriend = false;
        if (IsFull)
        {
            TurnAway(figure);
            return;
        }
        // A friend with a code that cannot be advertised would never be found: both get another code.
        figure.GetFriendshipCode().Then(code =>
            HandleNewConnection(figure, CanBeAdvertised(code) ? code : FriendshipServiceAccess.NoFriendshipCode)).Catch(error =>
        {
            logger.Error(error.Message);
            // A figure that was switched off in the meantime cannot answer; the connected one stays.
            if (figure.Device.State == DeviceState.InterrogationFinished) FailFriendship(figure, FriendshipTrouble.None);
        });
    }

    private void TurnAway(IFigureModel figure)
    {
        logger.Info($"Disconnect figure since max allowed connections ({MaxAllowedConnections}) are already established.");
        OnFigureRefused?.Invoke(FriendshipTrouble.TwoAreConnected);
        figure.Disconnect();
    }

    private void HandleNewConnection(IFigureModel figure, short code)
    {
        if (IsFull) TurnAway(figure); // another figure has joined in the meantime
        else if (NoFiguresConnected) HandleFirstFigureConnection(figure, code);
        else if (OneFigureAwaitingFriendToJoin) JoinPendingFigure(figure, code);
        else JoinConnectedFigure(figure, code);
    }

    private void HandleFirstFigureConnection(IFigureModel figure, short code)
    {
        if (code == FriendshipServiceAccess.NoFriendshipCode)
        {
            figure.SetFriendshipCode(AppFriendshipCode).Catch(error => logger.Warning(error.Message));
            Admit(figure);
            logger.Info("Figure without friends connected");
            return;
        }
        friendshipCode = code;
        pendingFiguresForConnection.Add(figure);
        figure.OnDisconnect += PendingFigureDisconnected;
        SearchForFriend(figure);
        IsFriendNear = IsFriendOfNear(figure);
        OnWaitingChanged?.Invoke();
        Routine.Start(WatchFriend(figure));
        PromiseTimerAccessor.WaitFor(FriendshipFormingTimeoutDuration).Then(GiveUp);
        logger.Info("Figure with friend connected - figure put in pending until we can find his friend");

        void GiveUp()
        {
            if (!pendingFiguresForConnection.Contains(figure)) return;
            if (IsAnotherBeingConnected)
            {
                PromiseTimerAccessor.WaitFor(AutoConnectTimeoutDuration).Then(GiveUp); // it may be the friend
                return;
            }
            logger.Info("Never found friend to our pending figure, disconnect pending figure");
            OnFigureRefused?.Invoke(IsFriendNear ? FriendshipTrouble.None : FriendshipTrouble.FriendIsMissing);
            figure.Disconnect();
        }
    }

    private bool IsFriendOfNear(IFigureModel figure) => connectionStateManager.KnownDevices.Any(other => other.IsFriendOf(figure.Device)
        && other.State is not (DeviceState.DisconnectedNotAdvertising or DeviceState.InterrogationFailed));

    private IEnumerator WatchFriend(IFigureModel figure)
    {
        for (var name = MissingFriend; WaitingFigure == figure; name = MissingFriend)
        {
            yield return null;
            if (WaitingFigure != figure || IsFriendOfNear(figure) == IsFriendNear && MissingFriend == name) continue;
            IsFriendNear = IsFriendOfNear(figure);
            OnWaitingChanged?.Invoke();
        }
    }

    private void SearchForFriend(IFigureModel figure) => endSearchForFriend =
        connectionStateManager.ConnectToFriendDevice(FriendshipFormingTimeoutDuration, figure.Device, friend =>
        {
            endSearchForFriend = null;
            OnFriendConnecting?.Invoke(friend);
        });

    /// <summary>
    /// A search ends with the first friend that it finds, even if this one cannot be connected, or needs an update that the user has not
    /// started.
    /// </summary>
    private void SearchAgainSoon() => PromiseTimerAccessor.WaitFor(SecondsUntilNextSearch).Then(() =>
    {
        if (WaitingFigure is { } figure && endSearchForFriend is null && !IsAnotherBeingConnected) SearchForFriend(figure);
    });

    private void JoinPendingFigure(IFigureModel figure, short code)
    {
        if (code != friendshipCode)
        {
            logger.Info("Figure without matching friendship codes connected to app - friendship failed");
            FailFriendship(figure, FriendshipTrouble.AreNotFriends);
            return;
        }
        endSearchForFriend?.Invoke(); // the friend may have been connected by a tap
        var waiting = pendingFiguresForConnection.ToArray();
        pendingFiguresForConnection.Clear();
        foreach (var friend in waiting)
        {
            friend.OnDisconnect -= PendingFigureDisconnected;
            logger.Info("Figure in pending status elevated to successful connection");
            Admit(friend);
        }
        logger.Info("New figure in friendship with pending figure connected");
        Admit(figure);
        OnWaitingChanged?.Invoke();
    }

    private void JoinConnectedFigure(IFigureModel figure, short code)
    {
        var hasComeByItself = figure.DeviceID == friendFound;
        friendFound = null;
        if (code == FriendshipServiceAccess.NoFriendshipCode)
        {
            AnotherFigureConnectingAsFriend = true;
            EstablishFriendship(figure);
        }
        else if (hasComeByItself && IsPlaying)
        {
            logger.Info("A level has begun before the friend was there");
            isFriendExpected = true;
            figure.Disconnect();
        }
        else if (code == friendshipCode)
        {
            logger.Info("Second figure in friendship joined");
            Admit(figure);
        }
        else
        {
            logger.Info("Second figure in different friendship tried to join - disconnected");
            FailFriendship(figure, FriendshipTrouble.AreNotFriends);
        }
    }

    /// <summary>Makes both figures search for each other and waits until they report that they have met.</summary>
    private void EstablishFriendship(IFigureModel figure)
    {
        logger.Info("Another figure without friendship connected to app - make both figures advertise");
        var first = figureModelManager.FigureModels[0];
        newcomer = figure;
        figure.OnDisconnect += Leave;
        figure.SetFriendshipCode(AppFriendshipCode)
            .Then(() => Promise.All(ConfirmFriendship(figure, delay: 0), ConfirmFriendship(first, delay: 1)))
            .Then(() =>
            {
                if (newcomer != figure) return;
                newcomer = null;
                Admit(figure);
                logger.Info("Another figure have successfully been included in friendship.");
            })
            .Catch(error =>
            {
                if (newcomer != figure) return;
                logger.Error("Failed to establish friendship with second figure. Disconnecting second figure.", error);
                OnFigureRefused?.Invoke(FriendshipTrouble.HaveNotMet);
                figure.Disconnect();
            })
            .Finally(() => figure.OnDisconnect -= Leave);

        void Leave(IZEKODevice device)
        {
            if (newcomer == figure) newcomer = null;
        }
    }

    private static Promise ConfirmFriendship(IFigureModel figure, double delay)
    {
        var met = new Promise();
        PromiseTimerAccessor.WaitFor(delay).Then(() =>
        {
            if (!met.IsPending) return;
            figure.OnFigureFormedFriendshipWithAnotherFigure += met.Resolve;
            figure.MakeFigureAdvertise();
        });
        PromiseTimerAccessor.Timeout(FriendshipFormingTimeoutDuration, met.Reject, "Could not confirm friendship before timeout");
        return met.Finally(() => figure.OnFigureFormedFriendshipWithAnotherFigure -= met.Resolve);
    }

    private void Admit(IFigureModel figure)
    {
        figure.OnFigureFormedFriendshipWithAnotherFigure += FindNewFriend;
        figureModelManager.Add(figure);
        if (figureModelManager.FigureModels is [var first, var second])
            knownFriends.Remember(first.FigureType, second.FigureType, friendshipCode);
    }

    /// <summary>The connected figure has met a friend: a new one, or one that was away.</summary>
    private void FindNewFriend()
    {
        if (!OneFigureAlreadyConnected || pendingFiguresForConnection.Count > 0) return;
        // A figure that is being connected, or has just been, is the new friend.
        if (newcomer is not null || IsAnotherBeingConnected) return;
        // It joins between levels: the page and the recap of a running one know nothing of it.
        isFriendExpected = IsPlaying;
        if (isFriendExpected) return;
        logger.Info("Connected figure formed a friendship with unknown figure, trying auto connect to find him");
        connectionStateManager.ConnectToFriendDevice(AutoConnectTimeoutDuration, figureModelManager.FigureModels[0].Device,
            friend => friendFound = friend.DeviceID, friendshipCode);
    }

    private void FollowPlay(string deviceId, bool isPlaying)
    {
        if (isPlaying) players.Add(deviceId);
        // A race tells that it is over before it tells that its end is celebrated.
        else if (players.Remove(deviceId) && isFriendExpected) PromiseTimerAccessor.WaitFor(SecondsUntilNextSearch).Then(FindNewFriend);
    }

    /// <summary>A friendship ends with its last figure: the next figure without friends must not get its code.</summary>
    private void EndFriendshipWithoutFigures()
    {
        if (!NoFiguresConnected) return;
        isFriendExpected = false;
        if (newcomer is { } alone) // it has taken the code already
        {
            newcomer = null;
            HandleFirstFigureConnection(alone, FriendshipServiceAccess.NoFriendshipCode);
        }
        else friendshipCode = FriendshipServiceAccess.NoFriendshipCode;
    }

    private void FailFriendship(IFigureModel figure, FriendshipTrouble trouble)
    {
        OnFigureRefused?.Invoke(trouble);
        foreach (var known in pendingFiguresForConnection.Union(figureModelManager.FigureModels).Where(known => known != figure).ToArray())
            known.Disconnect();
        figure.Disconnect();
    }

    private void PendingFigureDisconnected(IZEKODevice device)
    {
        endSearchForFriend?.Invoke();
        pendingFiguresForConnection.RemoveAll(figure => figure.DeviceID == device.DeviceID);
        friendshipCode = FriendshipServiceAccess.NoFriendshipCode;
        OnWaitingChanged?.Invoke();
    }
}
