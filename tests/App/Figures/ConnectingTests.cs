using App.Counts;
using App.Data.Serialization;
using App.Data.UserData;
using App.Figures.Access;
using App.Figures.Connecting;
using App.Figures.Updating;
using App.Toys;
using App.Toys.Levels;
using App.Utility;
using Bridges.Permissions;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using DeviceSdk.Messages;
using Engine;
using Engine.Time;
using FigureSimulator;
using FigureSimulator.Figures;
using FigureSimulator.Toys;

namespace App.Tests.Figures;

/// <summary>Simulated figures are found, connected, paired as friends, updated and lost.</summary>
public sealed class ConnectingTests : IDeviceRosterView, IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ToyBox box = new();
    private readonly FigureModelManager figures = new(GamePlayEventDataCollection.Load());
    private readonly ConnectionStateManager connections;
    private readonly FriendshipManager friendship;
    private readonly DeviceFlashStepProvider steps;
    private readonly DeviceFlashManager updates;
    private readonly List<string> found = [], news = [];
    private FigureFlashContainer? required;

    public ConnectingTests()
    {
        var manager = ZEKODeviceManager.Initialize();
        var access = new AccessHandler(new Focus(), PermissionsBridge.Instance, PermissionsBridge.Instance);
        connections = new(access, new(), new ConnectionHandler(figures, manager), manager, NewRoom());
        steps = new(manager, figures);
        updates = new(connections, figures, steps);
        friendship = new(figures, connections, new(connections));
        connections.SetRosterScreen(this);
        connections.OnConnectionFailed += () => news.Add("failed");
        connections.OnFlashingRequired += container => required = container;
        updates.OnFigureUpdated += () => news.Add("updated");
        updates.OnFigureUpdateFailed += error => news.Add($"{error.FlashErrorCode}");
        updates.CancelAutoConnectHandle += () => news.Add("did not come back");
    }

    public void Dispose()
    {
        box.Dispose();
        run.Dispose();
    }

    void IDeviceRosterView.DeviceFound(IZEKODevice device, string? deviceName, FigureType figureType) => found.Add($"{figureType}");
    void IDeviceRosterView.DeviceStoppedAdvertising(IZEKODevice device) => found.Remove($"{device.GetFigureType()}");

    private static void WaitFor(Func<bool> condition, double seconds, string what) =>
        Assert.True(HandClock.AdvanceUntil(condition, seconds), what);

    private FigureRoom NewRoom() => new(new("userstate", new JSONSerializer<UserStateStore>()), figures);

    private IZEKODevice Find(Figure toy)
    {
        toy.SwitchOn();
        connections.StartScanning(this);
        WaitFor(() => connections.CurrentState == State.Scanning
            && connections.KnownDevices.Any(device => device.DeviceID == toy.Id && device.State == DeviceState.DisconnectedAdvertising), 5,
            $"{toy.Name} is not found");
        return connections.KnownDevices.First(device => device.DeviceID == toy.Id);
    }

    private void Connect(Figure toy)
    {
        Assert.True(connections.ConnectManually(Find(toy)));
        WaitFor(() => figures.IsDeviceConnected(toy.Id), 25,
            $"{toy.Name} is not connected; {connections.CurrentState} {string.Join(' ', news)}");
    }

    [Fact]
    public void The_friend_of_a_figure_connects_automatically_and_a_third_figure_is_rejected()
    {
        box.Lirra.SwitchOn();
        connections.ConnectManually(Find(box.Varno));
        WaitFor(() => friendship.TwoFigureAlreadyConnected, 40, "the friend does not follow");
        Assert.True(DeviceInfoSerializer.IsValidId(DeviceInfoSerializer.DeserializedDeviceInfo(box.Varno.Name).DeviceID));
        connections.ConnectManually(Find(box.Pelto));
        WaitFor(() => box.Pelto.IsConnected, 5, "the third is not linked");
        WaitFor(() => !box.Pelto.IsConnected, 20, "the third stays");
        HandClock.Advance(40);
        Assert.Equal((2, State.Idling), (figures.FigureModels.Count, connections.CurrentState));
    }

    [Fact]
    public void The_figures_are_gone_while_Bluetooth_is_off_and_are_found_again_afterwards()
    {
        Find(box.Pelto);
        WaitFor(() => found.Count > 0, 1, "it is not found");
        box.IsBluetoothOn = false;
        HandClock.Advance(2);
        Assert.Empty(found);
        box.IsBluetoothOn = true;
        WaitFor(() => found.Count > 0, 5, "it is not found again");
    }

    [Fact]
    public void Figures_are_disconnected_if_their_friend_is_missing_or_they_are_not_friends()
    {
        connections.ConnectManually(Find(box.Varno));
        WaitFor(() => box.Varno.IsConnected, 10, "it is not linked");
        WaitFor(() => !box.Varno.IsConnected, 45, "it stays without its friend");
        Assert.False(figures.IsFigureConnected);

        Connect(box.Pelto);
        HandClock.Advance(0.5);
        Assert.Equal(friendship.AppFriendshipCode, box.Pelto.FriendshipCode);
        connections.ConnectManually(Find(box.Varno)); // the friend of another figure
        WaitFor(() => !box.Varno.IsConnected && !box.Pelto.IsConnected, 20, "strangers stay together");
    }

    /// <summary>Of both friends the connected figure tells the same.</summary>
    [Fact]
    public void A_figure_finds_a_new_friend_of_the_same_kind_as_the_last()
    {
        box.Companions.Part(box.Varno);
        Connect(box.Varno);
        Connect(box.Pelto);
        box.Pelto.SwitchOff();
        WaitFor(() => !friendship.TwoFigureAlreadyConnected, 5, "the first friend stays");
        Connect(box.Nuri);
    }

    [Theory]
    [InlineData(State.AwaitingPermissions)]
    [InlineData(State.Scanning)]
    [InlineData(State.ConnectingBLE)]
    [InlineData(State.CheckingVersions)]
    [InlineData(State.ConnectingServices)]
    public void A_cancel_at_any_stage_leaves_nothing_behind(State stage)
    {
        var reached = false;
        connections.OnStateChanged += state =>
        {
            if (state != stage || reached) return;
            reached = true;
            Loop.Next(Phase.EachFrame, () => connections.Cancel(this));
        };
        box.Pelto.SwitchOn();
        connections.StartScanning(this);
        HandClock.AdvanceUntil(() => found.Count > 0 || connections.CurrentState == State.Idling, 5);
        if (found.Count > 0) connections.ConnectManually(connections.KnownDevices.First());
        HandClock.Advance(40);
        Assert.Equal((true, State.Idling, false, 0),
            (reached, connections.CurrentState, box.Pelto.IsConnected, figures.FigureModels.Count));
        Connect(box.Pelto);
    }

    /// <summary>A figure's friend is searched for while the roster shows other figures, and the user closes the roster.</summary>
    [Fact]
    public void A_scan_whose_screen_was_left_during_a_search_ends_with_the_search()
    {
        connections.StartScanning(this);
        HandClock.Advance(2);
        var end = connections.ConnectToNearestDevice(friendship);
        connections.Cancel(this);
        Assert.Equal(State.Scanning, connections.CurrentState);
        end();
        Assert.Equal(State.Idling, connections.CurrentState);
    }

    /// <summary>Two screens lose their figure at the same time, and one of them closes before Bluetooth has answered.</summary>
    [Fact]
    public void A_search_goes_on_when_another_one_ends_that_began_right_after_it()
    {
        connections.ConnectToNearestDevice(this);
        var end = connections.ConnectToNearestDevice(friendship);
        Assert.Equal(State.AwaitingPermissions, connections.CurrentState);
        end();
        box.Pelto.SwitchOn();
        WaitFor(() => figures.IsDeviceConnected(box.Pelto.Id), 30, "the first search has ended too");
    }

    /// <summary>Two pages follow each other, and each begins its search before the other one has ended its own.</summary>
    [Fact]
    public void The_scan_ends_with_the_last_of_several_searches()
    {
        var first = connections.ConnectToNearestDevice(this);
        var second = connections.ConnectToNearestDevice(friendship);
        first();
        first = connections.ConnectToNearestDevice(this);
        second();
        Assert.NotEqual(State.Idling, connections.CurrentState);
        first();
        Assert.Equal(State.Idling, connections.CurrentState);
    }

    /// <summary>A page that needs a figure is opened, left and opened again while the figure is being connected.</summary>
    [Theory]
    [InlineData(State.ConnectingBLE)]
    [InlineData(State.CheckingVersions)]
    [InlineData(State.ConnectingServices)]
    public void A_search_neither_breaks_off_a_connection_nor_ends_with_it(State stage)
    {
        List<State> states = [];
        connections.OnStateChanged += state =>
        {
            states.Add(state);
            if (state == stage && states.Count(each => each == stage) == 1)
                Loop.Next(Phase.EachFrame, () => connections.ConnectToNearestDevice(friendship));
        };
        Connect(box.Nuri);
        Assert.Single(states, State.Connecting);
        box.Pelto.SwitchOn();
        WaitFor(() => box.Pelto.IsConnected, 10, "the search has ended");
    }

    [Fact]
    public void A_question_about_an_update_that_is_left_frees_the_figure_and_is_asked_again()
    {
        box.Pelto.Firmware = new(5, 1, 3, 0);
        Ask(() => connections.ConnectManually(Find(box.Pelto)));
        connections.EndQuestion();
        WaitFor(() => !box.Pelto.IsConnected, 2, "it is still connected");
        Assert.Equal(State.Idling, connections.CurrentState);
        Ask(() => connections.ConnectToNearestDevice(this));
        Ask(() => connections.ConnectToNearestDevice(friendship)); // another page that needs a figure
        Assert.Empty(news);

        void Ask(Action search)
        {
            required = null;
            search();
            WaitFor(() => required is not null, 20, "nobody asks for an update");
        }
    }

    [Fact]
    public void A_restoration_that_is_left_keeps_the_figure()
    {
        Connect(box.Pelto);
        connections.RestoreDevice(figures.FigureModels[0]);
        WaitFor(() => required is not null, 15, "nobody asks for the restoration");
        connections.EndQuestion();
        HandClock.Advance(5);
        Assert.Equal((true, true, State.Idling), (box.Pelto.IsConnected, figures.IsFigureConnected, connections.CurrentState));
    }

    /// <summary>The friend is found, but the user does not start its update.</summary>
    [Fact]
    public void A_waiting_figure_searches_again_for_a_friend_that_could_not_join()
    {
        box.Lirra.Firmware = new(5, 1, 3, 0);
        box.Lirra.SwitchOn();
        connections.ConnectManually(Find(box.Varno));
        for (var time = 0; time < 3; time++)
        {
            if (time > 0) connections.EndQuestion();
            required = null;
            WaitFor(() => required is not null, 20, "the friend is not found");
            Assert.True(friendship.IsFriendNear);
        }
        Assert.True(updates.AttemptFlash());
        WaitFor(() => !box.Varno.IsConnected, 2, "the other figure stays during the update");
        WaitFor(() => friendship.TwoFigureAlreadyConnected, 400, "they do not meet after the update");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_old_figure_is_updated_in_several_stages_with_restarts(bool hasNewGames)
    {
        if (hasNewGames) box.Pelto.Versions = box.Pelto.Versions with { ExpectedEngine = ushort.MaxValue };
        else box.Pelto.Firmware = new(5, 0, 0, 0);
        var wholeProgress = new List<float>();
        updates.OnUpdateProgress += wholeProgress.Add;
        connections.ConnectManually(Find(box.Pelto));
        WaitFor(() => required is not null, 15, "nobody asks for an update");
        steps.InitializeFlashSteps(required!);
        var planned = steps.FlashingPayloads.Count;
        Assert.True(planned >= 2);
        for (var stage = 0; stage < planned; stage++)
        {
            Assert.Equal(stage, steps.CurrentPayloadIndex);
            required = null;
            Assert.True(updates.AttemptFlash());
            connections.StartScanning(friendship); // must not break off the transfer
            Assert.False(box.Varno.IsConnected);
            WaitFor(() => required is not null || news.Count > 0, 400, $"stage {stage} does not end: {connections.CurrentState}");
        }
        Assert.Equal(["updated"], news);
        Assert.Equal((new ZEKORevision(5, 1, 7, 0), planned), (box.Pelto.Firmware, steps.CurrentPayloadIndex));
        WaitFor(() => figures.IsFigureConnected, 5, "it is not there");
        Assert.Equal(1, wholeProgress.Max());
    }

    [Fact]
    public void The_time_of_an_update_ends_with_its_last_image_however_late_the_figure_comes_back()
    {
        var (sent, counted) = (0.0, new List<int>());
        AnalyticsEventBus.FigureFlashedEvent.Subscribe(flashed => counted.Add(flashed.FlashingTimeInSeconds));
        updates.OnReconnectAttempt += () => sent = Clock.Now;
        box.Pelto.Firmware = new(5, 1, 3, 0);
        connections.ConnectManually(Find(box.Pelto));
        WaitFor(() => required is not null, 15, "nobody asks for an update");
        var began = Clock.Now;
        Assert.True(updates.AttemptFlash());
        WaitFor(() => sent > 0, 400, "the image is not sent");
        box.Pelto.SwitchOff();
        WaitFor(() => news.Count > 0, 40, "the figure is not missed");
        HandClock.Advance(600);
        Assert.Empty(counted);
        Connect(box.Pelto);
        WaitFor(() => counted.Count > 0, 5, "the update is not counted");
        Assert.Equal([(int)(sent - began)], counted);
    }

    public static TheoryData<Trouble, string> Cuts => new()
    {
        { new() { LosesLinkAt = 60 }, "DisconnectedDuringDownload" },
        { new() { LosesPowerAt = 60 }, "DisconnectedDuringDownload" },
        { new() { Refuses = Refusal.Afterwards }, "TransferFailed" },
    };

    [Theory, MemberData(nameof(Cuts))]
    public void An_interrupted_update_can_be_repeated(Trouble trouble, string failure)
    {
        box.Pelto.Firmware = new(5, 1, 3, 0);
        connections.ConnectManually(Find(box.Pelto));
        WaitFor(() => required is not null, 15, "nobody asks for an update");
        box.Pelto.Trouble = trouble;
        Assert.True(updates.AttemptFlash());
        WaitFor(() => news.Count > 0 && connections.CurrentState == State.Idling, 40, "nobody hears of it");
        Assert.Equal([failure], news);
        box.Pelto.Trouble = new();
        required = null;
        news.Clear();
        connections.ConnectManually(Find(box.Pelto));
        WaitFor(() => required is not null, 15, "it is not asked again");
        Assert.True(updates.AttemptFlash());
        WaitFor(() => news.Count > 0, 400, "it does not end");
        Assert.Equal(["updated"], news);
    }

    /// <summary>The figure's versions do not show that anything is missing: they were up to date before.</summary>
    [Theory, MemberData(nameof(Cuts))]
    public void An_interrupted_restoration_is_offered_again_until_it_is_done_or_cancelled(Trouble trouble, string failure)
    {
        Connect(box.Pelto);
        connections.RestoreDevice(figures.FigureModels[0]);
        WaitFor(() => required is not null, 15, "nobody asks for the restoration");
        for (var attempt = 0; attempt < 2; attempt++)
        {
            Restore(trouble, failure);
            Assert.True(IsUnfinishedOnDisk());
            AskAgain();
        }
        Restore(new(), "updated");
        Assert.False(IsUnfinishedOnDisk());
        WaitFor(() => figures.IsFigureConnected, 5, "it is not there");
        Assert.Null(required);

        connections.RestoreDevice(figures.FigureModels[0]);
        WaitFor(() => required is not null, 15, "nobody asks for the restoration");
        var cancelled = required!;
        Restore(trouble, failure);
        cancelled.CancelFlashFigure(true);
        Assert.False(IsUnfinishedOnDisk());
        Connect(box.Pelto);
        Assert.Null(required);

        // As after a new start of the program.
        bool IsUnfinishedOnDisk() => NewRoom().IsRestorationUnfinished(box.Pelto.Id);

        void Restore(Trouble next, string end)
        {
            box.Pelto.Trouble = next;
            required = null;
            news.Clear();
            Assert.True(updates.AttemptFlash());
            WaitFor(() => news.Count > 0 && connections.CurrentState == State.Idling, 400, "it does not end");
            Assert.Equal([end], news);
        }

        void AskAgain()
        {
            connections.ConnectManually(Find(box.Pelto));
            WaitFor(() => required is not null, 15, "it is not asked again");
        }
    }

    private sealed class Focus : IAppFocusUtility
    {
        public bool AppHasFocus => true;
        public void AddFocusListener(Action<bool> listener) { }
        public void RemoveFocusListener(Action<bool> listener) { }
        public void SetWebViewState(bool state) { }
    }
}
