using System.Numerics;
using App;
using App.Figures.Bar;
using App.Figures.Connecting;
using App.Figures.Connecting.Screens.Cards;
using App.Figures.Pictures;
using App.Play.Levels;
using App.Toys;
using App.UI.Navigation;
using App.Utility;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Toys;

namespace Journeys;

/// <summary>A child finds its figures, pairs them and keeps them.</summary>
public sealed class FigureTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;
    private static string Card(Toy toy) => "DeviceRoster/Right/Cards/Content/" + toy.Id;
    private static bool Sits(Toy toy) =>
        Scenes.FindAny<NavigationDrumbo>()?.DrumboFigures.Any(seat => seat.FigureModel?.DeviceID == toy.Id) == true;

    private string Title(string screen) => journey.Find(screen + "/Title").Get<Label>()!.Text;

    private void OpenRoster()
    {
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);
    }

    /// <summary>Switches the toy on at the bench, as a user without a real toy does.</summary>
    private void SwitchOn(Toy toy) => Hand.Tap(BenchTests.Reveal(journey.Find(toy.Id).Child("Power")!).Rect);

    private void Connect(Toy toy)
    {
        SwitchOn(toy);
        journey.Tap(Card(toy));
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Sits(toy));
    }

    [Fact]
    public void A_figure_is_connected_adjusted_given_a_symbol_and_disconnected()
    {
        var pelto = journey.Toys.Pelto;
        OpenRoster();
        journey.Keep("roster-empty");
        SwitchOn(pelto);
        journey.Find(Card(pelto), seconds: 5);
        journey.Tap(Card(pelto));
        journey.WaitFor(UiScreenType.DevicePairing, seconds: 3);
        journey.Keep("pairing");
        journey.WaitFor(UiScreenType.FieldUi, seconds: 20);
        Assert.True(Sits(pelto));
        Assert.Null(Scenes.FindObject("ConnectionPrompt"));
        Assert.Equal(State.Idling, Get<IConnectionStateManager>().CurrentState);

        // The figure's panel shows changes made at the bench, and the toy follows the controls of the panel.
        journey.Tap("TovanBar/Card");
        journey.WaitFor(UiScreenType.PeltoAndSettings);
        var seat = journey.Find("PeltoAndSettings/Seat1");
        pelto.Battery = 40;
        pelto.Costume = OutfitValue.PolarOutfit;
        journey.WaitFor("the battery is shown", () => seat.Child("Controls/Percentage")!.Get<Label>()!.Text == "40%");
        var picture = OutfitViewsContainer.All.FindOutfitViewBasedOnFigure(OutfitValue.PolarOutfit, FigureType.Pelto).sprite;
        Assert.Equal(picture, seat.Child("Connected/Frame/Figure")!.Get<Picture>()!.Sprite);
        Hand.Tap(seat.Child("Controls/Volume")!.Rect, 0.99f);
        journey.WaitFor("the toy is loud", () => pelto.Volume == 100);
        journey.Keep("figure-menu");

        // Changes its symbol and colour: a swipe to the last symbol, a tap on another one, and another colour.
        journey.Tap("PeltoAndSettings/Seat1/Connected/ChangeIcon");
        journey.WaitFor(UiScreenType.ChangeDeviceIcon);
        var middle = Hand.Middle(journey.Find("ChangeDeviceIcon/Symbols").Rect);
        Hand.Drag(middle + new Vector2(300, 0), middle - new Vector2(600, 0));
        journey.Tap("ChangeDeviceIcon/Symbols/Strip/Content/d");
        journey.Tap("ChangeDeviceIcon/Colors/y");
        HandClock.Advance(1);
        journey.Keep("change-icon");
        journey.Tap("ChangeDeviceIcon/Done");
        journey.WaitFor(UiScreenType.PeltoAndSettings);
        Assert.EndsWith("_d_y", pelto.Name, StringComparison.Ordinal);
        Assert.True(journey.Find("PeltoAndSettings/Seat1/Connected/ChangeIcon/Content/CustomIcon")
            .Get<Shape>()!.Tint == ColorLibrary.Yellow);

        journey.Tap("PeltoAndSettings/Seat1/Connected/Disconnect");
        Hand.Tap(seat.Child("Free/Connect")!.Rect); // the second tap of a double tap hits another button there
        journey.WaitFor("the toy is free", () => !pelto.IsConnected, seconds: 5);
        journey.Tap("PeltoAndSettings/Back");
        journey.Find("TovanBar/ConnectionPrompt");
        Assert.False(Sits(pelto));
    }

    [Fact]
    public void The_friend_of_a_figure_connects_automatically()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        OpenRoster();
        SwitchOn(varno);
        journey.Find(Card(varno));
        SwitchOn(lirra);
        HandClock.Advance(3);
        Assert.Single(Scenes.FindAll<DeviceConnectionCardView>());
        journey.Tap(Card(varno));
        journey.WaitFor(UiScreenType.DevicePairing);
        journey.WaitFor(UiScreenType.FieldUi, seconds: 40);
        Assert.True(Sits(varno) && Sits(lirra));
    }

    /// <summary>A figure without friends gets a code from the app, which must not be that of the figures before it.</summary>
    [Fact]
    public void A_free_figure_stays_free_after_a_pair_of_friends_has_left()
    {
        var (pelto, varno, lirra) = (journey.Toys.Pelto, journey.Toys.Varno, journey.Toys.Lirra);
        OpenRoster();
        lirra.SwitchOn();
        SwitchOn(varno);
        journey.Tap(Card(varno));
        journey.WaitFor(UiScreenType.FieldUi, seconds: 40);
        varno.SwitchOff();
        lirra.SwitchOff();
        for (var i = 0; i < 2; i++)
        {
            journey.Tap("TovanBar/ConnectionPrompt");
            Connect(pelto);
            pelto.SwitchOff();
            HandClock.Advance(1);
        }
        Assert.Equal(FriendshipServiceAccess.NoFriendshipCode, pelto.FriendshipCode);
    }

    [Fact]
    public void A_figure_goes_on_waiting_for_its_friend_when_the_user_leaves_and_comes_back()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        LeaveWaitingFigure();
        journey.Keep("roster-waiting");
        Assert.Equal("Switch on Lirra", journey.Find(Card(varno) + "/Place/Body/Text").Get<Label>()!.Text);
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        HandClock.Advance(1);
        journey.Keep("home-waiting");
        Assert.Equal("Switch on Lirra", journey.Find("TovanBar/ConnectionPrompt").AllBelow<Label>().Single().Text);

        journey.Tap("TovanBar/ConnectionPrompt");
        journey.Tap(Card(varno));
        journey.WaitFor(UiScreenType.DevicePairing);
        HandClock.Advance(4);
        journey.Keep("pairing-alone");
        Assert.Equal("Switch on Lirra", Title("DevicePairing"));
        SwitchOn(lirra);
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Sits(varno) && Sits(lirra));
        Assert.Equal(2, Get<IFigureModelManager>().FigureModels.Count);
    }

    [Fact]
    public void The_friend_of_a_waiting_figure_is_connected_while_the_user_is_at_home_and_sees_the_level_that_has_begun()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        LeaveWaitingFigure();
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        varno.StartLevel();
        varno.CollectCoin();
        SwitchOn(lirra);
        journey.WaitFor(UiScreenType.LevelPlayScreen);
        Assert.Equal(2, Get<IFigureModelManager>().FigureModels.Count);
        varno.Finish();
        journey.WaitFor(UiScreenType.LevelPlayRecap);
        Assert.Equal(1, Get<App.Data.IDataManager>().GetTotalCoinCount());
    }

    [Fact]
    public void The_friend_of_a_waiting_figure_needs_no_tap_on_the_roster_either()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        LeaveWaitingFigure();
        SwitchOn(lirra);
        journey.WaitFor(UiScreenType.DevicePairing);
        HandClock.Advance(2);
        journey.Keep("friend-joins");
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Sits(varno) && Sits(lirra));
    }

    [Fact]
    public void Another_figure_can_be_connected_in_place_of_one_that_waits_for_its_friend()
    {
        var (pelto, varno) = (journey.Toys.Pelto, journey.Toys.Varno);
        LeaveWaitingFigure();
        Connect(pelto);
        Assert.Equal((false, 1), (varno.IsConnected, Get<IFigureModelManager>().FigureModels.Count));
    }

    [Fact]
    public void A_level_gets_the_nearest_figure_at_once_in_place_of_one_that_waits_for_its_friend()
    {
        var pelto = journey.Toys.Pelto;
        LeaveWaitingFigure();
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Toys.Pelto.SwitchOn();
        Get<INavigationController>().RequestChangeScreen(UiScreenType.LevelStartCue,
            new ScreenParameterLevelStartCue { PlayLoopContext = new(UiScreenType.FieldUi), FigureToShow = FigureType.Pelto });
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsDeviceConnected(pelto.Id), seconds: 9);
    }

    [Fact]
    public void A_figure_whose_friend_does_not_come_can_be_connected_again()
    {
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        LeaveWaitingFigure();
        journey.WaitFor("Varno is free again", () => !varno.IsConnected, seconds: 35);
        HandClock.Advance(3);
        Assert.Equal("Connect the two figures", journey.Find(Card(varno) + "/Place/Body/Text").Get<Label>()!.Text);
        SwitchOn(lirra);
        HandClock.Advance(3);
        journey.Tap(Card(varno));
        journey.WaitFor(UiScreenType.FieldUi, seconds: 40);
        Assert.True(Sits(varno) && Sits(lirra));
    }

    /// <summary>The app can connect a figure by itself while the roster opens.</summary>
    [Fact]
    public void A_figure_stays_connected_if_its_card_is_tapped_just_before_it_waits_for_its_friend()
    {
        var varno = journey.Toys.Varno;
        OpenRoster();
        SwitchOn(varno);
        var (connections, friendships) = (Get<IConnectionStateManager>(), Get<FriendshipManager>());
        var card = journey.Find(Card(varno)).FindBelow<Button>()!;
        Assert.True(connections.ConnectManually(connections.KnownDevices.Single()));
        for (var ended = false; !ended; ended = connections.CurrentState is State.AwaitingPermissions or State.Scanning)
            HandClock.Advance(HandClock.FrameTime);
        Assert.Null(friendships.WaitingFigure);
        card.Click();
        journey.WaitFor(UiScreenType.DevicePairing);
        HandClock.Advance(5);
        Assert.Equal(varno.Id, friendships.WaitingFigure?.DeviceID);
    }

    /// <summary>Connects Varno, whose friend is switched off, and returns to the roster.</summary>
    private void LeaveWaitingFigure()
    {
        var varno = journey.Toys.Varno;
        OpenRoster();
        SwitchOn(varno);
        journey.Tap(Card(varno));
        journey.Tap("DevicePairing/Back");
        journey.WaitFor(UiScreenType.DeviceRoster);
        HandClock.Advance(1);
        Assert.True(varno.IsConnected);
    }

    [Fact]
    public void Two_connected_figures_make_room_for_a_third()
    {
        var (varno, lirra, pelto) = (journey.Toys.Varno, journey.Toys.Lirra, journey.Toys.Pelto);
        OpenRoster();
        lirra.SwitchOn();
        Connect(varno);
        Get<INavigationController>().GoToDeviceRoster();
        journey.WaitFor(UiScreenType.DeviceRoster);
        pelto.SwitchOn();
        journey.Tap(Card(pelto));
        journey.WaitFor(UiScreenType.ConnectAgain);
        Assert.Equal("Two figures are already connected", Title("ConnectAgain/Card"));
        journey.Tap("ConnectAgainButton");
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Tap(Card(pelto));
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Sits(pelto));
        Assert.False(varno.IsConnected || lirra.IsConnected);
    }

    [Fact]
    public void A_figure_that_is_not_a_friend_is_rejected()
    {
        var (pelto, stranger) = (journey.Toys.Pelto, journey.Toys.Nuri);
        journey.Toys.Companions.BefriendAbsent(stranger);
        OpenRoster();
        Connect(pelto);
        journey.Tap("TovanBar/Card");
        journey.Tap("PeltoAndSettings/Seat2/Free/Connect");
        Assert.True(journey.Find(Card(pelto)).Get<DeviceConnectionCardView>()!.IsConnected);
        stranger.SwitchOn();
        journey.Tap(Card(stranger));
        journey.WaitFor(UiScreenType.DevicePairing);
        journey.WaitFor(UiScreenType.ConnectAgain);
        Assert.Equal("These two aren’t friends", Title("ConnectAgain/Card"));
        Assert.False(stranger.IsConnected || Get<IFigureModelManager>().IsFigureConnected);
    }

    [Fact]
    public void The_roster_recovers_when_Bluetooth_is_back_and_leaves_nothing_behind_when_closed()
    {
        var pelto = journey.Toys.Pelto;
        OpenRoster();
        SwitchOn(pelto);
        var card = journey.Find(Card(pelto));
        HandClock.Advance(1);
        journey.Toys.IsBluetoothOn = false;
        Hand.Tap(card.Rect);
        Assert.True(card.Get<DeviceConnectionCardView>()!.IsConnecting);
        journey.WaitFor(UiScreenType.Popup);
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Ok")!.Rect);
        journey.WaitFor(UiScreenType.DeviceRoster);
        Assert.True(journey.Toys.IsBluetoothOn);
        journey.Find(Card(pelto), seconds: 10);

        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.Equal(State.Idling, Get<IConnectionStateManager>().CurrentState);
        Assert.Empty(Scenes.FindAll<DeviceConnectionCardView>(Inactive.Include));

        // The toy disappears while it is being connected.
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.Tap(Card(pelto));
        HandClock.Advance(0.5);
        pelto.Vanish();
        journey.WaitFor("pairing begins", () => Screen == UiScreenType.DevicePairing, seconds: 3);
        journey.WaitFor(UiScreenType.ConnectAgain, seconds: 10);
        journey.Tap("ConnectAgainButton");
        journey.Toys.Pelto.SwitchOn();
        journey.Tap(Card(pelto));
        journey.WaitFor(UiScreenType.FieldUi);
        Assert.True(Sits(pelto));
    }

    [Theory]
    [InlineData("DeviceRoster/Right/Access")]
    [InlineData("DeviceRoster/HelpButton(Clone)/Button")]
    public void Whoever_has_declined_Bluetooth_is_asked_again_on_the_roster(string button)
    {
        const string help = "DeviceRoster/HelpButton(Clone)/Button", message = "DeviceRoster/HelpButton(Clone)/Window/Message";
        OpenRoster();
        journey.Tap(help);
        journey.WaitFor(UiScreenType.DeviceRosterHelp);
        journey.Toys.IsBluetoothOn = false;
        journey.WaitFor(UiScreenType.Popup);
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Cancel")!.Rect);
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Keep("roster-without-bluetooth");

        journey.Tap(button);
        journey.WaitFor(UiScreenType.Popup);
        Hand.Tap(Scenes.FindObject("BtnMOSK_UI/Ok")!.Rect);
        journey.WaitFor(UiScreenType.DeviceRoster);
        Assert.True(journey.Toys.IsBluetoothOn);
        HandClock.Advance(3);
        Assert.Equal((false, true), (IsShown("DeviceRoster/Right/Access"), IsShown(message)));

        // It returns when the only figure has gone again, too.
        journey.Toys.Pelto.SwitchOn();
        journey.WaitFor("the help steps back", () => !IsShown(message));
        journey.Toys.Pelto.SwitchOff();
        journey.WaitFor("the help is offered again", () => IsShown(message), seconds: 5);
        journey.Tap(help);
        journey.WaitFor(UiScreenType.DeviceRosterHelp);

        bool IsShown(string path) => Scenes.FindObject("DeviceRoster")!.Child(path.Split('/', 2)[1]) is { ActiveInScene: true };
    }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Random_taps_on_the_figures_screens_never_block_the_app(int seed)
    {
        var toys = (Toy[])[journey.Toys.Pelto, journey.Toys.Varno, journey.Toys.Lirra, journey.Toys.Nuri];
        string[] places = ["TovanBar", "DeviceRoster", "DeviceRosterHelp", "DevicePairing", "Seat1", "Seat2", "ChangeDeviceIcon", "Popup"];
        OpenRoster();
        var random = new Random(seed);
        for (var i = 0; i < 400; i++)
        {
            if (random.Next(15) == 0 && toys[random.Next(toys.Length)] is var toy)
            {
                if (toy.IsOn) toy.Vanish();
                else toy.SwitchOn();
            }
            else if (random.Next(12) == 0) Hand.Strike((int)Key.Escape);
            else if (random.Next(40) == 0) journey.Toys.IsBluetoothOn = false;
            else
            {
                var all = Scenes.FindAll<Button>()
                    .FindAll(button => places.Any(place => Scenes.FindObject(place) is { } home && button.Object.IsUnder(home)));
                if (all.Count > 0) Hand.Tap(all[random.Next(all.Count)].Rect);
            }
            HandClock.Advance(random.NextDouble() * 0.6);
        }
        journey.Toys.IsBluetoothOn = true;
        foreach (var toy in toys) toy.SwitchOff();
        journey.WaitFor("it comes to rest", () => !Get<IFigureModelManager>().IsFigureConnected && !Journey.IsChangingScreen && Pointers.On
            && (Screen == UiScreenType.FieldUi || Get<INavigationController>().RequestChangeScreen(UiScreenType.FieldUi)), seconds: 70);
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster);

        // Whichever figures have become friends by now, pairing must end.
        SwitchOn(toys[0]);
        journey.Tap(Card(toys[0]));
        journey.WaitFor(UiScreenType.DevicePairing);
        journey.WaitFor("pairing is over", () => Screen != UiScreenType.DevicePairing, seconds: 45);
    }
}
