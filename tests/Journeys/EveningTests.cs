using App.Data;
using App.Figures;
using App.Figures.Connecting;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Objects;
using Engine.Time;

namespace Journeys;

/// <summary>Two friends play for a while, with all that happens to a radio. Each coin that a toy gives is counted once.</summary>
public sealed class EveningTests
{
    private static UiScreenType Screen => Services.Current!.Get<INavigationController>().CurrentScreenType;
    private static int Coins => Services.Current!.Get<IDataManager>().GetTotalCoinCount();

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Every_coin_of_an_evening_is_counted_once(int seed)
    {
        using var journey = new Journey();
        var (random, one, friend) = (new Random(seed), journey.Toys.Varno, journey.Toys.Lirra);
        journey.Tap("Intro/Start");
        WaitFor(UiScreenType.FieldUi);
        one.SwitchOn();
        friend.SwitchOn();
        Connect();
        var given = 0;
        for (var round = 0; round < 8; round++)
        {
            var figure = random.Next(2) == 0 ? one : friend;
            var isAway = round < 7 && random.Next(3) == 0;
            if (isAway)
            {
                journey.Toys.IsBluetoothOn = false;
                HandClock.Advance(3);
            }
            figure.StartLevel();
            HandClock.Advance(1);
            for (var coins = random.Next(1, 6); coins > 0; coins--)
            {
                figure.CollectCoin();
                given++;
                HandClock.Advance(random.NextDouble());
            }
            figure.Finish();
            HandClock.Advance(10);
            if (isAway)
            {
                journey.Toys.IsBluetoothOn = true;
                HandClock.Advance(1);
                if (Scenes.FindObject("BtnMOSK_UI/Ok") is not null) journey.Tap("BtnMOSK_UI/Ok");
                WaitFor(UiScreenType.FieldUi);
                Connect();
                HandClock.Advance(3);
            }
            else
            {
                WaitFor(UiScreenType.LevelPlayRecap);
                journey.Tap("Next");
                WaitFor(UiScreenType.SaveCreation);
                journey.Tap("SaveCreation/Save");
                WaitFor(UiScreenType.FieldUi);
            }
            if (!isAway) Assert.Equal((round, given), (round, Coins)); // what was earned alone comes with the next level
        }

        void WaitFor(UiScreenType screen) => journey.WaitFor($"{screen} is there", () => Screen == screen && !Journey.IsChangingScreen);

        void Connect()
        {
            Services.Current!.Get<IConnectionStateManager>().ConnectToNearestDevice(this);
            journey.WaitFor("both are connected", () => Services.Current!.Get<IFigureModelManager>().FigureModels.Count == 2, seconds: 60);
        }
    }
}
