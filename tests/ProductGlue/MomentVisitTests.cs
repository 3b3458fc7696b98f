using System.Numerics;
using DesignSystem.Buttons;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Layout;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Callouts;
using InstructionsPlatform.Chrome.Attention;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Moments.Swap;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.TimelineView;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using ModelToolkit.Rendering;
using RenderingCore.Cameras;

namespace ProductGlue.Tests;

/// <summary>Steps that ask the builder for more than the next brick.</summary>
public sealed class MomentVisitTests : BuildingVisit
{
    [Fact]
    public void A_step_with_several_ways_is_shown_as_it_was_chosen_the_next_day_too()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81202", "Snow Cabin");
        var step = GoToChoice(visit);
        Assert.Equal(step.MainView, step.CurrentView);
        Press("Cycle");
        Assert.Equal(step.ExtraViews[0], step.CurrentView);
        Press("Ground");
        Assert.True(Scenes.FindAny<BasicCustomizationPresentation>()!.AreOptionsShown);
        Hand.Strike((int)Key.Right); // nothing but the pictures counts now
        Press("View 2");
        Assert.Equal((step, step.ExtraViews[1]), (StepOf(visit), step.CurrentView));
        Assert.False(Scenes.FindAny<BasicCustomizationPresentation>()!.AreOptionsShown);
        var seen = Scenes.FindAll<SceneBrick>().Where(static brick => brick.Visibility == SceneBrickVisibility.Visible);
        Assert.True(step.CurrentView.ActiveBricks.ToHashSet().SetEquals(seen));
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Begin("81202", "Snow Cabin");
        step = GoToChoice(visit);
        Assert.Equal(step.ExtraViews[1], step.CurrentView);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void Next_and_back_work_however_the_pictures_of_a_step_are_opened_and_closed()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81202", "Snow Cabin");
        var (random, shown) = (new Random(4), Scenes.FindAny<BasicCustomizationPresentation>(Inactive.Include)!);
        for (var round = 0; round < 25; round++)
        {
            var step = GoToChoice(visit);
            for (var presses = random.Next(1, 7); presses > 0; presses--)
            {
                switch (random.Next(6))
                {
                    case 0: Hand.Strike((int)Key.Right); break;
                    case 1: Hand.Strike((int)Key.Left); break;
                    case 2 when shown.AreOptionsShown: Hand.Strike((int)Key.Escape); break;
                    case 3: Press("CrossButton", 0); break;
                    case 4: Press($"View {random.Next(3)}", 0); break;
                    default: Press(random.Next(3) == 0 ? "Cycle" : "Ground", 0); break;
                }
                HandClock.Advance(random.NextDouble() * 0.4);
            }
            if (shown.AreOptionsShown) Press("CrossButton");
            HandClock.Advance(10);
            // The next step begins by showing its parts.
            while (Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is not { IsCompleted: true })
            {
                Hand.Strike((int)Key.Right);
                HandClock.Advance(5);
            }
            var at = StepOf(visit);
            Assert.Equal(at == step, shown.IsShowing());
            Hand.Tap(Scenes.FindAny<StepNavigationPresentation>()!.Object.AllBelow<ConfigurableButton>()
                .Find(static one => one.Object.Name.Contains("Previous"))!.Rect);
            HandClock.Advance(10);
            Assert.Equal(at.IndexInCurrentTimeline - 1, StepOf(visit).IndexInCurrentTimeline);
        }
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void A_closer_look_appears_with_its_step_and_hides_while_the_model_is_turned()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81304", "Meadow Dragon");
        var view = (IStepVisualizerControl)Answer<IControl>(visit,
            new DebugRequestControlActiveInstance { Type = typeof(StepVisualizerControl) })!;
        var step = GoTo(visit, "Add the tail and the neck");
        var (shown, marks) = (Scenes.FindAny<AdvancedCalloutsPresentation>()!, step.AdvancedCallouts!.MainViewFocusAreas.FocusArea);
        Assert.Equal(marks, Scenes.FindAll<WorldBillboard>().Select(static mark => mark.Place.Position));
        var window = shown.Object.FindBelow<TexturePicture>()!.Object.Parent!.Get<UiGroup>()!;
        var all = shown.Object.Child("All")!.Get<UiGroup>()!;
        Assert.Equal((1f, 1f), (window.Opacity, all.Opacity));

        // The step's new bricks are outlined, and no control covers them.
        Assert.All(step.Bricks, brick =>
        {
            Assert.All(brick.Renderers, static part => Assert.Equal(RenderConstants.OPAQUE_SELECTION_LAYER.GetMask(), part.Object.Layer));
            var seen = window.Rect.PointToLocal(shown.Camera!.WorldToScreen(brick.GetBrickBounds().Center))
                - new Vector3(window.Rect.Min, 0);
            Assert.False(seen.X > 0 && seen.Y > 0 && seen.X < window.Rect.Size.X && seen.Y < window.Rect.Size.Y,
                $"The window covers {brick.Name}.");
        });

        view.RotateCamera(new(100, 0));
        HandClock.Advance(2);
        Assert.Equal((0f, 0f), (window.Opacity, all.Opacity));
        view.ResetCameraPosition(0.2f);
        HandClock.Advance(2);
        Assert.Equal((1f, 1f), (window.Opacity, all.Opacity));

        var button = shown.Object.FindBelow<Toggle>()!;
        var random = new Random(5);
        for (var round = 0; round < 20; round++)
        {
            for (var presses = random.Next(1, 6); presses > 0; presses--)
            {
                if (random.Next(4) == 0) Hand.Strike((int)(random.Next(2) == 0 ? Key.Right : Key.Left));
                else if (button.IsActiveAndOn) Hand.Tap(button.Rect);
                HandClock.Advance(random.NextDouble() * 0.4);
            }
            HandClock.Advance(3);
            var isOpen = StepOf(visit) == step;
            Assert.Equal((isOpen, isOpen ? marks.Count : 0), (all.Object.Active, Scenes.FindAll<WorldBillboard>().Count));
            Assert.Equal(isOpen && button.IsOn ? 1 : 0, isOpen ? window.Opacity : 0);
            Assert.Equal(HighRefreshRateType.None, shown.GetHighRefreshRateType());
            GoTo(visit, step.Name!);
        }

        // A button alone goes and comes back, too.
        GoTo(visit, "Lay the belly");
        step.AdvancedCallouts.WindowPrefabId = -1;
        GoTo(visit, step.Name!);
        view.RotateCamera(new(100, 0));
        HandClock.Advance(2);
        Assert.Equal(0, all.Opacity);
        view.ResetCameraPosition(0.2f);
        HandClock.Advance(2);
        Assert.Equal(1, all.Opacity);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void The_copies_stay_in_their_place_above_the_model()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81304", "Meadow Dragon");
        GoTo(visit, "Build a hump");
        var bar = Scenes.FindAny<MultiBuildPreviewPresentation>()!.Object.Child("Bar")!.Rect;
        var place = bar.Position2;
        // Until all copies stand beside each other and the row takes the whole screen.
        for (var presses = 0; bar.Position2 == place; presses++)
        {
            Assert.InRange(presses, 0, 10);
            Hand.Strike((int)Key.Right);
            HandClock.Advance(5);
        }
        Hand.Strike((int)Key.Left);
        HandClock.Advance(5);
        Assert.Equal(place, bar.Position2);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void The_window_and_the_step_may_show_different_bricks()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81304", "Meadow Dragon");
        var step = GoTo(visit, "Add the tail and the neck");
        GoTo(visit, "Lay the belly");
        var (hidden, ghost) = (step.Bricks.First(), step.Bricks.Last());
        // Hidden only in the window with the closer look.
        step.AdvancedCallouts!.WidgetView!.CurrentSubBuildVisibility = SceneBrickVisibility.Hidden;
        step.AdvancedCallouts.MainView.Bricks = [new() { Id = hidden.Brick.PersistentId, Visibility = SceneBrickVisibility.Hidden },
            new() { Id = ghost.Brick.PersistentId, Visibility = SceneBrickVisibility.Ghosted }];
        GoTo(visit, step.Name!);
        Assert.Equal((SceneBrickVisibility.Hidden, SceneBrickVisibility.Ghosted), (hidden.Visibility, ghost.Visibility));
        Assert.True(step.CurrentView.ActiveBricks.Except([hidden, ghost]).ToHashSet()
            .SetEquals(Scenes.FindAll<SceneBrick>().Where(static brick => brick.Visibility == SceneBrickVisibility.Visible)));
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void Each_of_two_models_from_the_same_bricks_can_be_built_and_continued_later()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Choose(first: 0, then: []);
        var duck = LastStepOf(visit);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Choose(first: 0, 1, 1, 0, 1);
        var boat = LastStepOf(visit);
        Assert.NotEqual(duck, boat);
        Hand.Strike((int)Key.Left);
        HandClock.Advance(3);
        var step = StepOf(visit).IndexInCurrentTimeline;
        Assert.Equal(1, step);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Choose(first: 1, then: []);
        Assert.Equal(step, StepOf(visit).IndexInCurrentTimeline);
        Assert.Equal(boat, LastStepOf(visit));
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Choose(first: 1, 0);
        Assert.Equal(0, StepOf(visit).IndexInCurrentTimeline);
        Assert.Equal(duck, LastStepOf(visit)); // the model is the same, wherever its bricks have been moved in between
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        foreach (var leave in new[] { () =>
            Hand.Tap(Scenes.FindAll<ConfigurableButton>().First(static one => one.Object.Name == "CrossButton").Rect),
            () => Hand.Strike((int)Key.Escape) })
            Leave(BeginChoice(), leave);
    }

    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void No_sign_lies_on_the_model_that_one_is_to_compare(string device)
    {
        Device.Choose(DeviceModel.ByName(device)!);
        Window.Open("Tests", offscreen: true);
        var visit = BeginComparison();
        var (low, size) = BoundsUtils.GetScreenBounds(Scenes.FindAny<ZRPCamera>()!.LocalCamera,
            BoundsUtils.GetBounds(StepOf(visit).CurrentView.ActiveBricks, BoundsUtils.BoundType.MeshBounds));
        var sign = Scenes.FindAny<AttentionPanelPresentation>()!.Object.AllBelow<Element>()
            .First(static one => one.Object.Name == "Rotation").Rect.GetScreenCoordinates();
        Assert.True(sign.Low.X > low.X + size.X || sign.Low.X + sign.Size.X < low.X, $"{sign} lies on {low}, {size}.");
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void The_model_has_its_real_size_on_the_glass_if_it_fits()
    {
        Window.Open("Tests", offscreen: true);
        Window.MeasureGlass(100, 1);
        var visit = BeginComparison();
        var crossed = Scenes.FindAny<AlignmentValidationPresentation>()!.Object.AllBelow<LineIcon>(Inactive.Include)
            .Single(static one => one.Object.Name == "Crossed").Object;
        Assert.Equal((1, false), (Scale(), crossed.Active));
        Window.BesideWidth = 700; // the device is shown smaller
        HandClock.Advance(2);
        Assert.Equal((1, false), (Scale(), crossed.Active));
        Window.MeasureGlass(1000, 1); // a screen as small as a stamp
        HandClock.Advance(2);
        Assert.True(crossed.Active);
        Assert.InRange(Scale(), 0.05f, 0.9f);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        static float Scale()
        {
            var eye = Scenes.FindAny<ZRPCamera>()!.LocalCamera;
            var centimetre = Vector3.Distance(eye.WorldToScreen(eye.Place.Position), eye.WorldToScreen(eye.Place.Position + eye.Place.Up));
            return MathF.Round(centimetre * 2.54f / Window.GlassDpi, 2);
        }
    }

    [Fact]
    public void A_film_between_two_steps_comes_and_goes_with_its_place()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81304", "Meadow Dragon");
        var (after, player) = (GoTo(visit, "Let flowers grow"), Scenes.FindAny<VideoPlayerPresentation>(Inactive.Include)!);
        var slider = Scenes.FindAny<SliderControl>()!.Get<ElementShowHideTween>()!;
        var random = new Random(8);
        for (var round = 0; round < 4; round++)
        {
            Hand.Strike((int)Key.Left);
            HandClock.Advance(2);
            Assert.Equal((null, true, false), (StepOf(visit), player.IsShowing(), slider.IsVisible));
            Assert.IsType<VideoTransition>(Answer<ITransition>(visit, new DebugRequestCurrentTransition()));
            Assert.DoesNotContain(Scenes.FindAll<SceneBrick>(), static brick => brick.Visibility == SceneBrickVisibility.Visible);
            for (var presses = random.Next(1, 5); presses > 0; presses--)
            {
                Hand.Strike((int)(random.Next(3) == 0 ? Key.Left : Key.Right));
                HandClock.Advance(random.NextDouble() * 0.3);
            }
            HandClock.Advance(12);
            Assert.Equal(StepOf(visit) is null, player.IsShowing());
            GoTo(visit, after.Name!);
            Assert.Equal((after, false, true), (StepOf(visit), player.IsShowing(), slider.IsVisible));
        }
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    /// <summary>Goes to the step in which the builder compares the model with the real one.</summary>
    private QelZorvManager BeginComparison()
    {
        var visit = Begin("81304", "Meadow Dragon");
        GoTo(visit, "Add the tail and the neck");
        while (Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is not AlignmentValidationTransition)
        {
            Hand.Strike((int)Key.Right);
            HandClock.Advance(0.5);
        }
        HandClock.Advance(3);
        return visit;
    }

    private QelZorvManager BeginChoice() =>
        Begin("81304", "Duck or Boat", static _ => Scenes.FindAny<SwapSelectorPresentation>() is not null);

    /// <param name="first">The model that is selected at first.</param>
    /// <param name="then">The models selected after that; the last one is built.</param>
    private QelZorvManager Choose(int first, params int[] then)
    {
        var visit = BeginChoice();
        var items = Scenes.FindAll<SwapCarrouselItem>();
        Assert.Equal(items[first], items.MaxBy(static item => item.Get<Shape>()!.Tint.A));
        foreach (var item in then)
        {
            Hand.Tap(items[item].Rect);
            HandClock.Advance(0.7); // while the pictures are still moving
        }
        var start = Scenes.FindAll<ConfigurableButton>().First(static one => one.Object.Name == "Start").Rect.GetScreenCoordinates();
        for (var tap = 0; tap < 2; tap++) // the second tap of a double tap must not skip the first step
        {
            Hand.Tap(start.Low + start.Size / 2);
            HandClock.Advance(0.1);
        }
        HandClock.Advance(3);
        Assert.Null(Scenes.FindAny<SwapSelectorPresentation>());
        return visit;
    }

    /// <summary>The places of all parts in the last step.</summary>
    private static string LastStepOf(QelZorvManager visit)
    {
        for (var steps = 0; steps < 2; steps++)
        {
            if (StepOf(visit).IsLastInCurrentTimeline) break;
            Hand.Strike((int)Key.Right);
            HandClock.Advance(8);
        }
        Assert.True(StepOf(visit).IsLastInCurrentTimeline);
        return string.Join(' ', Scenes.FindAll<ScenePart>().Select(static part => part.Place.Position.ToString("F2")));
    }

    private static BiStep GoToChoice(QelZorvManager visit) => GoTo(visit, "Where does your snowman stand?");

    private static BiStep GoTo(QelZorvManager visit, string step)
    {
        visit.HandleDebugRequest(new DebugRequestGoToStep { StepName = step });
        HandClock.Advance(2);
        return StepOf(visit);
    }

    private static void Press(string button, double seconds = 2)
    {
        if (Scenes.FindAny<BasicCustomizationPresentation>() is not { } shown) return;
        if (shown.Object.AllBelow<Component>().Find(one => one.Object.Name == button) is { } found) Hand.Tap(found.Rect);
        HandClock.Advance(seconds);
    }
}
