using System.Numerics;
using App;
using App.Data;
using App.Debugging;
using Engine;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using Foundation.Logging.Appenders;

namespace Journeys;

public sealed class DeveloperTests
{
    [Fact]
    public void Developers_open_any_set_from_their_menu_and_children_never_see_it()
    {
        using (var journey = new Journey(isForDevelopers: true))
        {
            journey.Find("Intro/Start");
            Assert.Null(Scenes.FindObject("Developer menu"));
            PressControlD();
            journey.Find("Developer menu");
            journey.Keep("developers");
            Assert.Null(Scenes.FindObject("81201"));
            journey.Tap("SHOW_TRAINING_LAUNCHER");
            journey.Tap("81201");
            journey.WaitFor(UiScreenType.TrainingGroup);
            Assert.Null(Scenes.FindObject("Developer menu"));
        }
        using var child = new Journey();
        child.Find("Intro/Start");
        PressControlD();
        Assert.Null(Scenes.FindAny<DebugMenu>(Inactive.Include));
        Assert.Null(LogManager.GetAppender<InAppLogAppender>());
    }

    [Fact]
    public void Developers_clear_the_users_data_follow_a_link_and_open_instructions()
    {
        using var journey = new Journey(isForDevelopers: true);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        var data = Services.Current!.Get<IDataManager>();
        data.AddToTotalCoinCount(7);
        data.SaveUserState();
        PressControlD();
        Assert.Null(Scenes.FindObject("AddSets"));
        journey.Tap("ADD_SETS_DEBUG_BUTTON_ENABLED");
        journey.Tap("AddSets");
        Assert.True(data.IsInDigitalCollection("81201"));
        journey.Keep("developers-sets");
        journey.Tap("CLEAR_USER_DATA");
        Assert.Equal((0, false), (data.GetTotalCoinCount(), data.IsInDigitalCollection("81201")));
        journey.Keep("developers-actions");
        SeeConsole(journey);
        var log = LogManager.GetAppender<InAppLogAppender>()!;
        Assert.Equal(("a warning", true), (log.Messages[^1].Text, log.IsShown));
        Hand.Tap(new Vector2(150, 660)); // "Show Log"
        HandClock.Advance(HandClock.FrameTime);
        Assert.False(log.IsShown);
        journey.Keep("developers-log");
        journey.Tap("TRIGGER_DEEP_LINK");
        journey.WaitFor(UiScreenType.TrainingGroup);
        PressControlD();
        journey.Tap("OPEN_ZORV");
        journey.Find("TimelineView_CloseButtonId");
    }

    [Fact]
    public void Developers_see_what_the_cloud_keeps_of_the_user()
    {
        using var journey = new Journey(isForDevelopers: true);
        journey.Find("Intro/Start");
        PressControlD();
        Assert.Null(Scenes.FindObject("Synced data"));
        journey.Tap("SHOW_SYNC_DATA");
        journey.WaitFor("a user is missing", static () => Texts().Contains("Nobody is signed in."));
        AccountTests.SignIn(journey);
        Services.Current!.Get<IDataManager>().AddToTotalCoinCount(7);
        Services.Current.Get<ISyncController>().SyncCoinCount();
        journey.WaitFor("the coins in the cloud", static () =>
            Texts().Any(static text => text.StartsWith("Coins: {\"coins\":7,", StringComparison.Ordinal)));
        journey.Keep("developers-synced");
        journey.Tap("SHOW_SYNC_DATA");
        Assert.Null(Scenes.FindObject("Synced data"));

        static IEnumerable<string> Texts() => Scenes.FindObject("Synced data")!.AllBelow<Label>().Select(static label => label.Text);
    }

    private static void SeeConsole(Journey journey)
    {
        var console = Scenes.FindAny<ConsoleView>()!;
        for (var i = 0; i < 101; i++) EngineLog.Info($"line {i}");
        EngineLog.Warning("a warning");
        var menu = journey.Find("Cards").Get<ScrollView>()!;
        menu.Position = default;
        journey.WaitFor("the newest line", () => console.Object.FindBelow<ScrollView>()!.Position.Y < 0.01f);
        journey.Keep("developers-console");
        var texts = console.Object.FindBelow<ScrollView>()!.Content!.AllBelow<Label>().Select(static line => line.Text).ToArray();
        Assert.Equal(100, texts.Length);
        Assert.DoesNotContain("line 0", texts);
        Assert.Contains("a warning", texts);
        menu.Position = Vector2.One;
    }

    private static void PressControlD()
    {
        Hand.Hold(Key.LeftControl);
        Hand.Strike((int)Key.D);
        Hand.LetGo(Key.LeftControl);
    }
}
