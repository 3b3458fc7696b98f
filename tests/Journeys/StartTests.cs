using System.Globalization;
using System.Numerics;
using App;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Utility;
using Desktop;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Journeys;

public sealed class StartTests
{
    private static readonly (string Tab, UiScreenType Screen)[] tabs =
        [("MainNavigationBar/Card/Home", UiScreenType.FieldUi), ("MainNavigationBar/Card/Play", UiScreenType.PlayCenter),
            ("MainNavigationBar/Card/Community", UiScreenType.Community)];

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
        foreach (var (tab, screen) in tabs)
        {
            if (screen != UiScreenType.FieldUi) journey.Tap(tab);
            WaitFor(journey, screen);
            journey.Keep($"{screen}-{device}");
        }
    }

    [Theory]
    [InlineData("13.3")]
    [InlineData("13,3")]
    public void The_monitors_size_is_read_alike_in_every_country(string inches)
    {
        var before = CultureInfo.CurrentCulture;
        foreach (var country in (string[])["de-DE", "en-GB", "tr-TR"])
        {
            CultureInfo.CurrentCulture = new(country);
            Assert.Equal(13.3f, StartOptions.Read(["--monitor", inches], out _)?.Monitor);
        }
        CultureInfo.CurrentCulture = before;
    }

    [Theory]
    [InlineData("tablet", 1)]
    [InlineData("phone", 2)]
    public void The_tabs_still_work_after_fast_random_presses(string device, int seed)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        journey.Tap("Intro/Start");
        WaitFor(journey, UiScreenType.FieldUi);
        var chance = new Random(seed);
        string[] names = ["Play", "Home", "Community"];
        for (var press = 0; press < 500; press++)
        {
            // Presses mostly the tabs, sometimes anywhere, and too fast for a screen change to end in between.
            var at = chance.Next(4) > 0 && Scenes.FindObject("MainNavigationBar")?.Child("Card/" + names[chance.Next(3)]) is { } tab
                ? Hand.Middle(tab.Rect)
                : new Vector2(chance.NextSingle(), chance.NextSingle()) * Device.Pixels;
            Hand.Press(at);
            HandClock.Advance(HandClock.FrameTime * chance.Next(4));
            Hand.Release(at);
            if (chance.Next(8) == 0) Hand.Strike((int)Key.Escape);
            HandClock.Advance(HandClock.FrameTime * chance.Next(12));
        }
        HandClock.Advance(2);
        for (var back = 0; back < 5 && Scenes.FindObject("MainNavigationBar") is null; back++) // not every page has the tabs
        {
            Hand.Strike((int)Key.Escape);
            HandClock.Advance(2);
        }
        foreach (var (tab, screen) in tabs)
        {
            if (Services.Current!.Get<INavigationController>().CurrentScreenType != screen) journey.Tap(tab);
            WaitFor(journey, screen);
        }
    }

    [Fact]
    public void The_app_comes_back_after_a_figures_update()
    {
        using var journey = new Journey();
        journey.Tap("Intro/Start");
        WaitFor(journey, UiScreenType.FieldUi);
        var heard = 0;
        using var changes = NavigationEventBus.OnScreenChanging.Subscribe(_ => heard++);
        if (!Scenes.Paths.Any(path => path.Contains("DeviceUpdate", StringComparison.Ordinal)))
            Scenes.Add("Scenes/DeviceUpdate.plovo", () => Canvas.New("Update"));

        Scenes.Load("DeviceUpdate");
        journey.WaitFor("the app is gone",
            () => Scenes.FindAny<NavigationView>() is null && SceneUtility.IsSceneLoaded(MoskScene.DEVICEUPDATE));
        SceneUtility.LoadSceneAsyncAdditive(MoskScene.ENTRY).Unawaited();
        journey.Tap("Intro/Start");
        WaitFor(journey, UiScreenType.FieldUi);
        journey.Tap("MainNavigationBar/Card/Play");
        WaitFor(journey, UiScreenType.PlayCenter);
        Assert.False(SceneUtility.IsSceneLoaded(MoskScene.DEVICEUPDATE));
        Assert.Equal(3, heard);
    }

    [Fact]
    public void By_the_machines_clock_every_frame_is_drawn()
    {
        var folder = Directory.CreateTempSubdirectory("companion-").FullName;
        try
        {
            using var program = ProgramRun.Start(new() { IsOffscreen = true, Data = folder })!;
            var ended = false;
            Routine.Start(Watch());
            program.Play();
            Assert.True(ended);

            System.Collections.IEnumerator Watch()
            {
                yield return Wait.Until(() => Scenes.FindAny<NavigationView>() is { LoadingComplete: true });
                yield return Wait.While(() => Journey.IsChangingScreen);
                ended = Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.PlayCenter);
                yield return Wait.While(() => Journey.IsChangingScreen);
                Loop.Quit();
            }
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    private static void WaitFor(Journey journey, UiScreenType type) => journey.WaitFor($"{type} is there", () =>
        !Journey.IsChangingScreen && Scenes.FindAll<NavigationScreenBase>().Select(screen => screen.ScreenType).SequenceEqual([type]));
}
