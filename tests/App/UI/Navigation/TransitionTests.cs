using System.Numerics;
using App.UI.Navigation;
using App.UI.Navigation.Transitions;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.UI.Navigation;

public sealed class TransitionTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject canvas = Canvas.New("Canvas").Object;
    private readonly Shape cover;
    private readonly SceneObject thing;

    public TransitionTests()
    {
        cover = canvas.Put<Shape>("Cover", shape => shape.Tint = Color.Clear);
        thing = new SceneObject("Thing", canvas);
        thing.Rect.Fill();
    }

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_slide_follows_its_curves_to_the_exact_end()
    {
        var slide = new TransitionConfigLegacy
        {
            Type = TransitionConfigType.SlideInFromLeft,
            Duration = 0.1f,
            TransitionX = Curve.Line(0, -1, 1, 0),
            TransitionScale = Curve.Line(0, 0.5f, 1, 1),
        };
        Assert.True(slide.Init(thing, canvas.Rect, cover));
        Assert.False(slide.Init(thing, canvas.Rect, cover));
        Assert.Equal(6, Frames(slide));
        Assert.Equal((Vector2.Zero, Vector3.One), (thing.Rect.Position2, thing.Rect.LocalScale));
        slide.End();
        Assert.True(slide.Init(thing, canvas.Rect, cover));
        Assert.Equal(6, Frames(slide));

        var jump = new TransitionConfigLegacy
        {
            Type = TransitionConfigType.Disappear,
            Duration = 0,
            TransitionY = Curve.Line(0, 0, 1, 0.5f),
        };
        jump.Init(thing, canvas.Rect, cover);
        Assert.Equal(1, Frames(jump));
        Assert.Equal(new(0, canvas.Rect.Height / 2), thing.Rect.Position2);
    }

    [Fact]
    public void A_fade_covers_hides_and_uncovers()
    {
        var (toBlack, fromBlack) = (Fade(Color.Clear, Color.Black), Fade(Color.Black, Color.Clear));
        toBlack.Init(thing, canvas.Rect, cover);
        Assert.True(Frames(toBlack) > 5);
        toBlack.End();
        Assert.Equal((Color.Black, false), (cover.Tint, thing.Active));

        thing.Active = true;
        fromBlack.Init(thing, canvas.Rect, cover);
        Assert.True(Frames(fromBlack) > 5);
        fromBlack.End();
        Assert.Equal((Color.Clear, true), (cover.Tint, thing.Active));

        fromBlack.Init(thing, canvas.Rect, cover); // the cover is already transparent
        Assert.Equal(1, Frames(fromBlack));

        static TransitionConfigLegacy Fade(Color from, Color to) =>
            new() { Type = TransitionConfigType.FadeToBlack, Duration = 0.1f, ColorFade = true, ColorFadeBegin = from, ColorFadeEnd = to };
    }

    [Fact]
    public void The_tracks_of_a_timeline_are_bound_to_their_targets()
    {
        using var services = Engine.Injection.Services.Open(new TimelineInstaller());
        var global = canvas.Put<TimelineGlobalBindingContainer>("Global");
        global.FadeLayerImageBindingTarget = Target(canvas, "Fade", cover);
        var helper = Lifecycle.Build(() =>
        {
            var inner = thing.Put<Shape>("Inner");
            Target(thing, "Inner", inner);
            return thing.Add<TimelineTransitionHelper>();
        });
        var other = canvas.Put<Shape>("Other");
        var local = canvas.Put<TimelineLocalBindingContainer>("Local",
            container => container.TimelineBindingTargets = [Target(canvas, "Other", other)]);
        var timeline = new Timeline(new Seen("Inner"), new Seen("Other"), new Seen("Fade"), new Seen("Nobody"));
        var transition = new TransitionConfigTimeline
        {
            Type = TransitionConfigType.IntroIn,
            Timeline = timeline,
            DeactivateScreenAfterTransition = true,
        };

        thing.Rect.Position2 = new(9, 9);
        Assert.True(transition.Init(thing, canvas.Rect, cover));
        Assert.Equal(Vector2.Zero, thing.Rect.Position2);
        Assert.InRange(Frames(transition), 10, 14);
        Assert.Equal([thing.Child("Inner")!.Get<Shape>(), other, cover, null], timeline.Tracks.Select(track => ((Seen)track).Bound));
        transition.End();
        Assert.False(thing.Active || transition.IsPlaying);

        local.Object.DestroyNow();
        thing.Active = true;
        helper.SetUpAndPlay(timeline, _ => { });
        Assert.Null(((Seen)timeline.Tracks[1]).Bound);
        Assert.False(transition.Copy().Init(canvas, canvas.Rect, cover)); // the canvas has no TimelineTransitionHelper
    }

    [Fact]
    public void The_interaction_blocker_blocks_at_once_and_until_it_has_faded_out()
    {
        var blocker = Templates.Copy<NavigationInteractionBlocker>(canvas);
        var group = blocker.Object.GetOrAdd<UiGroup>();
        blocker.Setup();
        Assert.False(group.CatchesTouches);
        blocker.Show();
        Assert.True(group.CatchesTouches);
        HandClock.Advance(9 * HandClock.FrameTime);
        Assert.Equal(1, group.Opacity, 3);

        blocker.Hide();
        HandClock.Advance(5 * HandClock.FrameTime);
        Assert.Equal(0.5f, group.Opacity, 3);
        blocker.Show();
        Assert.Equal(0.6f, group.Opacity, 3);
        blocker.Hide();
        HandClock.Advance(6 * HandClock.FrameTime);
        Assert.Equal((0, true), (group.Opacity, group.CatchesTouches));
        HandClock.Advance(HandClock.FrameTime);
        Assert.False(group.CatchesTouches);
    }

    private static TimelineBindingTarget Target(SceneObject under, string name, Component component) =>
        under.Put<TimelineBindingTarget>(name + "Target", target => (target.BindingTrackId, target.ComponentToBind) = (name, component));

    private static int Frames(TransitionConfigBase transition)
    {
        var frames = 0;
        do
        {
            HandClock.Advance(HandClock.FrameTime);
            frames++;
        }
        while (!transition.Animate());
        return frames;
    }

    private sealed class Seen : Track
    {
        public object? Bound;

        public Seen(string name) : base(name) => Clips.Add(new() { Length = 0.2 });

        protected override void Show(object? bound, double time, ReadOnlySpan<TrackInput> running) => Bound = bound;
    }
}
