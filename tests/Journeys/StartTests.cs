using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Objects;

namespace Journeys;

public sealed class StartTests
{
    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void The_program_starts_through_splash_and_loading_bar_into_its_frame(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        journey.Find("Splash/Friends/pelto");
        var bar = journey.Find("UISceneLoader/ProgressBar/Fill").Get<Picture>()!;
        var filled = 0f;
        journey.WaitFor("the bar fills", () =>
        {
            Assert.InRange(bar.Filled, filled, 1);
            filled = bar.Filled;
            return filled == 1;
        });
        journey.Keep("start-" + device);

        journey.Tap("Intro/Start");
        Assert.Null(Scenes.FindObject("UISceneLoader"));
        foreach (var tab in (UiScreenType[])[UiScreenType.FieldUi, UiScreenType.PlayCenter, UiScreenType.Community])
        {
            if (tab != UiScreenType.FieldUi) Assert.True(Services.Current!.Get<INavigationController>().RequestChangeScreen(tab));
            journey.WaitFor($"{tab} is there", () => !Journey.IsChangingScreen && Scenes.FindAll<NavigationScreenBase>().Select(screen => screen.ScreenType).SequenceEqual([tab]));
            journey.Keep($"{tab}-{device}");
        }
    }
}
