using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Motion;

public sealed class TweenTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> log = [];
    private float value;

    public void Dispose() => run.Dispose();

    private Tween To(float end, double seconds) => Tween.To(() => value, v => value = v, end, seconds).With(Ease.Linear);

    [Fact]
    public void A_tween_starts_by_itself_after_its_delay_and_ends_exactly()
    {
        value = 2;
        var tween = To(0.3f, 0.5).After(0.25).WhenBegun(() => log.Add("begun")).WhenCompleted(() => log.Add("completed"))
            .WhenEnded(() => log.Add("ended"));
        value = 1; // the start value is read only when the tween begins
        HandClock.Advance(0.25);
        Assert.Equal(1, value);
        HandClock.Advance(0.25);
        Assert.InRange(value, 0.6f, 0.72f);
        HandClock.Advance(0.3);
        Assert.Equal(0.3f, value);
        Assert.Equal(["begun", "completed", "ended"], log);
        Assert.False(tween.IsActive || tween.IsPlaying);
    }

    [Fact]
    public void Kill_stands_still_and_complete_jumps_to_the_end()
    {
        var killed = To(1, 1).WhenCompleted(() => log.Add("completed")).WhenEnded(() => log.Add("ended"));
        HandClock.Advance(0.5);
        killed.Kill();
        killed.Kill();
        Assert.InRange(value, 0.4f, 0.6f);
        Assert.Equal(["ended"], log);

        To(5, 1).WhenCompleted(() => log.Add("completed")).Complete();
        Assert.Equal(5, value);
        Assert.Equal(["ended", "completed"], log);

        var endless = To(9, 1).Loop(-1);
        endless.Complete();
        Assert.True(endless.IsActive);
        Assert.Equal(5, value);
    }

    [Fact]
    public void Complete_skips_the_calls_inside_and_complete_all_makes_them()
    {
        Sequence Make() =>
            new Sequence().Append(new Sequence().AppendCall(() => log.Add("inner"))).Append(To(1, 1)).AppendCall(() => log.Add("outer"));
        Make().Complete();
        Assert.Equal(1, value);
        Assert.Empty(log);
        Make().CompleteAll();
        Assert.Equal(["inner", "outer"], log);
    }

    [Fact]
    public void A_sequence_places_its_parts_in_time()
    {
        void Note(string name) => log.Add($"{name} {Clock.Now:0.0}");
        var sequence = new Sequence()
            .Append(Tween.Nothing(1).WhenBegun(() => Note("a")))
            .Join(Tween.Nothing(0.5).WhenBegun(() => Note("joined")))
            .AppendInterval(0.5)
            .Append(Tween.Nothing(1).After(0.5).WhenBegun(() => Note("late")))
            .Insert(0.25, Tween.Nothing(0.1).WhenBegun(() => Note("inserted")))
            .Prepend(Tween.Nothing(1).WhenBegun(() => Note("first")));
        Assert.Equal(4, sequence.Duration, 6);
        HandClock.Advance(5);
        Assert.Equal(["first 0.0", "a 1.0", "joined 1.0", "inserted 1.3", "late 3.0"], log);
    }

    [Theory]
    [InlineData(LoopKind.Restart, 0.5f, 1f)]
    [InlineData(LoopKind.Yoyo, 0.5f, 0f)]
    [InlineData(LoopKind.Incremental, 1.5f, 2f)]
    public void Loops_of_a_tween_and_of_a_sequence_are_alike(LoopKind kind, float atOneAndAHalf, float atEnd)
    {
        var calls = 0;
        foreach (var make in new Func<Tween>[] { () => To(1, 1), () => new Sequence().Append(To(1, 1)).AppendCall(() => calls++) })
        {
            value = 0;
            var tween = make().Loop(2, kind);
            HandClock.Advance(1.5 + HandClock.FrameTime);
            Assert.Equal(atOneAndAHalf, value, 0.03);
            HandClock.Advance(0.6);
            Assert.Equal(atEnd, value, 0.0001);
            Assert.False(tween.IsActive);
        }
        Assert.Equal(kind == LoopKind.Yoyo ? 1 : 2, calls);
    }

    [Fact]
    public void Rewind_restores_the_start_values_of_everything_nested()
    {
        value = 7;
        var sequence = new Sequence().Append(To(1, 1)).Append(To(2, 1)).Keep().WhenRewound(() => log.Add("rewound"));
        HandClock.Advance(1.5);
        sequence.Rewind();
        Assert.Equal(7, value);

        HandClock.Advance(3);
        Assert.Equal(2, value);
        Assert.True(sequence.IsActive && sequence.IsComplete);

        sequence.PlayBackwards();
        HandClock.Advance(2.1);
        Assert.Equal(7, value);
        Assert.Equal(["rewound"], log);
    }

    [Fact]
    public void A_rewound_sequence_plays_as_the_first_time()
    {
        var sequence = new Sequence().Append(new Sequence().AppendCall(() => log.Add("first")).Append(To(1, 1)))
            .Append(Tween.Nothing(0).WhenCompleted(() => log.Add("between"))).Append(To(3, 1));
        sequence.Keep();
        HandClock.Advance(0.5);
        sequence.Rewind();
        HandClock.Advance(1 + 2 * HandClock.FrameTime);
        Assert.InRange(value, 1, 1.1f); // the last part starts from the value at which the part before it ended
        sequence.Restart();
        HandClock.Advance(3);
        Assert.Equal(["first", "first", "between", "first", "between"], log);
    }

    [Fact]
    public void A_pause_in_an_endless_animation_redraws_nothing()
    {
        var thing = new SceneObject("thing").Place;
        new Sequence().Append(thing.MoveTo(new(1, 0, 0), 0.5)).AppendInterval(5).Loop(-1);
        Assert.True(AsksWithin(0.1));
        HandClock.Advance(0.5);
        Assert.False(AsksWithin(1));
        HandClock.Advance(4);
        Assert.True(AsksWithin(0.1));

        static bool AsksWithin(double seconds)
        {
            Redraw.Done();
            HandClock.Advance(seconds);
            return Redraw.IsAsked;
        }
    }

    [Fact]
    public void Destroying_the_target_ends_its_tween()
    {
        var target = new SceneObject("target");
        var tween = target.Place.MoveTo(new(9, 0, 0), 1).WhenEnded(() => log.Add("ended"));
        HandClock.Advance(0.2);
        target.DestroyNow();
        HandClock.Advance(0.1);
        Assert.False(tween.IsActive);
        Assert.Equal(["ended"], log);
    }

    [Fact]
    public void Every_ease_leads_from_start_to_end()
    {
        Assert.Equal(35, Ease.All.Count);
        Assert.All(Ease.All, ease =>
        {
            Assert.Equal(0, ease.At(0), 0.0001);
            Assert.Equal(1, ease.At(1), 0.0001);
        });
        Assert.Equal(0.25f, Ease.InQuad.At(0.5f));
        Assert.True(Ease.OutBack.At(0.7f) > 1);
    }

    [Fact]
    public void Shakes_and_punches_come_to_rest_where_they_began()
    {
        var thing = new SceneObject("thing").Place;
        thing.LocalPosition = new(1, 2, 3);
        Tween.Shake(() => thing.LocalPosition, v => thing.LocalPosition = v, new(3), 0.5);
        HandClock.Advance(0.2);
        Assert.NotEqual(new(1, 2, 3), thing.LocalPosition);
        HandClock.Advance(0.5);
        Assert.Equal(new(1, 2, 3), thing.LocalPosition);
    }

    [Fact]
    public void A_paused_tween_ends_with_its_target_too_and_all_listeners_are_told()
    {
        var target = new SceneObject("target");
        var paused = To(1, 1).On(target).Paused().WhenEnded(() => throw new InvalidOperationException("broken"))
            .WhenEnded(() => log.Add("paused"));
        var kept = To(1, 0.1).On(target).Keep().WhenEnded(() => log.Add("kept"));
        HandClock.Advance(0.2);
        target.Destroy();
        HandClock.Advance(0.1);
        Assert.False(paused.IsActive || kept.IsActive);
        Assert.Equal(["kept", "paused"], log);
        Assert.Single(LoggedErrors.Take());
    }
}
