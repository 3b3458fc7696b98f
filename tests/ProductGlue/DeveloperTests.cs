using DesignSystem.Buttons;
using Engine;
using Engine.Controls;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.DeveloperTools.BrickAnimations;
using InstructionsPlatform.DeveloperTools.DebugPanel;
using InstructionsPlatform.DeveloperTools.Export;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.Moments;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.StepView;
using InstructionsPlatform.TimelineView;
using InstructionsPlatform.Tracking;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ProductGlue.Progress;

namespace ProductGlue.Tests;

/// <summary>Opens sets with the tools for authors of instructions.</summary>
public sealed class DeveloperTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_child_never_meets_the_tools()
    {
        Begin("81303", "Moon Manor", isForDevelopers: false);
        Assert.Null(Scenes.FindAny<DebugPanelPresentation>(Inactive.Include));
    }

    [Fact]
    public void The_panel_opens_from_the_top_row_and_leads_to_any_step()
    {
        var visit = Begin("81303", "Moon Manor", isForDevelopers: true);
        var panel = Scenes.FindAny<DebugPanelPresentation>()!;
        Assert.True(panel.IsHidden());
        Hand.Tap(panel.ToggleButton);
        HandClock.Advance(1);
        Assert.True(panel.IsShowing());

        var texts = panel.Object.AllBelow<Label>(Inactive.Include).Select(static label => label.Text).ToArray();
        Assert.Contains("Moon Manor", texts);
        Tap("Warnings tab");
        Assert.Contains("No EOAH view detected", panel.Object.AllBelow<Label>().Select(static label => label.Text));

        Tap("Settings tab");
        panel.Object.AllBelow<TextInput>().Single().Text = "7";
        Tap("Go");
        Assert.Equal(6, StepOf(visit).ChronologicalIndex);
        panel.Object.AllBelow<TextInput>().Single().Text = StepOf(visit).Parent!.Steps[0].Name!;
        Tap("Go");
        Assert.Equal(StepOf(visit).Parent!.Steps[0], StepOf(visit));

        void Tap(string name)
        {
            Hand.Tap(panel.Object.AllBelow<Button>().Single(button => button.Name == name).Rect);
            HandClock.Advance(1);
        }
    }

    [Fact]
    public void Developers_read_the_newest_lines_of_the_wanted_level_and_warnings_by_type()
    {
        Begin("81303", "Moon Manor", isForDevelopers: true);
        var panel = Scenes.FindAny<DebugPanelPresentation>()!;
        panel.ShowImmediate();
        panel.Choose("Log");
        for (var i = 0; i < 50; i++) ZEKOLogger.LogWarning("tests", $"<b>line {i}</b>");
        ZEKOLogger.LogInfo("tests", "too mild");
        HandClock.Advance(1);
        var lines = panel.Object.AllBelow<ScrollView>().Single(static view => view.Name == "Console lines");
        Assert.EndsWith("Warn: line 49", lines.Content!.FindBelow<Label>()!.Text);
        Assert.True(lines.Hidden.Y > 0);
        Assert.Equal(0, lines.Position.Y, 0.01);

        panel.Data.Warnings.Clear();
        panel.Data.Warnings.AddRange([new(KeshWarningType.StickersInUse, "c"), new(KeshWarningType.InBricksInFmp, "a")]);
        panel.Choose("Warnings");
        HandClock.Advance(1);
        panel.Data.Warnings.Add(new(KeshWarningType.InBricksInFmp, "b"));
        HandClock.Advance(1);
        Assert.Equal(["a", "b", "c"],
            panel.Object.AllBelow<Label>().Select(static label => label.Text).Where(static text => text.Length == 1));
    }

    [Fact]
    public void No_line_of_the_log_is_lost_when_several_threads_write()
    {
        var data = new DebugPanelAbstraction(new());
        Parallel.For(0, 4000, _ => data.AddToLog("!"));
        Assert.Equal(4000, data.Log.Count(static letter => letter == '!'));
    }

    [Fact]
    public void The_small_button_tells_the_step_and_the_panel_opens_on_request()
    {
        var visit = Begin("81303", "Moon Manor", isForDevelopers: true);
        var panel = Scenes.FindAny<DebugPanelPresentation>()!;
        var button = panel.ToggleButton.Object;
        Assert.Equal(StepOf(visit).Id, button.Child("Step/Text")!.Get<Label>()!.Text);
        Send(new DiagnosticsUpdatedEventArgument { Name = DiagnosticsUpdatedEventArgument.IsODRActive, Value = true });
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(button.Child("Live")!.Active);
        Send(new DiagnosticsUpdatedEventArgument { Name = DiagnosticsUpdatedEventArgument.IsODRActive, Value = false });
        HandClock.Advance(HandClock.FrameTime);
        Assert.False(button.Child("Live")!.Active);
        Send(new EnableDebugPanelEventArgument());
        Assert.True(panel.IsShowing());

        void Send(EventArgument message) => visit.HandleDebugRequest(
            new DebugRequestControlSendEventArgument { Type = typeof(DebugPanelControl), EventArgument = message });
    }

    [Fact]
    public void Developers_see_that_touches_had_no_response()
    {
        Begin("81201", "Pond House", isForDevelopers: true);
        Hand.Strike((int)Key.Right);
        Hand.Tap(new System.Numerics.Vector2(600, 400)); // while the step changes
        HandClock.Advance(8);
        Assert.Contains(TrackingEventConstants.CUSTOM_INPUT_WITHOUT_RESPONSE, Scenes.FindAny<DebugPanelPresentation>()!.Data.Tracked);
    }

    [Fact]
    public void Developers_unlock_all_paths_of_a_set()
    {
        var visit = Begin("81203", "Cloud Lift", isForDevelopers: true);
        PathProgressSettings[] paths = [];
        visit.SkuProgressUpdated += progress => paths = [.. progress.submodelsProgressList!.SelectMany(static model => model.Paths)];
        visit.HandleDebugRequest(new DebugRequestClickNextStepButton());
        Assert.NotEmpty(paths);
        foreach (var path in paths) path.unlocked = false;
        Press("Unlock all paths");
        Assert.All(paths, static path => Assert.True(path.unlocked));
    }

    [Fact]
    public void The_panels_button_leaves_room_for_the_one_that_brings_the_camera_back()
    {
        Begin("81303", "Moon Manor", isForDevelopers: true);
        Hand.Drag(new(600, 400), new(700, 420));
        HandClock.Advance(1);
        var back = Scenes.FindAny<ResetCameraPresentation>()!;
        Assert.True(back.IsShowing());
        Hand.Tap(back.Object.FindBelow<ConfigurableButton>()!.Rect);
        HandClock.Advance(1);
        Assert.Equal((false, true), (back.IsShowing(), Scenes.FindAny<DebugPanelPresentation>()!.IsHidden()));
    }

    [Fact]
    public void Developers_can_switch_off_animations_and_confetti()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81301", "Hill Mill", isForDevelopers: true);
        var data = Scenes.FindAny<DebugPanelPresentation>()!.Data;
        data.SaveDebugFeatureSettings(DebugFeature.SkipTransitions, true);
        data.SaveDebugFeatureSettings(DebugFeature.SkipConfetti, true);
        var slider = Scenes.FindAny<SliderControl>()!;
        while (StepOf(visit) is not { IsLastInCurrentTimeline: true })
        {
            var before = slider.GetProgressValue();
            Hand.Strike((int)Key.Right);
            Assert.Equal(before + 1, slider.GetProgressValue());
        }
        Assert.Null(Scenes.FindAny<ParticleEffectsPresentation>());
    }

    [Fact]
    public void Bricks_come_from_the_direction_and_in_the_order_set_by_hand()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81201", "Pond House", isForDevelopers: true);
        visit.HandleDebugRequest(new DebugRequestGoToStep { StepName = "4" });
        var editor = Scenes.FindAny<BrickAnimationsEditorPresentation>(Inactive.Include)!;
        Assert.False(editor.IsShowing());
        Press("How bricks fly in");
        HandClock.Advance(1);
        var animations = StepOf(visit).SceneBrickAnimationData;
        var before = animations.ToArray();

        Hand.Tap(Row(0).AllBelow<Button>().Single().Rect);
        HandClock.Advance(0.2);
        Hand.Tap(editor.Object.AllBelow<Button>().Single(static one => one.Name == "Left").Rect);
        HandClock.Advance(0.2);
        Assert.Equal(before[0] with { AnimationDirection = BrickAnimationDirection.Left }, animations[0]);

        Hand.Drag(Hand.Middle(Row(2).Child("Handle")!.Rect),
            Hand.Middle(Row(0).Child("Handle")!.Rect) + new System.Numerics.Vector2(0, 20));
        HandClock.Advance(0.2);
        Assert.Equal([before[2].Brick, before[0].Brick, before[1].Brick], animations.Take(3).Select(static one => one.Brick));

        SceneObject Row(int index) => editor.Object.AllBelow<ScrollView>().Single().Content!.Children[index];
    }

    [Fact]
    public void The_boxes_that_place_the_camera_are_shown_and_follow_the_step()
    {
        var visit = Begin("81201", "Pond House", isForDevelopers: true);
        Assert.Null(Box());
        Press("Why the camera stands here");
        var before = Box();
        Assert.NotNull(before);
        visit.HandleDebugRequest(new DebugRequestGoToStep { StepName = "9" });
        HandClock.Advance(1);
        Assert.NotEqual(before, Box());
        Press("Why the camera stands here");
        Assert.Null(Box());

        static string? Box() => Scenes.FindAll<LineView>().Where(static line => line.Name == "Fitting")
            .Select(static line => string.Join(' ', line.Points)).SingleOrDefault();
    }

    [Fact]
    public void Steps_are_exported_while_they_stand()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81203", "Cloud Lift", isForDevelopers: true);
        var step = StepOf(visit);
        Press("Export all steps");
        Assert.True(HandClock.AdvanceUntil(() => Answer<bool>(visit, new DebugRequestHasActivePopup()), atMost: 60));
        Assert.Equal(step, StepOf(visit));
        Assert.Single(Directory.GetFiles(Path.Combine(Folders.User, "Screenshoter"), "81203.zip", SearchOption.AllDirectories));
    }

    [Fact]
    public void A_bag_that_comes_again_is_photographed_again()
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin("81203", "Cloud Lift", isForDevelopers: true);
        var view = Answer<TransitionTools>(visit, new DebugRequestTransitionTools())!;
        var steps = view.TimelineContext.TimelineData.Steps;
        int[] bags = [1, 1, 2, 1];
        foreach (var (at, step) in steps.Index()) step.Bags = [.. bags.Skip(at).Take(1)];
        var parameters = new ScreenshotControllerParameters { SKU = "81203", IncludeBags = true, ExportStepJsonData = true };
        var export = new ScreenshotController(parameters, new(Folders.User, parameters, "M"), view).ProcessScreenshots();
        Assert.True(HandClock.AdvanceUntil(() => export.IsCompleted, atMost: 60));
        Assert.Equal(3, Count("*_Bag.png"));

        int Count(string files) => Directory.GetFiles(Folders.User, files, SearchOption.AllDirectories).Length;
    }

    /// <summary>Presses one of the developer panel's buttons.</summary>
    private static void Press(string name)
    {
        var panel = Scenes.FindAny<DebugPanelPresentation>()!;
        panel.ShowImmediate();
        panel.Choose("Settings");
        HandClock.Advance(1);
        panel.Object.AllBelow<Button>().Single(button => button.Name == name).Click();
        panel.HideImmediate();
    }

    private QelZorvManager Begin(string set, string path, bool isForDevelopers)
    {
        var visit = new QelZorvManager(
            new()
            {
                SkuId = set,
                ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
                ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
                ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            },
            new()
            {
                SubModel = "model",
                Path = path,
                LoadScenesAdditively = true,
                IsForDevelopers = isForDevelopers,
                LogLevel = ZEKOLogger.LogCategory.Warning,
            }, keys);
        visit.StartExperienceAsync().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo()) is not null, atMost: 60));
        HandClock.Advance(5);
        return visit;
    }

    // There is no step while a film is shown.
    private static BiStep StepOf(QelZorvManager visit) => Answer<BiStep>(visit, new DebugRequestCurrentStepInfo())!;
    private static T? Answer<T>(QelZorvManager visit, DebugRequest request) =>
        visit.HandleDebugRequest(request) is DebugRequestResponse<T> answer ? answer.Result : default;
}
