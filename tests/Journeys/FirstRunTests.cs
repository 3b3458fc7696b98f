using System.Diagnostics;
using App;
using App.AccountService;
using App.Configuration;
using App.Data;
using App.Sets;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using LocalServices.Analytics;

namespace Journeys;

/// <summary>A family opens the app for the first time.</summary>
public sealed class FirstRunTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("companion-first-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void Nothing_is_tracked_before_a_grown_up_agrees_and_the_first_video_leads_home(string device)
    {
        using (var journey = new Journey(DeviceModel.ByName(device), data: folder, isFirstStart: true))
        {
            var collector = journey.BackEnd.Find<CollectorService>();
            journey.Find("AgeGate");
            HandClock.Advance(20);
            Assert.Empty(collector.Events);
            for (var year = 0; year < 20; year++) journey.Tap("Earlier");
            journey.Tap("Confirm");
            journey.Tap("Accept");
            journey.Tap("AcceptSelected");
            journey.Tap("Intro/Start");
            journey.WaitFor(UiScreenType.VideoContent);
            Assert.False(Services.Current!.Get<UserOnboardingManager>().HasSeenIntroVideo);
            HandClock.Advance(1);
            journey.Keep("first-video-" + device);
            journey.Tap("VideoContent/Forward");
            journey.WaitFor(UiScreenType.FieldUi);
            journey.WaitFor("all are counted since then", () => Names(collector) is ["field", "intro_video"]);
        }
        using (var journey = new Journey(DeviceModel.ByName(device), data: folder, isFirstStart: true))
        {
            journey.Tap("Intro/Start");
            journey.WaitFor(UiScreenType.FieldUi);
            journey.WaitFor("the answer still stands",
                () => Names(journey.BackEnd.Find<CollectorService>()) is ["field", "intro", "start_loading"]);
        }
    }

    /// <summary>Some stores demand consent to the privacy policy before anything else, and a way to withdraw it.</summary>
    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void Consent_that_a_store_demands_is_asked_for_first_and_again_once_it_is_withdrawn(string device)
    {
        for (var start = 0; start < 2; start++)
        {
            using var journey = new Journey(DeviceModel.ByName(device), data: folder, store: AppStoreType.TenCent);
            journey.WaitFor(UiScreenType.AppStartPolicy);
            HandClock.Advance(20);
            Assert.Empty(journey.BackEnd.Find<CollectorService>().Events);
            journey.Keep("start-policy-" + device);
            journey.Tap("AppStartPolicy/Card/Accept");
            journey.Tap("Intro/Start");
            journey.WaitFor(UiScreenType.FieldUi);
            Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.SettingsForGrownUps);
            journey.WaitFor(UiScreenType.SettingsForGrownUps);
            Services.Current!.Get<IUIManagerFacade>().GrantTrackingConsent();
            journey.Keep("start-policy-withdrawing-" + device);
            journey.Tap("RevokeConsent");
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_link_to_a_figures_update_opens_the_roster_right_after_the_start(bool isFirstStart)
    {
        using var journey = new Journey(link: "https://companion.example/go/371/81101/update", data: folder, isFirstStart: isFirstStart);
        if (isFirstStart)
        {
            for (var year = 0; year < 7; year++) journey.Tap("Earlier");
            journey.Tap("Confirm");
            journey.WaitFor("the gate is gone", () => Scenes.FindObject("AgeGate") is null);
        }
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    /// <summary>A second start passes its link to the running program, which may be in the middle of a screen change.</summary>
    [Fact]
    public void A_link_that_comes_while_the_program_runs_is_followed()
    {
        using var journey = new Journey(data: folder);
        journey.WaitFor(UiScreenType.Intro);
        Open("1/81301/build");
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("TrainingGroup/Back");
        journey.WaitFor(UiScreenType.FieldUi); // not the start screen, which the link has passed
        Open("371/81101/update");
        Services.Current!.Get<INavigationController>().RequestChangeScreen(UiScreenType.PlayCenter);
        journey.WaitFor(UiScreenType.DeviceRoster);
        journey.Tap("DeviceRoster/Back");
        journey.WaitFor(UiScreenType.PlayCenter);
        foreach (var set in (string[])["81301", "81201"])
        {
            Open($"1/{set}/build");
            journey.WaitFor(UiScreenType.TrainingGroup);
            journey.WaitFor($"{set} is shown",
                () => Services.Current!.Get<INavigationModel>().CurrentParameters is ScreenParameterTrainingGroup { ContentId: var id }
                    && id.GetMoskContentData(Services.Current!.Get<ContentIndex>())?.ContentIdentifier == set);
        }

        // A link closes open instructions and brings back the whole app.
        journey.Tap("build");
        journey.WaitFor(UiScreenType.Zorv);
        journey.Find("TimelineView_CloseButtonId");
        Open("1/81301/build/friend");
        journey.Tap("friend");
        journey.WaitFor(UiScreenType.ExerciseBuildingInstructions);
        Assert.Null(Scenes.FindObject("TimelineView_CloseButtonId"));
    }

    /// <summary>A child scans the box while the app asks for the age, and presses the back key.</summary>
    [Fact]
    public void Neither_a_link_nor_the_back_key_skips_the_age_gate()
    {
        using var journey = new Journey(data: folder, isFirstStart: true);
        journey.Find("AgeGate");
        Open("1/81201/build");
        for (var stroke = 0; stroke < 5; stroke++)
        {
            Hand.Strike((int)Key.Escape);
            HandClock.Advance(0.5);
        }
        Assert.Equal(UiScreenType.Intro, Services.Current!.Get<INavigationController>().CurrentScreenType);
        Assert.Empty(journey.BackEnd.Find<CollectorService>().Events);
        for (var year = 0; year < 7; year++) journey.Tap("Earlier");
        journey.Tap("Confirm");
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("TrainingGroup/Back");
        journey.WaitFor(UiScreenType.Intro);
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.VideoContent); // the first video has not been seen yet
    }

    /// <summary>Starts the program a second time, which passes the link to the running one.</summary>
    private void Open(string path)
    {
        string[] options = ["--offscreen", "--data", folder, "--link", "https://companion.example/go/" + path];
        var start = new ProcessStartInfo(Path.Combine(AppContext.BaseDirectory, "Desktop"), options);
        start.Environment["TMPDIR"] = folder; // it may come from a browser, which has one of its own
        using var second = Process.Start(start)!;
        Assert.True(second.WaitForExit(TimeSpan.FromSeconds(30)), "The second program stays.");
        Assert.Equal(0, second.ExitCode);
    }

    /// <summary>The names of the tracked screens, sorted because events may arrive in any order.</summary>
    private static List<string> Names(CollectorService collector) =>
        [.. collector.Events.Select(static entry => (string?)entry["event"]!["data"]!["name"]).OfType<string>()
            .Where(static name => name.Length > 0).Order(StringComparer.Ordinal)];
}
