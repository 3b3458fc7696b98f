using App.UI.TweenTracks;
using App.Utility;
using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace App.Tests.UI;

public sealed class TweenTrackTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject screen = SceneObject.NewUi("screen");
    private readonly SceneObject thing;

    public TweenTrackTests()
    {
        screen.Rect.ExtraSize = new(1000, 500);
        thing = new("thing", screen);
    }

    public void Dispose() => run.Dispose();

    private TrackPlayer Play(object binding, Track track)
    {
        var player = screen.Add<TrackPlayer>(player =>
            player.Timeline = new(track, new ScaleTweenTrack("nobody") { Clips = { new ScaleTweenClip { Length = 9 } } }));
        player.Bind(track.Name, binding);
        return player;
    }

    [Fact]
    public void Every_ease_leads_from_start_to_end()
    {
        for (var type = TweenType.Linear; type <= TweenType.BounceEaseInOut; type++)
        {
            var config = new TweenConfig { TweenType = type };
            Assert.Equal(0, config.EvaluateCurrentCurve(0), 0.001f);
            Assert.Equal(1, config.EvaluateCurrentCurve(1), 0.001f);
            var middle = config.EvaluateCurrentCurve(0.49999f);
            if (type.ToString().EndsWith("InOut")) Assert.Equal(0.5f, middle, 0.01f);
        }
        Assert.Equal(0.0625f, new TweenConfig { TweenType = TweenType.QuarticEaseIn }.EvaluateCurrentCurve(0.5f));
        Assert.Equal(0.9375f, new TweenConfig { TweenType = TweenType.QuarticEaseOut }.EvaluateCurrentCurve(0.5f));
        Assert.Equal(0.25f, new TweenConfig { CustomCurve = Curve.Line() }.EvaluateCurrentCurve(0.25f));
        Assert.Equal(0, new TweenConfig { CustomCurve = Curve.Line(toTime: 0.9f) }.EvaluateCurrentCurve(0.5f));
        Assert.Contains("not normalised", Assert.Single(LoggedErrors.Take()).Text);
    }

    [Fact]
    public void Positions_are_fractions_of_the_screen_and_one_axis_can_keep_its_value()
    {
        thing.Rect.Position2 = new(100, 100);
        var player = Play(thing.Add<TransformControlTarget>(), new PositionTweenTrack("place")
        {
            Clips = { new PositionTweenClip
            {
                Length = 1,
                UseInitialX = true,
                StartPosition = new(0.9f, 0),
                EndPosition = new(0.9f, 0.5f),
            } },
        });
        player.GoTo(0.5);
        Assert.Equal(new(100, 125), thing.Rect.Position2);
        player.GoTo(5);
        Assert.Equal(new(100, 250), thing.Rect.Position2);
        player.GoTo(0.25);
        Assert.Equal(62.5f, thing.Rect.Position2.Y, 0.001f);
    }

    [Fact]
    public void A_group_is_usable_only_when_almost_opaque_and_keeps_the_end_of_its_last_clip()
    {
        var group = thing.Add<UiGroup>();
        var player = Play(group,
            new CanvasGroupControlTweenTrack("fade") { Clips = { new CanvasGroupControlTweenClip { Length = 1, EndAlpha = 1 } } });
        player.GoTo(0.94);
        Assert.Equal((0.94f, false), (group.Opacity, group.Usable));
        player.GoTo(3);
        Assert.Equal((1, true), (group.Opacity, group.Usable));
    }

    [Fact]
    public void Overlapping_clips_are_blended_and_the_current_value_fills_the_remaining_weight()
    {
        static Curve Weight(float weight) => new(new CurveKey(0, weight));
        static ScaleTweenClip Clip(float scale, float weight) =>
            new() { Length = 1, StartScale = new(scale), EndScale = new(scale), Weight = Weight(weight) };
        var target = thing.Add<TransformControlTarget>();
        Play(target, new ScaleTweenTrack("full") { Clips = { Clip(2, 0.5f), Clip(4, 0.5f) } }).GoTo(0.5);
        Assert.Equal(3, thing.Place.LocalScale.X);
        thing.Place.LocalScale = new(10);
        Play(target, new ScaleTweenTrack("in part") { Clips = { Clip(2, 0.3f), Clip(4, 0.3f) } }).GoTo(0.5);
        Assert.Equal(2 * 0.3f + 4 * 0.3f + 10 * 0.4f, thing.Place.LocalScale.X, 0.001f);
    }

    [Fact]
    public void A_fully_transparent_image_is_switched_off()
    {
        var image = thing.Add<Picture>(picture => picture.Tint = ColorLibrary.Red);
        var player = Play(image, new ImageControlTweenTrack("colour")
        {
            Clips = { new ImageControlTweenClip
            {
                Length = 1,
                UseInitialColorAsStart = true,
                TweenMode = ImageControlTweenClip.ImageTweenMode.Alpha,
                EndColor = Color.Clear,
            } },
        });
        player.GoTo(0.75);
        Assert.Equal((ColorLibrary.Red.WithOpacity(0.25f), true), (image.Tint, image.On));
        player.GoTo(1);
        Assert.False(image.On);
    }
}
