using System.Numerics;
using App;
using App.Data;
using App.Field.Home;
using App.Field.Training.Lessons;
using App.Instructions;
using App.Play;
using App.Start.Tutorial;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.Videos;
using Desktop.Bench;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Experience.Testing;

namespace Journeys;

/// <summary>A child scans, builds, syncs and removes its sets.</summary>
public sealed class SetTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("companion-sets-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    private static T Get<T>() where T : class => Services.Current!.Get<T>();

    /// <summary>Taps the popup's button with this term.</summary>
    private static void Choose(Journey journey, string term)
    {
        journey.WaitFor(UiScreenType.Popup);
        HandClock.Advance(0.1);
        Hand.Tap(Scenes.FindObject("Btn" + term.Replace(" ", ""))!.Rect);
    }

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void A_scanned_set_is_added_with_its_videos_and_the_first_one_plays(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.Tap("SkuConstructionSiteTemplate(Clone)");
        journey.Tap("QrScan");
        Choose(journey, "MOSK_UI/Got it");
        journey.WaitFor(UiScreenType.ScanQrCode);
        HandClock.Advance(1);
        journey.Keep("scanner-" + device);
        CameraScene.Hold("81301");
        journey.WaitFor(UiScreenType.ScanQrCodeResult);
        journey.Keep("scanned-" + device);
        journey.Tap("ResultCard");
        Choose(journey, "MOSK_BI/Add"); // also downloads the set's videos
        journey.WaitFor(UiScreenType.FieldUi);
        journey.WaitFor("the videos are there", () => Get<IDownloadManagementSystem>().TotalVideoCount() == 1);
        HandClock.Advance(5); // until the set has fallen into its place
        Assert.True(Scenes.FindAny<SkuHighlighterHandController>() is { Object.ActiveInScene: true });
        Assert.False(Get<TutorialCanvas>().SpeechBubble.Graphics.Object.Active); // one hint at a time
        journey.Tap("81301");
        journey.WaitFor(UiScreenType.TrainingGroup);
        HandClock.Advance(1);
        journey.Keep("set-" + device);
        journey.Tap("wind");
        journey.WaitFor(UiScreenType.VideoContent);
        journey.WaitFor("the video plays",
            () => Scenes.FindAny<VideoPlayerUtility>() is { VideoPlayer: { IsPlaying: true, FrameCount: > 0 } });
        journey.Keep("video-" + device);
        journey.Tap("VideoContent/Back");
        journey.WaitFor(UiScreenType.TrainingGroup);
        Assert.Contains(Get<IDataManager>().GetCompletedExercises(), exercise => exercise.UID == 301);
    }

    [Fact]
    public void Every_exercise_opens_and_leads_back_and_a_built_set_is_unboxed()
    {
        using var journey = new Journey(link: Link("81301", "build"));
        journey.WaitFor(UiScreenType.TrainingGroup); // the screen that the link opens
        journey.Tap("friend");
        journey.WaitFor(UiScreenType.ExerciseBuildingInstructions);
        var (frame, back) = (journey.Find("ExerciseBuildingInstructions/Frame").Rect,
            Hand.Middle(journey.Find("ExerciseBuildingInstructions/Back").Rect));
        var place = frame.Position2;
        Hand.Drag(back, back + new Vector2(90, -90));
        Assert.Equal(place, frame.Position2);
        Hand.Drag(Hand.Middle(frame), Hand.Middle(frame) + new Vector2(30, 0));
        Assert.InRange(frame.Position2.X, place.X + 20, place.X + 30);
        journey.Tap("ExerciseBuildingInstructions/Back");
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("play");
        journey.WaitFor(UiScreenType.LevelStartCue);
        Hand.Strike((int)Key.Escape);
        journey.WaitFor(UiScreenType.TrainingGroup);

        // The picture of the set goes on sooner than a hand can leave it.
        var picture = (NavigationScreenZorvPreLoadingScreen)Get<NavigationView>().GetScreenFromType(UiScreenType.ZorvPreLoadingScreen);
        var usual = picture.WaitingTimeInSeconds;
        picture.WaitingTimeInSeconds = 3;
        journey.Tap("build");
        journey.WaitFor(UiScreenType.ZorvPreLoadingScreen);
        journey.Tap("ZorvPreLoadingScreen/Back");
        journey.WaitFor(UiScreenType.TrainingGroup);
        picture.WaitingTimeInSeconds = usual;
        Assert.False(Exercise("build").IsCompleted);
        var driver = TestingInterface.Open();
        Build(static () => 3);
        Assert.Equal((60, false, false), (Loop.FrameRate, IsBuilt(), Exercise("build").IsCompleted));
        Build(static () => BuildTests.Progress.totalSteps);
        journey.Keep("built");
        Assert.True(Exercise("build").IsCompleted);
        Assert.True(Exercise("friend").IsCompleted);
        journey.Tap("Progress");
        journey.WaitFor(UiScreenType.FieldUi);
        journey.WaitFor("the box opens", () => Get<IDataManager>().WasUnboxAnimationPlayed("81301"));

        static bool IsBuilt() => Get<IDataManager>().GetCompletedExercises().Any(static exercise => exercise.UID == 302);

        void Build(Func<int> steps)
        {
            journey.Tap("build");
            journey.WaitFor("the instructions", () => driver.IsTimelineViewActive() && !driver.IsLoadingScreenActive());
            driver.ToggleSkipTransitions(true);
            while (driver.GetCurrentStepIndex() + 1 < steps())
            {
                driver.ClickNextStepButton();
                HandClock.Advance(0.1);
            }
            // The exercise is kept while its last step is shown, as the program may be closed there.
            if (steps() == BuildTests.Progress.totalSteps) journey.WaitFor("the exercise is done", IsBuilt, seconds: 3);
            journey.Tap("TimelineView_CloseButtonId");
            journey.WaitFor(UiScreenType.TrainingGroup);
            HandClock.Advance(2);
        }
    }

    [Fact]
    public void A_set_leads_to_the_childs_pictures_and_back()
    {
        using var journey = new Journey(link: Link("81501", ""));
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("picture");
        journey.WaitFor(UiScreenType.LocalUserCreationOverview);
        HandClock.Advance(2);
        journey.Keep("pictures");
        journey.Tap("AddNewCreation");
        journey.WaitFor(UiScreenType.TakePhoto);
        journey.Tap("TakePhoto/Close");
        journey.WaitFor(UiScreenType.LocalUserCreationOverview);
        HandClock.Advance(1); // a second tap on the same place would count as a double tap on the closed page
        journey.Tap("LocalUserCreationOverview/Back");
        journey.WaitFor(UiScreenType.TrainingGroup);
        journey.Tap("TrainingGroup/Back");
        journey.WaitFor(UiScreenType.FieldUi);
        HandClock.Advance(3);
        journey.Keep("home");
        journey.Tap("81501");
        journey.WaitFor(UiScreenType.TrainingGroup);
    }

    /// <summary>A link closes the instructions at different moments; the frame rate and the scenes must always be restored.</summary>
    [Fact]
    public void Instructions_can_be_left_at_any_moment_of_their_start()
    {
        using var journey = new Journey(link: Link("81301", "build"));
        journey.WaitFor(UiScreenType.TrainingGroup);
        for (var frames = 0; frames < 6; frames++)
        {
            journey.Tap("build");
            journey.WaitFor(UiScreenType.Zorv);
            HandClock.Advance(frames * HandClock.FrameTime);
            Get<INavigationController>().GoToTrainingPage("81301", navigateToExerciseId: null);
            journey.WaitFor(UiScreenType.TrainingGroup);
            HandClock.Advance(2);
            Assert.Equal((60, "UI"), (Loop.FrameRate, string.Join(' ', Scenes.Loaded.Select(static scene => scene.Name))));
        }
    }

    [Fact]
    public void The_animation_for_scanning_a_tag_shows_each_figure_in_turn()
    {
        using var journey = new Journey(link: Link("81301", "build"));
        journey.WaitFor(UiScreenType.TrainingGroup);
        var set = (ScreenParameterTrainingGroup)Get<INavigationModel>().CurrentParameters!;
        Assert.True(Get<INavigationController>().RequestChangeScreen(UiScreenType.ScanTagToUnlock, set));
        journey.WaitFor(UiScreenType.ScanTagToUnlock);
        var figure = journey.Find("Hand/Figure").Get<Picture>()!;
        var shown = new List<string>();
        for (var pass = 0; pass < 4; pass++)
        {
            journey.Find("Band/Box", seconds: 10);
            journey.Find("Band/Set", seconds: 10);
            shown.Add($"{figure.Sprite!.GetHashCode()}");
        }
        Assert.Equal((3, shown[0]), (shown.Distinct().Count(), shown[3]));
        journey.Tap("ScanTagToUnlock/Back");
        journey.WaitFor(UiScreenType.TrainingGroup);
    }

    private static string Link(string set, string exercise) => $"https://companion.example/go/371/{set}/build/{exercise}";

    [Fact]
    public void Changes_to_the_same_sets_on_two_offline_devices_are_merged()
    {
        using (var journey = Start("tablet"))
        {
            AccountTests.SignIn(journey);
            GoHome(journey);
            Get<IDataManager>().AddToDigitalCollection("81301");
            Get<IDataManager>().AddToDigitalCollection("81302");
            Get<IGameModel>().SetExerciseCompleted(301);
            Synchronise(journey);
        }
        using (var journey = Start("phone"))
        {
            AccountTests.SignIn(journey);
            GoHome(journey);
            journey.WaitFor("both sets stand there", () => Field == "81301 81302");
            journey.Tap("81301");
            journey.WaitFor(UiScreenType.TrainingGroup);
            Assert.True(Exercise("wind").IsCompleted);

            // Without a network both sets are removed and a new one is added.
            Device.HasNetwork = false;
            HandClock.Advance(60);
            journey.Tap("Manage");
            HandClock.Advance(1);
            journey.Tap("Set/Action");
            Choose(journey, "MOSK_TRAINING/Remove");
            journey.WaitFor(UiScreenType.FieldUi);
            Get<IDataManager>().RemoveFromDigitalCollection("81302");
            Get<IDataManager>().AddToDigitalCollection("81303");
            journey.WaitFor("the field shows it", () => Field == "81303");
        }
        using (var journey = Start("tablet"))
        {
            Device.HasNetwork = false;
            GoHome(journey);
            HandClock.Advance(300);
            Get<IDataManager>().RemoveFromDigitalCollection("81301");
            Get<IDataManager>().AddToDigitalCollection("81301"); // later than its removal on the phone
            Device.HasNetwork = true;
            Synchronise(journey);
        }
        foreach (var device in (string[])["phone", "tablet"])
        {
            using var journey = Start(device);
            GoHome(journey);
            journey.WaitFor($"the {device} has heard of all", () => Field == "81301 81303");
        }
    }

    private static string Field =>
        Scenes.FindAny<SkuContainerView>() is { } row ? string.Join(' ', row.Tiles.Select(tile => tile.Identifier).Order()) : "";

    private static ExerciseButton Exercise(string name) => Scenes.FindObject(name)!.Get<ExerciseButton>()!;

    private Journey Start(string device) =>
        new(DeviceModel.ByName(device), data: Path.Combine(folder, device), services: Path.Combine(folder, "services"));

    private static void GoHome(Journey journey)
    {
        journey.Tap("Intro/Start");
        journey.WaitFor(UiScreenType.FieldUi);
    }

    private static void Synchronise(Journey journey)
    {
        Get<ISyncController>().SyncAll(isLoginSync: false, onChange: null);
        journey.WaitFor("everything is sent", () => Get<ISyncController>().SyncState.State == SyncResult.Success);
    }
}
