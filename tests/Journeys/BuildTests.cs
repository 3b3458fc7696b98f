using System.Numerics;
using App;
using App.Data;
using App.Field.Home;
using App.Instructions;
using App.UI.CanvasCamera;
using App.UI.Navigation;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Experience;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Model;
using ProductGlue.Progress;
using RenderingCore.Cameras;

namespace Journeys;

public sealed class BuildTests
{
    private static INavigationController Navigation => Services.Current!.Get<INavigationController>();

    internal static bool IsBuilding => Scenes.FindAny<TimelineViewPresentation>() is not null;

    /// <summary>The saved progress of the Hill Mill.</summary>
    internal static PathProgressSettings Progress =>
        new SkuProgressHelper(BuildingProgress.UserId).GetProgress("81301")!.GetPath("model", "Hill Mill");

    [Fact]
    public void A_set_continues_at_its_saved_step_after_a_restart_and_can_be_finished()
    {
        var home = Directory.CreateTempSubdirectory("companion-builder-").FullName;
        try
        {
            using (var today = new Journey(data: home))
            {
                Begin(today);
                for (var step = 0; step < 9; step++) Next(today);
                Assert.Equal(9, Progress.savedStepIndex);
                today.Tap("Previous");
                today.WaitFor("the step before", () => Progress.savedStepIndex == 8);
                today.Tap("TimelineView_CloseButtonId");
                WaitForField(today);
            }
            using var tomorrow = new Journey(data: home);
            Begin(tomorrow);
            Assert.Equal(8, Progress.savedStepIndex);
            var last = Progress.totalSteps - 1;
            while (Progress.savedStepIndex < last) Next(tomorrow);
            HandClock.Advance(2); // the mill stands, and its confetti flies
            tomorrow.Keep("mill");
            tomorrow.Tap("Next"); // leaves the instructions after the last step
            WaitForField(tomorrow);
        }
        finally { Directory.Delete(home, recursive: true); }
    }

    [Fact]
    public void Instructions_can_be_closed_at_every_moment_of_their_start()
    {
        using var journey = new Journey();
        for (var seconds = 0.0; seconds < 4; seconds += 0.7)
        {
            Begin(journey, waits: false);
            journey.WaitFor("the instructions' scene", () => Scenes.IsLoaded(BaseZorvManager.ExperienceScene));
            HandClock.Advance(seconds);
            if (!IsBuilding) Hand.Strike((int)Key.Escape);
            else journey.Tap("TimelineView_CloseButtonId");
            WaitForField(journey);
        }
    }

    [Theory, InlineData("tablet"), InlineData("phone")]
    public void On_a_dense_screen_everything_stands_at_the_same_place(string device)
    {
        var (plain, dense) = (Look(1), Look(2));
        Assert.Equal(plain.Select(static one => one.Name), dense.Select(static one => one.Name));
        Assert.All(plain.Zip(dense), static pair => Assert.True(Vector2.Distance(pair.First.Middle, pair.Second.Middle) < 2,
            $"{pair.First} {pair.Second}"));

        // The controls and the bricks, in points.
        (string Name, Vector2 Middle)[] Look(int density)
        {
            using var journey = new Journey(DeviceModel.ByName(device), density: density);
            Begin(journey);
            for (var step = 0; step < 3; step++) Next(journey);
            HandClock.Advance(2);
            var eye = Scenes.FindAny<ZRPCamera>()!.LocalCamera;
            return
            [
                .. Scenes.FindAny<TimelineViewPresentation>()!.Object.AllBelow<Element>()
                    .Select(one => (one.Object.Name, Hand.Middle(one.Rect) / density)),
                .. Scenes.FindAll<SceneBrick>().Where(static brick => brick.IsVisible)
                    .Select(brick => (brick.Name, eye.WorldToScreen(brick.Place.Position).AsVector2() / density)),
            ];
        }
    }

    [Fact]
    public void Touches_while_the_instructions_close_change_nothing_in_them()
    {
        using var journey = new Journey();
        Begin(journey);
        for (var step = 0; step < 3; step++) Next(journey);
        var (kept, next) = (Progress.savedStepIndex, Hand.Middle(journey.Find("Next").Rect));
        journey.Tap("TimelineView_CloseButtonId");
        journey.WaitFor("the instructions are gone", () =>
        {
            Hand.Tap(next);
            Hand.Strike((int)Key.Right);
            return !Scenes.IsLoaded(BaseZorvManager.ExperienceScene);
        });
        Assert.Equal(kept, Progress.savedStepIndex);
    }

    [Fact]
    public void The_app_comes_back_although_somebody_fails_at_the_change_of_page()
    {
        using var journey = new Journey();
        // before all screens, which are not made yet
        using var failing = NavigationEventBus.OnScreenChanged.Subscribe(static _ => throw new InvalidOperationException("sample"));
        Begin(journey);
        journey.Tap("TimelineView_CloseButtonId");
        WaitForField(journey);
        journey.WaitFor("the field is seen", () => Services.Current!.Get<CanvasCameraContainer>().UiRaycaster.Opacity == 1, seconds: 2);
        Assert.All(LoggedErrors.Take(), static error => Assert.Contains("sample", error.Text));
    }

    [Fact]
    public void A_step_at_rest_is_not_drawn_although_the_hand_on_the_field_below_still_taps()
    {
        using var journey = new Journey();
        Begin(journey);
        Assert.NotNull(Scenes.FindAny<SkuHighlighterHandController>());
        HandClock.Advance(12); // until the outline has stopped blinking and the picture is refined
        var drawn = 0;
        using (Loop.Every(Phase.BeforeDraw, () => drawn += Redraw.IsAsked ? 1 : 0)) HandClock.Advance(6);
        Assert.InRange(drawn, 0, 1);
    }

    internal static void Begin(Journey journey, bool waits = true, int set = 81301, string path = "Hill Mill")
    {
        if (Services.Current?.Find<INavigationController>()?.CurrentScreenType != UiScreenType.FieldUi)
        {
            journey.Tap("Intro/Start");
            WaitForField(journey);
        }
        Assert.True(Navigation.RequestChangeScreen(UiScreenType.Zorv,
            new ZORVParameters(set, "model", path, false, UiScreenType.FieldUi, UiScreenType.FieldUi, null)));
        if (waits) journey.WaitFor("the first step", () => IsBuilding);
    }

    /// <summary>Goes to the next step and opens a bag on the way, if there is one.</summary>
    internal static void Next(Journey journey)
    {
        var before = Progress.savedStepIndex;
        for (var presses = 0; Progress.savedStepIndex == before; presses++)
        {
            Assert.True(presses < 8, $"\"Next\" leads nowhere from step {before}.");
            journey.Tap("Next");
            HandClock.Advance(1);
        }
    }

    internal static void WaitForField(Journey journey) => journey.WaitFor("the home field", () =>
        Services.Current?.Find<INavigationController>()?.CurrentScreenType == UiScreenType.FieldUi && !Journey.IsChangingScreen
            && !Scenes.IsLoaded(BaseZorvManager.ExperienceScene));
}
