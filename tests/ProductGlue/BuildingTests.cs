using System.Numerics;
using DesignSystem.Buttons;
using Engine.Controls;
using Engine.Devices;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Settings;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Materials;
using ModelToolkit.Model;
using ModelToolkit.Rendering;
using ProductGlue.Progress;

namespace ProductGlue.Tests;

/// <summary>Opens a path, builds it and closes it again, as a child does.</summary>
public sealed class BuildingTests : BuildingVisit
{
    [Fact]
    public void A_path_opened_again_continues_at_the_last_step()
    {
        var visit = Begin();
        Assert.Equal(0, StepOf(visit).IndexInCurrentTimeline);
        for (var steps = 0; steps < 3; steps++)
        {
            Hand.Strike((int)Key.Right);
            HandClock.Advance(8);
        }
        var reached = StepOf(visit);
        Assert.True(reached.IndexInCurrentTimeline > 0);
        visit.SettingsController.SetMusicStatus(false);
        visit.SettingsController.Save();
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Begin();
        Assert.Equal(reached.Name, StepOf(visit).Name);
        Hand.Strike((int)Key.Right);
        HandClock.Advance(0.1);
        Assert.Contains(Scenes.FindAll<Engine.Media.SoundSource>(), static sound => sound.Group is { Volume: 1, Mixer.Name: "SfxMixer" });
        Leave(visit, () => visit.HandleDebugRequest(new ExitTimelineDebugRequest()));
    }

    [Theory]
    [InlineData(100, 201, 0.5)]
    [InlineData(199, 201, 0.99)] // the end was near, but isn't reached by a look
    [InlineData(200, 201, 1)]
    [InlineData(3, 5, 0.75)]
    [InlineData(4, 5, 1)]
    public void A_path_goes_on_at_about_the_same_place_in_another_version_of_the_set(int reached, int of, double part)
    {
        var visit = GoOnFrom(reached, of);
        var record = new SkuProgressHelper($"{Guid.Empty}").GetProgress("81201")!.GetPath("model", "Pond House");
        Assert.Equal((int)((record.totalSteps - 1) * part), record.savedStepIndex);
        Assert.Equal(record.savedStepIndex, StepOf(visit).IndexInCurrentTimeline);
        Assert.Equal(reached + 1 == of, record.IsCompleted());
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    /// <summary>A piece that was still to come must not have moved to an earlier step, where nothing tells the builder to add it.</summary>
    /// <param name="lacked">The pieces that were to come from this step on, when there were 44.</param>
    [Theory]
    [InlineData(28, 43)]
    [InlineData(42, 10)]
    public void Whoever_has_begun_the_first_Pond_House_is_still_told_of_all_its_pieces(int reached, int lacked)
    {
        var visit = GoOnFrom(reached, of: 44);
        var step = StepOf(visit);
        Assert.InRange(step.Bricks.Count + step.CurrentView.InactiveBricks.Count - lacked, 0, 8); // or of some that stand already
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    /// <summary>Opens the Pond House for a child who has reached this step in another version of it.</summary>
    private QelZorvManager GoOnFrom(int reached, int of)
    {
        Leave(Begin(), () => Hand.Strike((int)Key.Escape));
        var helper = new SkuProgressHelper($"{Guid.Empty}");
        var progress = helper.GetProgress("81201")!;
        progress.SetCurrentStep("model", "Pond House", reached, of, isVideoMediaStep: false, videoProgress: 0);
        helper.SetProgress(progress, "81201");
        return Begin();
    }

    [Theory]
    [InlineData("81201")]
    [InlineData("81304")] // has several paths
    public void A_whole_model_is_built_in_one_visit(string set)
    {
        const string whole = SubmodelProgressSettings.MODULAR_PATH_NAME;
        var visit = Begin(set, whole, static visit => visit.IsPathOpen);
        Hand.Strike((int)Key.Right);
        HandClock.Advance(8);
        var reached = StepOf(visit);
        Assert.True(reached.IndexInCurrentTimeline > 0);
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        visit = Begin(set, whole, static visit => visit.IsPathOpen);
        Assert.Equal(reached.Name, StepOf(visit).Name);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Theory]
    [InlineData("81201", true)]
    [InlineData("81202", false)]
    public void A_special_material_can_be_for_certain_sets_only(string set, bool isSpecial)
    {
        MaterialFactory.Instance.MaterialLibrary.ProcessLibraryJson($$"""
            {"bricks":[{"brickId":150101,"parts":[{"partId":150101,"surfaces":[
              {"surfacePath":"*","materialType":"Textile","flags":["per-sku"],"skus":[{{set}}]}]}]}]}
            """);
        Leave(Begin(), () =>
        {
            Assert.Equal(isSpecial, Scenes.FindAll<MeshView>().Any(static view => view.Material?.Name.Contains("Textile") == true));
            Hand.Strike((int)Key.Escape);
        });
        Assert.Equal(-1, MaterialFactory.skuId);
    }

    [Fact]
    public void While_a_child_builds_nothing_is_drawn()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin();
        for (var steps = 0; steps < 4; steps++)
        {
            Hand.Strike((int)Key.Right);
            HandClock.Advance(8);
        }
        HandClock.Advance(5);
        var pictures = 0;
        using (Loop.Every(Engine.Time.Phase.BeforeDraw, () => pictures += Redraw.IsAsked ? 1 : 0)) HandClock.Advance(3);
        Assert.Equal(0, pictures);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void The_step_after_a_finished_part_waits_for_the_confetti_unless_next_is_pressed_again()
    {
        var (visit, done) = (Begin("81203", "Cloud Lift"), 0);
        do Slide(visit, ++done);
        while (StepOf(visit) is not { Parent: { Name: "Basket" } basket } step || basket.LastBiStep != step);
        HandClock.Advance(2);

        Hand.Strike((int)Key.Right);
        Assert.Equal((done + 1, true), (Kept("81203", "Cloud Lift"), IsConfettiShowing())); // the visit may end during the confetti
        HandClock.Advance(1);
        Assert.False(HasBegun());
        HandClock.Advance(1);
        Assert.True(HasBegun());
        Hand.Strike((int)Key.Right); // opens a bag
        HandClock.Advance(8);

        Hand.Strike((int)Key.Left);
        Hand.Strike((int)Key.Right);
        Hand.Strike((int)Key.Left); // back before the confetti has ended
        HandClock.Advance(2);
        Assert.Equal(done, Kept("81203", "Cloud Lift"));
        Hand.Strike((int)Key.Right);
        Assert.False(HasBegun());
        Hand.Strike((int)Key.Right);
        Assert.True(HasBegun());
        Leave(visit, () => Hand.Strike((int)Key.Escape));

        bool HasBegun() => Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is not null;
    }

    [Fact]
    public void A_finished_model_stands_before_its_confetti_flies()
    {
        var visit = Begin();
        Slide(visit, 1000);
        var end = StepOf(visit).IndexInCurrentTimeline;
        Hand.Strike((int)Key.Left);
        HandClock.Advance(2);

        Hand.Strike((int)Key.Right);
        Hand.Strike((int)Key.Left); // back before it stands
        HandClock.Advance(2);
        Assert.False(IsConfettiShowing());

        Hand.Strike((int)Key.Right);
        Assert.Equal((end, false), (Kept("81201", "Pond House"), IsConfettiShowing()));
        HandClock.Advance(1);
        Assert.Equal((true, true), (HasArrived(), IsConfettiShowing()));

        Hand.Strike((int)Key.Left);
        HandClock.Advance(6);
        Hand.Strike((int)Key.Right);
        Assert.False(HasArrived());
        Hand.Strike((int)Key.Right); // who doesn't wait sees the model, too
        Assert.Equal((true, true), (HasArrived(), IsConfettiShowing()));
        HandClock.Advance(3);
        Leave(visit, () => Hand.Strike((int)Key.Right)); // the last step of the path has been built

        bool HasArrived() => Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is { IsCompleted: true };
    }

    [Fact]
    public void A_turned_model_comes_back_by_its_button_and_with_the_next_step()
    {
        var visit = Begin();
        var panel = (IElementOverviewControl)Answer<IControl>(visit,
            new DebugRequestControlActiveInstance { Type = typeof(ElementOverviewControl) })!;
        panel.Show(ElementOverviewState.Open);
        HandClock.Advance(2);
        var (camera, button) = (Scenes.FindAny<CameraPositioningBehaviour>()!, Scenes.FindAny<ResetCameraPresentation>()!);
        var home = (camera.Place.Position, camera.Place.Rotation);
        Assert.False(button.IsShowing());
        Hand.Drag(new(760, 400), new(900, 450));
        HandClock.Advance(1);
        Assert.True(Vector3.Distance(home.Position, camera.Place.Position) > 5);
        Assert.True(button.IsShowing());
        Hand.Tap(button.Object.FindBelow<ConfigurableButton>()!.Rect);
        HandClock.Advance(2);
        Assert.Equal(home, (camera.Place.Position, camera.Place.Rotation));
        Assert.False(button.IsShowing());

        Hand.Drag(new(760, 400), new(600, 250));
        var before = StepOf(visit);
        do // a bag may have to be opened first
        {
            Hand.Strike((int)Key.Right);
            HandClock.Advance(8);
        }
        while (StepOf(visit) == before || Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is not { IsCompleted: true });
        Assert.False(button.IsShowing());
        var wanted = panel.State == ElementOverviewState.Open
            ? StepOf(visit).CurrentView.CameraData!
            : StepOf(visit).CurrentView.EnlargedCameraData!;
        Assert.Equal(wanted.Position, camera.Place.Position);
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Theory]
    [InlineData(Key.Right)]
    [InlineData(Key.Escape)]
    public void A_key_first_closes_the_panel_that_covers_the_step(Key key)
    {
        var visit = Begin();
        var panel = (IElementOverviewControl)Answer<IControl>(visit,
            new DebugRequestControlActiveInstance { Type = typeof(ElementOverviewControl) })!;
        var step = StepOf(visit);
        panel.Show(ElementOverviewState.Fullscreen);
        HandClock.Advance(1);
        Hand.Strike((int)key);
        HandClock.Advance(1);
        Assert.Equal((ElementOverviewState.Open, step), (panel.State, StepOf(visit)));
        Leave(visit, () => Hand.Strike((int)Key.Escape));
    }

    [Fact]
    public void At_the_end_of_a_path_one_chooses_how_to_go_on_and_finds_the_way_back()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81304", "Meadow Dragon");
        Slide(visit, 1000);
        HandClock.Advance(2);
        var end = StepOf(visit).IndexInCurrentTimeline;
        Choose("node-instruction-2");
        Assert.Equal((0, end), (StepOf(visit).IndexInCurrentTimeline, Kept("Meadow Dragon")));
        Assert.DoesNotContain(Scenes.FindAll<SceneBrick>(), IsOutlined); // the dragon is not new

        BuildOne();
        Hand.Strike((int)Key.Left);
        HandClock.Advance(1);
        Hand.Strike((int)Key.Left); // before the first step
        Until("Meadow Dragon");
        Assert.Equal(end, StepOf(visit).IndexInCurrentTimeline);
        Choose("node-instruction-1");
        BuildOne();
        Leave(visit, () => Hand.Strike((int)Key.Escape));
        Assert.Equal((end, 1, 0), (Kept("Meadow Dragon"), Kept("Baby Dragon"), Kept("Treasure Chest")));

        static bool IsOutlined(SceneBrick brick) =>
            brick.Renderers.Exists(static part => part.Object.Layer == RenderConstants.OPAQUE_SELECTION_LAYER.GetMask());

        void BuildOne() // the bags have to be opened first
        {
            for (var presses = 0; presses < 20
                && (StepOf(visit).IndexInCurrentTimeline == 0
                    || Answer<ITransition>(visit, new DebugRequestCurrentTransition()) is not { IsCompleted: true }); presses++)
            {
                Hand.Strike((int)Key.Right);
                HandClock.Advance(8);
            }
            Assert.Equal(1, StepOf(visit).IndexInCurrentTimeline);
        }

        void Choose(string way)
        {
            var before = Path();
            Hand.Strike((int)Key.Right);
            HandClock.Advance(0.2);
            Assert.False(Card().IsUsable); // the card is still moving to its place
            HandClock.Advance(10);
            Hand.Strike((int)Key.Escape); // closes only the choice
            HandClock.Advance(1);
            Hand.Strike((int)Key.Right);
            HandClock.Advance(10);
            Hand.Tap(Card().Rect);
            Assert.True(HandClock.AdvanceUntil(() => Path() is { } now && now != before, atMost: 60), "Nothing comes after the choice.");
            HandClock.Advance(2);

            Button Card() => Scenes.FindAll<ChoiceCardItem>().First(card => card.Object.Name == "Choice " + way).Get<Button>()!;
        }

        void Until(string path)
        {
            Assert.True(HandClock.AdvanceUntil(() => Path() == path, atMost: 60), $"{path} does not come back.");
            HandClock.Advance(2);
        }

        string? Path() => Answer<string>(visit, new DebugRequestCurrentPath());
        int Kept(string path) => new SkuProgressHelper($"{Guid.Empty}").GetProgress("81304")!.GetPath("model", path).savedStepIndex;
    }

    [Fact]
    public void Hasty_presses_in_the_choice_open_only_one_path()
    {
        Window.Open("Tests", offscreen: true);
        var random = new Random(8);
        var (visit, hasEnded) = (Begin("81304", "Meadow Dragon"), false);
        Listen();
        var seen = new HashSet<string>();
        for (var round = 0; round < 25; round++)
        {
            Slide(visit, 1000);
            HandClock.Advance(2);
            Hand.Strike((int)Key.Right);
            HandClock.Advance(3 + random.NextDouble());
            for (var presses = random.Next(2, 7); presses > 0; presses--)
            {
                if (random.Next(4) == 0) Hand.Strike((int)(random.Next(3) switch { 0 => Key.Left, 1 => Key.Right, _ => Key.Escape }));
                else Hand.Tap(new(random.Next(200, 1100), random.Next(150, 650)));
                HandClock.Advance(random.NextDouble() * 0.4);
            }
            HandClock.Advance(15);
            if (hasEnded)
            {
                visit = Begin("81304", "Meadow Dragon");
                hasEnded = false;
                Listen();
                continue;
            }
            Assert.Single(Scenes.FindAll<TimelineViewPresentation>());
            Assert.False(Answer<bool>(visit, new DebugRequestHasActivePopup()));
            seen.Add(Answer<string>(visit, new DebugRequestCurrentPath())!);
        }
        Assert.True(seen.Count > 2, string.Join(", ", seen));

        void Listen() => visit.ExperienceExitEndEvent += () =>
        {
            hasEnded = true;
            return Task.CompletedTask;
        };
    }

    [Fact]
    public void Without_a_story_the_models_themselves_are_shown_to_choose_from()
    {
        Window.Open("Tests", offscreen: true);
        var (packaged, other) = (Folders.Packaged, Directory.CreateTempSubdirectory("no-story-").FullName);
        try
        {
            foreach (var entry in Directory.EnumerateFileSystemEntries(packaged))
                File.CreateSymbolicLink(Path.Combine(other, Path.GetFileName(entry)), entry);
            File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(other, "Skus", "81303")).FullName,
                "81303.81303M.1.en-us.json"), "{}");
            Folders.Packaged = other;
            var visit = Begin("81303", "Moon Manor");
            Slide(visit, 1000);
            HandClock.Advance(2);
            Hand.Strike((int)Key.Right);
            HandClock.Advance(10);
            var cards = Scenes.FindAll<ChoiceCardItem>();
            Assert.Equal(["Choice Bell Tower", "Choice Moon Tower"], cards.Select(static card => card.Object.Name).Order());
            var seen = cards.Select(static card =>
                ((Texture)card.Object.FindBelow<TexturePicture>()!.Texture!).Pixels().ToArray().Distinct().Count()).ToArray();
            Assert.All(seen, static colours => Assert.True(colours > 50, $"The picture has {colours} colours."));
            Hand.Tap(cards.Find(static card => card.Object.Name.EndsWith("Bell Tower", StringComparison.Ordinal))!.Rect);
            Assert.True(HandClock.AdvanceUntil(() => Answer<string>(visit, new DebugRequestCurrentPath()) == "Bell Tower", atMost: 60));
            Leave(visit, () => Hand.Strike((int)Key.Escape));
        }
        finally
        {
            Folders.Packaged = packaged;
            Directory.Delete(other, recursive: true);
        }
    }

    [Theory]
    [InlineData("81201", "Pond House", 1)]
    [InlineData("81501", "North Quay", 2)]
    [InlineData("81304", "Meadow Dragon", 3)] // has each kind of special step
    [InlineData("81202", "Snow Cabin", 4)] // is told as a story
    public void The_model_matches_its_step_after_random_input(string set, string path, int seed)
    {
        var visit = Begin(set, path);
        var random = new Random(seed);
        IStepNavigationControl bar = null!;
        SliderControl slider = null!;
        for (var touch = 1; touch <= 400; touch++)
        {
            // Each path has its own.
            bar = (IStepNavigationControl?)Answer<IControl>(visit,
                new DebugRequestControlActiveInstance { Type = typeof(StepNavigationControl) }) ?? bar;
            slider = Scenes.FindAny<SliderControl>() ?? slider;
            switch (random.Next(10))
            {
                case < 4: Hand.Tap(bar.GetNextButtonRect()); break;
                case 4: Hand.Tap(bar.GetPreviousButtonRect()); break;
                case 5: Hand.Drag(Hand.Middle(slider.Object.Child("Handle")!.Rect), Anywhere(), random.NextDouble()); break;
                case 6: Hand.Strike((int)(random.Next(3) == 0 ? Key.Left : Key.Right)); break;
                case 7: Hand.Tap(Anywhere()); break;
                default: Hand.Drag(Anywhere(), Anywhere(), random.NextDouble() / 2); break;
            }
            HandClock.Advance(random.NextDouble() * 0.5);
            if (touch % 20 > 0) continue;
            HandClock.Advance(10);
            if (Answer<BiStep>(visit, new DebugRequestCurrentStepInfo()) is not { } step) continue;
            var transition = Answer<ITransition>(visit, new DebugRequestCurrentTransition());
            // Until a bag is opened, the slider is hidden and stands at the step before it.
            if (transition is not BagOpeningTransitionHandler) Assert.Equal(step.IndexInCurrentTimeline, slider.GetProgressValue());
            if (transition is not { IsCompleted: true }) continue; // it waits for the builder
            var seen = Scenes.FindAll<SceneBrick>().Where(static brick => brick.Visibility == SceneBrickVisibility.Visible);
            Assert.True(step.CurrentView.ActiveBricks.Where(_ => !step.HasRightVsWrong).ToHashSet().SetEquals(seen),
                $"{touch}: {step.Name}");
        }
        visit.RequestExperienceExit();
        HandClock.Advance(5);

        // Leaves out the button that closes the view.
        Vector2 Anywhere() => new(random.Next((int)(Device.Pixels.X * 0.9f)), random.Next((int)Device.Pixels.Y));
    }

    private static void Slide(QelZorvManager visit, int step) => visit.HandleDebugRequest(new DebugRequestControlSendEventArgument
    {
        Type = typeof(StepNavigationControl),
        EventArgument = new SliderDragEventArgument { SliderIndex = step },
    });

    private static int Kept(string set, string path) =>
        new SkuProgressHelper($"{Guid.Empty}").GetProgress(set)!.GetPath("model", path).savedStepIndex;

    private static bool IsConfettiShowing() => Scenes.FindAny<ParticleEffectsPresentation>()?.IsShowing() == true;
}
