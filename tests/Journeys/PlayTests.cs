using App.Data;
using App.Figures;
using App.Figures.Connecting;
using App.UI.Navigation;
using Engine.Injection;
using Engine.Time;

namespace Journeys;

/// <summary>A child plays with a toy from the bench.</summary>
public sealed class PlayTests
{
    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    [Fact]
    public void The_coins_of_a_level_are_there_after_its_recap()
    {
        using var journey = new Journey();
        journey.Tap("Intro/Start");
        journey.WaitFor("the home field", () => Get<INavigationController>().CurrentScreenType == UiScreenType.FieldUi && !Journey.IsChangingScreen);
        var pelto = journey.Toys.Pelto;
        pelto.SwitchOn();
        Get<IConnectionStateManager>().ConnectToNearestDevice(this);
        journey.WaitFor("Pelto is connected", () => Get<IFigureModelManager>().IsFigureConnected, seconds: 30);

        var before = Get<IDataManager>().GetTotalCoinCount();
        pelto.StartLevel();
        journey.WaitFor("the level is shown", () => Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayScreen, seconds: 5);
        journey.WaitFor("nothing moves", () => !Journey.IsChangingScreen);
        for (var i = 0; i < 5; i++)
        {
            pelto.CollectCoin();
            HandClock.Advance(1);
        }
        journey.Keep("level");
        pelto.Finish();
        journey.WaitFor("the recap", () => Get<INavigationController>().CurrentScreenType == UiScreenType.LevelPlayRecap, seconds: 20);
        journey.WaitFor("nothing moves", () => !Journey.IsChangingScreen);
        Assert.Equal(before + 5, Get<IDataManager>().GetTotalCoinCount());
        HandClock.Advance(8);
        journey.Keep("recap");
        journey.Tap("Next");
        journey.WaitFor("back home", () => Get<INavigationController>().CurrentScreenType == UiScreenType.FieldUi, seconds: 5);
        Assert.Equal(1, Get<IDataManager>().GetUserCreationCount());
    }
}
