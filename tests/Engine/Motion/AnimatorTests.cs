using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Motion;

public sealed class AnimatorTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> log = [];

    public void Dispose() => run.Dispose();

    [Fact]
    public void An_animator_follows_its_table()
    {
        var table = new StateTable()
            .State("idle", new Clip("idle", 0.5f, loops: true).CallAt(0.25f, "Blink", "left"))
            .State("jump", new Clip("jump", 1).Curve(Curve.Line(), (thing, height) => thing.Place.LocalPosition = new(0, height, 0)))
            .Go("idle", "jump", Condition.Trigger("go"), Condition.On("ready"))
            .GoAtEnd("jump", "idle");
        var animator = new SceneObject("toy").Add<StateAnimator>(a => a.Table = table);
        animator.Hear("Blink", eye => log.Add($"blink {eye}"));
        animator.Left += state => log.Add($"left {state}");

        HandClock.Advance(1);
        Assert.Equal(["blink left", "blink left"], log);

        animator.SetTrigger("go");
        HandClock.Advance(0.1);
        Assert.Equal("idle", animator.State);
        animator.SetFlag("ready", true);
        HandClock.Advance(0.1);
        Assert.Equal("jump", animator.State);
        HandClock.Advance(0.5);
        Assert.InRange(animator.Place.LocalPosition.Y, 0.4f, 0.7f);
        HandClock.Advance(0.5);
        Assert.Equal(1, animator.Place.LocalPosition.Y);
        Assert.Equal("idle", animator.State); // the trigger was consumed
        Assert.Equal(["left idle", "left jump"], log.Where(line => line.StartsWith("left")));
    }

    private sealed class Sum(string name) : Track(name)
    {
        protected internal override void Show(object? bound, double time, ReadOnlySpan<TrackInput> running)
        {
            if (bound is not List<string> list) return;
            var text = "";
            foreach (var input in running) text += $"{input.Clip.Start}:{input.Weight:0.#} ";
            if (list.Count == 0 || list[^1] != text) list.Add(text);
        }
    }

    [Fact]
    public void A_player_shows_running_clips_by_weight_and_stops_at_the_end()
    {
        var fade = new Curve(new CurveKey(0, 0, 0, float.PositiveInfinity), new CurveKey(0.5f, 1));
        var bound = new Sum("bound") { Clips = { new() { Start = 0, Length = 1 }, new() { Start = 0.5, Length = 1, Weight = fade } } };
        var player = new SceneObject("player").Add<TrackPlayer>(p => p.Timeline = new(bound, new Sum("unbound")));
        player.Bind("bound", log);
        var stops = 0;
        player.Stopped += _ => stops++;

        player.Play();
        HandClock.Advance(2);
        Assert.Equal(["0:1 ", "0:1 0.5:0 ", "0.5:1 "], log);
        Assert.Equal(1, stops);
        Assert.False(player.IsPlaying);
    }
}
