using App;
using App.Data;
using App.Figures.Connecting;
using App.Toys;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys;

/// <summary>A toy that is reached only through the machine's own Bluetooth.</summary>
public sealed class RadioTests
{
    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    [Fact]
    public void A_real_figure_plays_beside_the_simulated_ones_and_is_lost()
    {
        using var bus = new PrivateBus();
        using var journey = new Journey(radioBus: bus.Address);
        var pelto = new Figure(FigureKind.Pelto, "A4:C1:38:00:00:01");
        using var air = new BluetoothStandIn(bus, pelto);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        // The bench says below its own toys that real ones can be found.
        Assert.Equal(journey.Find(journey.Toys.Toys[^1].Id).ChildIndex + 1, journey.Find("Toys/Content/Radio").ChildIndex);
        pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsFigureConnected);
        journey.Keep("radio");

        var before = Get<IDataManager>().GetTotalCoinCount();
        pelto.StartLevel();
        journey.WaitFor("the level is shown", () => Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayScreen,
            seconds: 5);
        for (var i = 0; i < 3; i++)
        {
            HandClock.Advance(1);
            pelto.CollectCoin();
        }
        HandClock.Advance(1);
        pelto.Vanish();
        journey.WaitFor("it is lost", () => !Get<IFigureModelManager>().IsFigureConnected);
        journey.Tap("BtnMOSK_UI/Cancellevel");
        journey.WaitFor("its coins are kept", () => Get<IDataManager>().GetTotalCoinCount() == before + 3);
    }

    [Fact]
    public void An_old_figure_is_updated_although_the_Bluetooth_service_restarts_meanwhile()
    {
        using var bus = new PrivateBus();
        using var journey = new Journey(radioBus: bus.Address);
        var pelto = new Figure(FigureKind.Pelto, "A4:C1:38:00:00:01")
        {
            Firmware = new(5, 1, 0, 0),
            Trouble = new() { BytesPerSecond = 600 },
        };
        using var air = new BluetoothStandIn(bus, pelto);
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        journey.WaitFor(UiScreenType.DeviceRoster, seconds: 400);
        pelto.SwitchOn();
        Hand.Tap(FindCard(journey));
        journey.WaitFor(UiScreenType.DeviceFlashBegin, seconds: 400);
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashing, seconds: 400);
        HandClock.Advance(2);
        air.Restart();
        journey.WaitFor(UiScreenType.DeviceFlashFigureDisconnected, seconds: 400);
        journey.WaitFor(UiScreenType.DeviceFlashBegin, seconds: 400); // the figure has reconnected automatically
        pelto.Trouble = new();
        journey.Tap("StartUpdate");
        journey.WaitFor(UiScreenType.DeviceFlashFinish, seconds: 400);
        Assert.Equal("5.1.07.0000", pelto.Firmware.RevisionString);
    }

    /// <summary>The figure comes back as another device, while the card is still that of the one before.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_figure_can_be_tapped_while_Bluetooth_is_off_for_half_a_second(bool isReal)
    {
        using var bus = new PrivateBus();
        using var journey = new Journey(radioBus: bus.Address);
        var pelto = isReal ? new Figure(FigureKind.Pelto, "A4:C1:38:00:00:01") : journey.Toys.Pelto;
        using var air = new BluetoothStandIn(bus, isReal ? [pelto] : []);
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        pelto.SwitchOn();
        var card = FindCard(journey);
        SwitchBluetooth(false);
        HandClock.Advance(0.3);
        Hand.Tap(card);
        HandClock.Advance(0.2);
        SwitchBluetooth(true);
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsFigureConnected, seconds: 15);

        void SwitchBluetooth(bool on)
        {
            if (isReal) air.SwitchAdapter(on);
            else journey.Toys.IsBluetoothOn = on;
        }
    }

    private static UiRect FindCard(Journey journey)
    {
        var cards = journey.Find("DeviceRoster/Right/Cards/Content");
        journey.WaitFor("the figure's card", () => cards.Children.Count > 0 && Pointers.On && !Journey.IsChangingScreen);
        HandClock.Advance(1); // until the card has slid in
        return cards.Children[0].Rect;
    }
}
