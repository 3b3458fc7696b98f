using App.Data;
using App.Figures;
using App.Figures.Connecting;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys;

/// <summary>A toy that only the machine's own radio hears.</summary>
public sealed class RadioTests
{
    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    [Fact]
    public void A_real_figure_plays_beside_the_simulated_ones_and_is_lost()
    {
        using var bus = new BluetoothStandIn.Bus();
        using var journey = new Journey(radioBus: bus.Address);
        var pelto = new Figure(FigureKind.Pelto, "A4:C1:38:00:00:01");
        using var air = new BluetoothStandIn(bus, pelto);
        journey.Tap("Intro/Start");
        journey.WaitFor("the home field", () => Get<INavigationController>().CurrentScreenType == UiScreenType.FieldUi && !Journey.IsChangingScreen);
        journey.Find("Bench/Tools/All/Toys"); // where it says that real toys are heard
        pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsFigureConnected);
        journey.Keep("radio");

        var before = Get<IDataManager>().GetTotalCoinCount();
        pelto.StartLevel();
        journey.WaitFor("the level is shown", () => Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayScreen, seconds: 5);
        for (var i = 0; i < 3; i++)
        {
            HandClock.Advance(1);
            pelto.CollectCoin();
        }
        HandClock.Advance(1);
        pelto.Vanish();
        journey.WaitFor("it is lost", () => !Get<IFigureModelManager>().IsFigureConnected);
        journey.WaitFor("its coins are kept", () => Get<IDataManager>().GetTotalCoinCount() == before + 3);
    }
}
