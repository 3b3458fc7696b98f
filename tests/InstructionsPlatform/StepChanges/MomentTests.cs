/*
 * Runs the transitions of special steps, such as camera flights, bag openings and changes of path,
 * against real set data and a simulated Stage. Open loads a set and returns the stage, a selector
 * and the steps. A test typically executes a transition, lets AnswerAll report the pending
 * animations, and checks what the stage has recorded. Answers come late unless a test changes
 * that, so the state between Execute and the end of the animations can be seen. Where a test must
 * hear a control's calls, it swaps that control in a copy of the stage's tools.
 */
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.StepChanges;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Drafts;
using ModelToolkit.Model;
using ModelToolkit.Providers;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Tests.StepChanges;

/// <summary>Special steps lock controls for a while, and have to unlock them.</summary>
public sealed class MomentTests : LoadingTest
{
    private readonly BiLoadManager manager;

    public MomentTests() => manager = Manager(LoadMethod.STREAMING_ASSETS);

    public override void Dispose()
    {
        manager.Dispose();
        base.Dispose();
    }

    /// <summary>
    /// The time grows with the distance but not in proportion: 10 takes 0.5 seconds, ten times as
    /// far takes 0.8, and no distance at all still takes 0.375.
    /// </summary>
    [Theory]
    [InlineData(0, 0.375)]
    [InlineData(10, 0.5)]
    [InlineData(100, 0.8)]
    public void A_camera_takes_its_time_and_nobody_goes_on_before_it_shows_the_real_size(float distance, float seconds)
    {
        var (stage, selector, steps) = Open("81302");
        stage.CameraDistance = distance;
        var step = steps.First(step => step.HasAlignmentValidation);
        var way = selector.SelectTransition(steps[steps.ToList().IndexOf(step) - 1], step, isContinuationTransition: false);
        way.Execute();
        // The transition counts as completed while the camera still flies, so it is the locked bar
        // that holds the builder back until the flight has answered.
        Assert.Equal((true, false, seconds), (way.IsCompleted, stage.ChecksAlignment, stage.CameraDuration));
        Assert.Contains("bar", stage.Locked);
        stage.AnswerAll();
        Assert.True(stage.ChecksAlignment);
        // After the flight the bar is free again, but the model stays locked while the real size
        // is shown, until Cleanup unlocks it.
        Assert.Equal(["model"], stage.Locked);
        way.Cleanup();
        Assert.Equal((false, 0), (stage.ChecksAlignment, stage.Locked.Count));

        // The real-size check is not shown to a builder who leaves the step at once.
        way = selector.SelectTransition(steps[steps.ToList().IndexOf(step) - 1], step, isContinuationTransition: false);
        way.Execute();
        // Cleanup comes before the flight has answered. The late answers still arrive in AnswerAll
        // and must neither start the check nor lock anything again.
        way.Cleanup();
        stage.AnswerAll();
        Assert.Equal((false, 0), (stage.ChecksAlignment, stage.Locked.Count));
    }

    [Fact]
    public void Where_no_brick_flies_in_the_new_ones_have_their_line_at_once()
    {
        var (stage, selector, steps) = Open("81501");
        stage.Answers = Answers.AtOnce;
        // The search begins at index 1 so that a step stands before the one found. The step must
        // have animation data, or the absence of a flight would prove nothing.
        var at = steps.ToList().FindIndex(1,
            static step => step.MainView.CameraData is { Orthographic: true } && step.EopBricks.Count > 0
                && step.SceneBrickAnimationData.Count > 0);
        selector.SelectTransition(steps[at - 1], steps[at], isContinuationTransition: false).Execute();
        Assert.Empty(steps[at].EopBricks.Except(steps[at].DisabledBricks).Except(stage.Outlined));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Beside_a_bag_lie_the_parts_that_are_in_none(bool isForYoungBuilders)
    {
        var (stage, _, steps) = Open("81301");
        var data = stage.Context.TimelineData;
        data.IsFourPlus = isForYoungBuilders;
        var step = steps.First(step => step.Bags.Count > 0);
        var brick = step.Bricks.First(brick => !brick.IsStickerBrick);
        var loose = new BrickInfo(brick.Brick, brick.Draft);
        var pictures = new List<RenderTarget>();
        IReadOnlyList<LooseElementViewInfo> shown = [];
        var (marked, continued) = (0, 0);
        var tools = stage.Tools with
        {
            BagService = StandIn.For<IBagService>((name, arguments) => name switch
            {
                nameof(IBagService.GetLooseBricks) => new[] { loose, loose },
                nameof(IBagService.GetBricksForBag) => Array.Empty<BrickInfo>(),
                nameof(IBagService.MarkBagAsOpened) => marked = (int)arguments[0]!,
                _ => null,
            }),
            ImageService = StandIn.For<IImageService>((_, _) =>
            {
                // A new target for each call lets Single, further down, prove that one picture was
                // made for the two equal parts.
                pictures.Add(new(4, 4));
                return pictures[^1];
            }),
            BagVisualizer = StandIn.For<IBagVisualizerControl>((name, arguments) =>
            {
                if (name != nameof(IBagVisualizerControl.Show)) return null;
                shown = [.. (IReadOnlyList<LooseElementViewInfo>)arguments[3]!];
                ((Action)arguments[5]!)();
                return null;
            }),
        };
        var way = new BagOpeningTransitionHandler(new(tools, steps[0], step, step.CurrentView, new()), 2, () => continued++,
            useBrickFirstPartTransformationForLooseElements: true);
        way.Execute();
        stage.AnswerAll(); // the model has come back
        // Both versions show one entry for the two parts. The count stands in the text as 2x with
        // an amount of 1, but for young builders it is the amount of 2.
        Assert.Equal([(pictures.Single(), isForYoungBuilders ? "" : "2x", isForYoungBuilders ? 2 : 1)],
            shown.Select(one => ((RenderTarget)one.Texture!, one.Text, one.Amount)));
        // The continuation has run before the transition is completed, so Complete must not run it
        // again.
        Assert.Equal((2, 1, false), (marked, continued, way.IsCompleted));
        way.Complete();
        way.Cleanup();
        Assert.Equal((1, 0), (continued, stage.QuickPictures));
        Assert.True(pictures[0].IsGone);
    }

    /// <summary>Else the panel would show them beside an empty stage, and beside the finished sub-build.</summary>
    [Fact]
    public void The_parts_of_the_last_step_leave_with_its_model_when_a_sub_build_begins()
    {
        var (stage, _, steps) = Open("81302");
        var at = steps.ToList().FindIndex(static step => step is QbxfStep one && one.FindParentMultiBuild() is not null);
        var heard = new List<string>();
        var tools = stage.Tools with
        {
            ElementOverviewControl = StandIn.For<IElementOverviewControl>((name, _) => Hear(name)),
            ElementOverviewTransitionHandler = StandIn.For<IElementOverviewTransitionHandler>((name, _) => Hear(name)),
        };
        InstructionsTransitionContext change = new(tools, steps[at - 1], steps[at], steps[at].CurrentView, new());
        // Each handler gets the same change on the same stage. The list is cleared in between, so
        // each has to call Hide and then HandleEop by itself, once each.
        foreach (var way in (ITransition[])[new MultiBuildTransitionHandler(change), new NormalSubBuildTransitionHandler(change),
            new SiblingSubBuildTransitionHandler(change)])
        {
            heard.Clear();
            way.Execute();
            stage.AnswerAll();
            way.Cleanup();
            Assert.Equal([nameof(IShowHideControl.Hide), nameof(IElementOverviewTransitionHandler.HandleEop)], heard);
        }

        object? Hear(string name)
        {
            // Reading a property is no action, so getters are not recorded.
            if (!name.StartsWith("get_", StringComparison.Ordinal)) heard.Add(name);
            return null;
        }
    }

    [Fact]
    public void Where_the_next_picture_comes_at_once_the_old_one_dissolves()
    {
        var (stage, selector, steps) = Open("81301");
        // Sorted and without repeats, so the expected names below must be in alphabetical order,
        // however often a kind of transition dissolves.
        var leaps = new SortedSet<string>();
        foreach (var (before, step) in steps.Zip(steps.Skip(1)))
        {
            selector.SelectInstantTransition(null, before).Execute();
            // Read after the instant transition, so that a dissolve caused by setting up the
            // earlier step is not counted.
            var dissolved = stage.Dissolved;
            var way = selector.SelectTransition(before, step, isContinuationTransition: false);
            way.Execute();
            // Answers can start timers and timers can start animations, so both are moved on in
            // turn over four rounds.
            for (var rest = 0; rest < 4; rest++)
            {
                stage.AnswerAll();
                HandClock.Advance(1);
            }
            if (stage.Dissolved > dissolved) leaps.Add(way.GetType().Name);
            way.Cleanup();
        }
        Assert.Equal([nameof(MountingSubBuildTransitionHandler), nameof(MoveCameraSimpleTransitionHandler),
            nameof(SimpleTransitionWithFullScreenEop)], leaps);
    }

    [Fact]
    public void After_a_bag_the_old_model_comes_back_only_if_the_next_step_goes_on_from_it()
    {
        var (stage, selector, steps) = Open("81301");
        var tools = stage.Tools with { BagService = StandIn.For<IBagService>() };
        var found = new HashSet<bool>();
        foreach (var (before, step) in steps.Zip(steps.Skip(1)))
        {
            if (before.HasRightVsWrong) continue;
            selector.SelectInstantTransition(null, before).Execute();
            // The selector is only asked here; its transition is not executed. Any kind but the
            // full-screen one counts as going on from the old model.
            var goesOn = selector.SelectTransition(before, step, isContinuationTransition: true) is not SimpleTransitionWithFullScreenEop;
            var bag = new BagOpeningTransitionHandler(new(tools, before, step, step.CurrentView, new()), 1, static () => { },
                useBrickFirstPartTransformationForLooseElements: true);
            bag.Execute();
            stage.AnswerAll();
            Assert.True(stage.Seen(SceneBrickVisibility.Visible).Any() == goesOn, step.Name);
            bag.Cleanup();
            found.Add(goesOn);
        }
        // Both cases have to occur in the set, or the loop would have proved only half of the
        // rule.
        Assert.Equal(2, found.Count);
    }

    [Fact]
    public void Another_path_begins_once_when_the_model_has_gone()
    {
        var (stage, selector, steps) = Open("81301");
        selector.SelectInstantTransition(null, steps[3]).Execute();
        var opened = 0;
        var way = new ChangeTimelineTransition(new(stage.Tools, steps[3], steps[4], steps[4].CurrentView, new()), () => opened++);
        way.Execute();
        Assert.Equal(0, opened);
        stage.AnswerAll();
        way.Complete();
        way.Cleanup();
        // AnswerAll gives each answer twice and Complete follows, yet the path is opened once.
        // Requests for a high frame rate and locks must be given back by now.
        Assert.Equal((1, 0, 0), (opened, stage.QuickPictures, stage.Locked.Count));
        Assert.Empty(stage.Seen(SceneBrickVisibility.Visible));
    }

    [Theory]
    [InlineData(false, false, null, "Classic")]
    [InlineData(true, false, null, "Complete")]
    [InlineData(true, true, null, "Classic")]
    [InlineData(true, false, "Go on", "Classic, Go on")]
    [InlineData(true, false, "", "Complete")]
    public void The_next_button_says_what_comes(bool isLast, bool hasChoices, string? text, string expected)
    {
        var heard = new List<string>();
        // Records the first argument of each call in order, so "Classic, Go on" means two calls:
        // the usual look first, then the step's own text.
        var navigation = StandIn.For<IStepNavigationControl>((_, arguments) =>
        {
            heard.Add($"{arguments[0]}");
            return null;
        });
        var item = new ImageMediaData
        {
            Augmentations = text is null
            ? []
            : [new StoryItemAugmentationNavigationButtons { BackButtonText = new(), ContinueButtonText = new() { Text = text } }]
        };
        new NextButtonLookHandler(navigation, new(hasChoices ? StandIn.For<IChoiceData>() : null, null)).HandleNextButtonLook(null,
            new MediaStep("Story", item) { IsLastInCurrentTimeline = isLast });
        Assert.Equal(expected, string.Join(", ", heard));
    }

    /// <summary>
    /// Takes the first sub-model, skips media and keeps only the BiStep entries, so an index in
    /// Steps need not be the index in the timeline. The selector's callback does nothing.
    /// </summary>
    private (Stage Stage, InstructionsTransitionSelector Selector, IReadOnlyList<BiStep> Steps) Open(string id)
    {
        var (set, path) = Await(LoadSet(manager, id));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        var stage = new Stage(context, Answers.Late);
        var root = context.TimelineData.RootSubBuild;
        var timeline = TimelineFactory.CreateInstructionTimeline(root, new(root.Id, null), context.TimelineData,
            context.StepCameraProcessor, new(SkipMedia: true));
        return (stage, new(stage.Tools, timeline, () => { }), [.. timeline.Timeline.OfType<BiStep>()]);
    }
}
