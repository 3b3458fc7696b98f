using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Newtonsoft.Json;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;
using static UiTools.TweenSequencer.ABaseTweenSequencePart;

namespace UiTools.Tests;

public sealed class TweenSequencerTests : IDisposable
{
    private static readonly Color red = new(1, 0, 0), green = new(0, 1, 0), blue = new(0, 0, 1);

    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> log = [];
    private readonly SceneObject thing = SceneObject.NewUi("thing");

    public void Dispose() => run.Dispose();

    private TweenAnimationController Make(Action<TweenAnimationController> fill) => thing.Add(fill);

    private static TransformLocalMoveXTweenAction MoveX(SceneObject target, float end, float seconds) =>
        new() { Target = target.Place, EndValue = end, Duration = seconds, Ease = Ease.Linear };

    private void Note(string what) => log.Add($"{what} {Clock.Now:0.0}");

    private EventInvokeTweenAction Call(string name) => new() { Target = () => Note(name), Duration = 0 };

    [Fact]
    public void Parts_play_at_their_times_and_nested_sequences_as_a_unit()
    {
        var controller = Make(c =>
        {
            (c.Loops, c.OnEnable) = (1, TweenAnimationController.PlayAction.None);
            c.Parts =
            [
                Call("a"),
                new EmptyTweenAction { Duration = 1 },
                new TweenSequencePart { Operation = AdditionOperation.Join, Action = Call("with the gap") },
                new SubSequenceTweenSequencePart { Parts = [new EmptyTweenAction { Duration = 0.5f }, Call("nested")] },
                new TweenSequencePart { Operation = AdditionOperation.Insert, InsertionPosition = 3, Action = Call("inserted") },
                new TweenSequencePart { Operation = AdditionOperation.Prepend, Action = new EmptyTweenAction { Duration = 0.5f } },
                new TweenSequencePart(),
            ];
        });
        Assert.Equal(3.5f, controller.Duration);
        HandClock.Advance(1);
        Assert.Empty(log); // reading the duration plays nothing

        controller.Play();
        controller.SequenceCompleted += () => Note("completed");
        HandClock.Advance(5);
        Assert.Equal(["a 1.5", "with the gap 1.5", "nested 3.0", "inserted 4.5", "completed 4.5"], log);
    }

    [Fact]
    public void By_default_an_animation_repeats_while_its_object_is_active_and_then_returns_to_the_start()
    {
        thing.Place.LocalPosition = new(5, 0, 0);
        var controller = Make(c => c.Parts = [MoveX(thing, 10, 1), Call("moved"), new EmptyTweenAction { Duration = 1 }]);
        Assert.True(float.IsPositiveInfinity(controller.Duration));
        HandClock.Advance(4.5);
        Assert.Equal(2, log.Count);

        thing.Active = false;
        Assert.Equal(5, thing.Place.LocalPosition.X);
        HandClock.Advance(3);
        Assert.Equal(2, log.Count);

        thing.Active = true;
        HandClock.Advance(0.5 + HandClock.FrameTime);
        Assert.Equal(7.5f, thing.Place.LocalPosition.X, 0.01f);

        thing.DestroyNow();
        HandClock.Advance(3);
        Assert.Equal(2, log.Count);
    }

    [Fact]
    public void An_animation_can_be_sent_to_its_end_or_back_to_its_start()
    {
        var controller = Make(c =>
        {
            c.Loops = 1;
            c.OnEnable = TweenAnimationController.PlayAction.None;
            c.Parts = [MoveX(thing, 4, 1), Call("inside")];
        });
        controller.SequenceCompleted += () => log.Add("completed");

        controller.Play();
        HandClock.Advance(0.5);
        controller.Play(); // the first play never reports its completion
        HandClock.Advance(0.5);
        controller.Complete();
        Assert.Equal(4, thing.Place.LocalPosition.X);
        Assert.Equal(["completed"], log);
        Assert.False(controller.IsPlaying || controller.IsPaused);

        controller.KillAndRewind();
        Assert.InRange(thing.Place.LocalPosition.X, 1, 3); // where the second play began
        controller.Resume();
        Assert.False(controller.IsPlaying);

        controller.Play();
        HandClock.Advance(0.2);
        controller.Pause();
        Assert.True(controller.IsPaused);
        controller.Kill(true);
        Assert.Equal(4, thing.Place.LocalPosition.X);
        Assert.Equal(["completed", "completed"], log);
    }

    [Fact]
    public void A_play_started_on_completion_keeps_running()
    {
        var controller = Make(c => (c.Loops, c.Parts) = (1, [MoveX(thing, 4, 1)]));
        controller.SequenceCompleted += controller.Play;
        HandClock.Advance(0.5);
        controller.Kill(true);
        Assert.True(controller.IsPlaying);
    }

    [Fact]
    public void A_copied_animation_moves_the_copied_objects()
    {
        var child = new SceneObject("child", thing);
        Make(c => c.Parts = [MoveX(child, 8, 1)]);
        var copy = thing.Copy();
        thing.Active = false;
        HandClock.Advance(0.5);
        Assert.Equal(0, child.Place.LocalPosition.X);
        Assert.NotEqual(0, copy.Children[0].Place.LocalPosition.X);
    }

    /// <summary>What each action changes within a second, and what it must leave alone.</summary>
    public static TheoryData<string, Func<SceneObject, ATweenAction>, Func<SceneObject, object>, object> Actions => new()
    {
        {
            "fade",
            o => new GraphicFadeTweenAction { Target = o.Get<Picture>()!, EndValue = 0 },
            o => o.Get<Picture>()!.Tint,
            red.WithOpacity(0)
        },
        {
            "colour",
            o => new GraphicColorTweenAction { Target = o.Get<Picture>()!, EndColor = blue },
            o => o.Get<Picture>()!.Tint,
            blue
        },
        {
            "gradient",
            o => new ImageGradientColorTweenAction
            {
                Target = o.Get<Picture>()!,
                Gradient = new(new(0, green), new(0.5f, blue)),
            },
            o => o.Get<Picture>()!.Tint,
            blue
        },
        {
            "fill",
            o => new ImageFillAmountTweenAction { Target = o.Get<Picture>()!, EndValue = 0.25f },
            o => o.Get<Picture>()!.Filled,
            0.25f
        },
        {
            "from zero",
            o => new LayoutPreferredSizeFromZeroTweenAction
            {
                Target = o.Get<SizeHints>()!,
                DurationToZero = 0.2f,
                ZeroToValueDelay = 0.2f,
                Duration = 0.5f,
                EndValue = new(7, 8),
            },
            o => (o.Get<SizeHints>()!.Width, o.Get<SizeHints>()!.Height),
            (7f, 8f)
        },
        {
            "wished width",
            o => new LayoutPreferredSizeWidthTweenAction { Target = o.Get<SizeHints>()!, EndValue = 7 },
            o => (o.Get<SizeHints>()!.Width, o.Get<SizeHints>()!.Height),
            (7f, 20f)
        },
        {
            "anchored",
            o => new RectTransformAnchorPosTweenAction { Target = o.Rect, EndValue = new(7, 8) },
            o => o.Rect.AnchoredPosition,
            new Vector3(7, 8, 3)
        },
        {
            "anchored x",
            o => new RectTransformAnchorPosXTweenAction { Target = o.Rect, EndValue = 7 },
            o => o.Rect.AnchoredPosition,
            new Vector3(7, 2, 3)
        },
        {
            "anchored y",
            o => new RectTransformAnchorPosYTweenAction { Target = o.Rect, EndValue = 7 },
            o => o.Rect.AnchoredPosition,
            new Vector3(1, 7, 3)
        },
        { "pivot x", o => new RectTransformPivotXTweenAction { Target = o.Rect, EndValue = 1 }, o => o.Rect.Pivot, new Vector2(1, 0.5f) },
        { "pivot y", o => new RectTransformPivotYTweenAction { Target = o.Rect, EndValue = 1 }, o => o.Rect.Pivot, new Vector2(0.5f, 1) },
        {
            "low anchor",
            o => new RectTransformAnchorMinTweenAction { Target = o.Rect, EndValue = new(0.1f) },
            o => (o.Rect.AnchorLow, o.Rect.AnchorHigh),
            (new Vector2(0.1f), new Vector2(0.5f))
        },
        {
            "high anchor",
            o => new RectTransformAnchorMaxTweenAction { Target = o.Rect, EndValue = new(0.9f) },
            o => (o.Rect.AnchorLow, o.Rect.AnchorHigh),
            (new Vector2(0.5f), new Vector2(0.9f))
        },
        {
            "jump",
            o => new RectTransformJumpAnchorPosTweenAction { Target = o.Rect, EndValue = new(7, 8), JumpPower = 9, NumJumps = 2 },
            o => o.Rect.AnchoredPosition,
            new Vector3(7, 8, 3)
        },
        {
            "width",
            o => new RectTransformSizeDeltaXTweenAction { Target = o.Rect, EndValue = 7 },
            o => o.Rect.ExtraSize,
            new Vector2(7, 100)
        },
        {
            "height",
            o => new RectTransformSizeDeltaYTweenAction { Target = o.Rect, EndValue = 7 },
            o => o.Rect.ExtraSize,
            new Vector2(100, 7)
        },
        { "punch", o => new TransformPunchScaleTweenAction { Target = o.Place, Punch = new(0.5f) }, o => o.Place.LocalScale, Vector3.One },
        {
            "shake",
            o => new RectTransformShakeAnchorPosTweenAction { Target = o.Rect },
            o => o.Rect.AnchoredPosition,
            new Vector3(1, 2, 3)
        },
        { "world y", o => new TransformMoveYTweenAction { Target = o.Place, EndValue = 7 }, o => o.Place.Position, new Vector3(1, 7, 3) },
        {
            "local z",
            o => new TransformLocalMoveZTweenAction { Target = o.Place, EndValue = 7 },
            o => o.Place.LocalPosition,
            new Vector3(1, 2, 7)
        },
        {
            "whole steps",
            o => new TransformLocalMoveTweenAction { Target = o.Place, EndValue = new(7.4f), Snapping = true },
            o => o.Place.LocalPosition,
            new Vector3(7)
        },
        {
            "scale y",
            o => new TransformScaleYTweenAction { Target = o.Place, EndValue = 7 },
            o => o.Place.LocalScale,
            new Vector3(1, 7, 1)
        },
        {
            "path",
            o => new TransformPathTweenAction { Target = o.Place, EndValue = new([new(3), new(7)]) },
            o => o.Place.Position,
            new Vector3(7)
        },
        { "switch", o => new BehaviourSetEnabledTweenAction { Target = o.Get<Picture>()! }, o => o.Get<Picture>()!.On, false },
    };

    [Theory]
    [MemberData(nameof(Actions))]
    public void An_action_ends_exactly_at_its_end_value(string name, Func<SceneObject, ATweenAction> make,
        Func<SceneObject, object> read, object end)
    {
        thing.Add<Picture>(picture => picture.Tint = red);
        thing.Add<SizeHints>(hints => (hints.Width, hints.Height) = (10, 20));
        thing.Rect.AnchoredPosition = new(1, 2, 3);
        var start = read(thing);
        var controller = Make(c => (c.Loops, c.Parts) = (1, [make(thing)]));
        HandClock.Advance(0.45);
        if (name != "switch") Assert.NotEqual(start, read(thing));
        HandClock.Advance(0.6);
        Assert.Equal(end, read(thing));
        controller.Rewind();
        if (name != "switch") Assert.Equal(start, read(thing));
    }

    [Fact]
    public void Rotations_around_another_element_do_not_exceed_their_angle()
    {
        var hub = SceneObject.NewUi("hub");
        thing.Rect.AnchoredPosition = new(10, 0, 0);
        var highest = 0f;
        var controller = Make(c =>
        {
            c.Loops = 1;
            c.Parts = [new RectTransformRotateAroundTweenAction
            {
                Target = thing.Rect,
                RotateAround = hub.Rect,
                RotateAngle = 90,
                Ease = Ease.OutBack,
            }];
        });
        for (var i = 0; i < 70; i++)
        {
            HandClock.Advance(HandClock.FrameTime);
            highest = MathF.Max(highest, thing.Place.LocalAngles.Z);
        }
        Assert.Equal(90, highest, 0.01f);
        Assert.True((thing.Place.Position - new Vector3(0, 10, 0)).Length() < 0.001f);
        controller.Rewind();
        Assert.True((thing.Place.Position - new Vector3(10, 0, 0)).Length() < 0.001f);
    }

    [Fact]
    public void An_end_position_taken_from_another_object_is_read_at_the_start()
    {
        var goal = SceneObject.NewUi("goal");
        goal.Place.Position = new(6, 0, 0);
        Make(c =>
        {
            c.Loops = 1;
            c.Parts = [new TransformMoveTweenAction
            {
                Target = thing.Place,
                TargetType = PositionTargetType.Transform,
                TargetTransform = goal.Place,
            }];
        });
        goal.Place.Position = new(9, 0, 0);
        HandClock.Advance(1.1);
        Assert.Equal(6, thing.Place.Position.X);
    }

    [Fact]
    public void Running_animations_allocate_no_memory()
    {
        thing.Add<Picture>();
        Make(c => c.Parts = [.. new ATweenAction[]
        {
            MoveX(thing, 9, 5), new GraphicFadeTweenAction { Target = thing.Get<Picture>()!, Duration = 5 },
            new TransformShakeRotationTweenAction { Target = thing.Place, Duration = 5 },
            new TransformPunchScaleTweenAction { Target = thing.Place, Duration = 5, Punch = new(1) },
            new TransformRotateTweenAction { Target = thing.Place, Duration = 5, EndValue = new(90) },
            new RectTransformSizeDeltaTweenAction { Target = thing.Rect, Duration = 5, Ease = Curve.Smooth() },
        }.Select(action => new TweenSequencePart { Operation = AdditionOperation.Join, Action = action })]);
        HandClock.Advance(1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        HandClock.Advance(2);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
    }

    [Fact]
    public void Animations_and_particles_below_an_object_can_be_controlled_together()
    {
        Make(c => (c.OnEnable, c.Parts) = (TweenAnimationController.PlayAction.None, [MoveX(thing, 10, 1)]));
        var sparks = new SceneObject("sparks", thing).Add<Particles>(p => (p.Loops, p.Rate) = (true, 20));
        var asleep = new SceneObject("asleep", thing) { Active = false };
        asleep.Add<TweenAnimationController>(c => c.Parts = [MoveX(asleep, 10, 1)]);
        var all = thing.Add<TweenAnimationsPreviewer>();
        all.Play();
        Assert.False(all.IsPlaying);

        all.FindAnimationsInChildren();
        all.Play();
        HandClock.Advance(0.5);
        Assert.True(all.IsPlaying && sparks.Count > 0);
        all.Pause();
        var stood = thing.Place.LocalPosition.X;
        HandClock.Advance(0.2);
        Assert.Equal((false, true, stood), (all.IsPlaying, all.IsPaused, thing.Place.LocalPosition.X));
        all.Resume();
        HandClock.Advance(0.2);
        Assert.True(thing.Place.LocalPosition.X > stood);
        all.KillAndRewind();
        Assert.Equal((false, 0, 0, 0), (all.IsPlaying, thing.Place.LocalPosition.X, sparks.Count, asleep.Place.LocalPosition.X));
    }

    [Fact]
    public void A_class_is_found_again_by_its_saved_name()
    {
        var saved = JsonConvert.SerializeObject(new UType(typeof(TweenAnimationController)));
        Assert.Equal("""{"classRef":"UiTools.TweenSequencer.TweenAnimationController, UiTools"}""", saved);
        Assert.Equal(new UType(typeof(TweenAnimationController)), JsonConvert.DeserializeObject<UType>(saved));
        // Neither a class that no longer exists nor one of another library is loaded.
        foreach (var name in (string[])["App.Gone, App", "System.Diagnostics.Process, System.Diagnostics.Process"])
            Assert.Equal("(None)", JsonConvert.DeserializeObject<UType>($$"""{"classRef":"{{name}}"}""")!.ToString());
        Assert.Equal("'System.Int32' is not a class type. (Parameter 'value')",
            Assert.Throws<ArgumentException>(() => new UType(typeof(int))).Message);
    }
}
