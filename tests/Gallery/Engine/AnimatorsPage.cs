using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.Engine;

/// <summary>A figure that goes from state to state, and a timeline that two tracks share.</summary>
public sealed class AnimatorsPage : GalleryPage
{
    private static readonly Clip breathe = new Clip("Breathe", 2, loops: true)
        .Pose(static (figure, time) =>
            figure.Place.LocalScale = new(1 + 0.03f * MathF.Sin(time * MathF.PI), 1 - 0.03f * MathF.Sin(time * MathF.PI), 1));

    private static readonly Clip jump = new Clip("Jump", 0.9f)
        .Curve(new Curve(new CurveKey(0, 0), new CurveKey(0.45f, 0.25f), new CurveKey(0.9f, 0)),
            static (figure, height) => figure.Rect.Position2 = new(0, 20 + height * figure.Rect.Height))
        .CallAt(0.45f, "Say", "Whee!").CallAt(0.89f, "Say", "");

    private static readonly Clip dance = new Clip("Dance", 1, loops: true)
        .Pose(static (figure, time) => figure.Place.LocalAngles = new(0, 0, 14 * MathF.Sin(time * MathF.Tau)));

    private static readonly StateTable states = new StateTable().State("Breathes", breathe).State("Jumps", jump).State("Dances", dance)
        .Go(null, "Jumps", Condition.Trigger("jump")).GoAtEnd("Jumps", "Breathes")
        .Go("Breathes", "Dances", Condition.On("music")).Go("Dances", "Breathes", Condition.Off("music"));

    private StateAnimator? animator;
    private TrackPlayer? player;

    public override string Title => "Animators and a timeline";
    public override double BestAfter => 0.5;

    public override IEnumerable<PageState> States =>
    [
        new("Jump", () => animator!.SetTrigger("jump")), new("Music", () => animator!.SetFlag("music", !animator.GetFlag("music"))),
        new("Play the timeline", () => player!.Play()), new("Stop the timeline", () => player!.Stop()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var (half, height) = (root.Rect.Width / 2 - 36, root.Rect.Height - 48);
        var stage = root.Put<Shape>("Stage", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        stage.Rect.Pin(new(0, 0.5f), new(24, 0), new(half, height));
        var figure = stage.Put<Picture>("Pelto", picture => picture.Sprite = Packaged.Load<Sprite>("figures/pelto")).Object;
        figure.Rect.Pin(new(0.5f, 0), new(0, 20), new(MathF.Min(half, height) * 0.5f));
        var state = Caption(stage, "State");
        var said = stage.PutLabel("Said", "", 28, 700);
        said.Align = TextAlign.Centre;
        said.Rect.Pin(new(0.5f, 1), new(0, -60), new(half, 40));
        animator = figure.Add<StateAnimator>(animator => animator.Table = states);
        animator.Hear("Say", text => said.Text = text);
        animator.SetTrigger("jump");
        figure.Add<Watcher>().Look = () => state.Text = $"{animator.State}, {animator.NormalisedTime:P0}";

        var board = root.Put<Shape>("Board", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        board.Rect.Pin(new(1, 0.5f), new(-24, 0), new(half, height));
        var time = Caption(board, "Time");
        var lamps = new[] { ColorLibrary.Orange, ColorLibrary.Blue }.Select((color, i) =>
        {
            var lamp = board.Put<Shape>($"Lamp {i}", shape => (shape.Corners, shape.Tint) = (Corners.Pill, color));
            lamp.Rect.Pin(new(0.5f), new((i - 0.5f) * half * 0.45f, 0), new(half * 0.35f));
            lamp.Object.Add<UiGroup>();
            return lamp;
        }).ToArray();
        var fade = new Curve(new CurveKey(0, 0), new CurveKey(0.5f, 1), new CurveKey(1.5f, 1), new CurveKey(2, 0));
        player = board.Add<TrackPlayer>(player => player.Timeline = new(
            new LampTrack("left")
            {
                Clips =
            {
                new() { Start = 0, Length = 2, Weight = fade },
                new() { Start = 3, Length = 2, Weight = fade },
            }
            },
            new LampTrack("right")
            {
                Clips =
            {
                new() { Start = 0.25, Length = 2, Weight = fade },
                new() { Start = 1.5, Length = 2, Weight = fade },
            }
            }));
        player.Bind("left", lamps[0]);
        player.Bind("right", lamps[1]);
        player.Play();
        board.Add<Watcher>().Look = () => time.Text = player.IsPlaying ? $"Timeline at {player.Time:0.0} s" : "Timeline stands";
    }

    private static Label Caption(SceneObject card, string name)
    {
        var label = card.PutLabel(name, "", 18, 700);
        label.Align = TextAlign.Centre;
        label.Rect.Pin(new(0.5f, 1), new(0, -20), new(card.Rect.Width, 28));
        return label;
    }

    /// <summary>Lights a lamp as strongly as its clips are weighted.</summary>
    private sealed class LampTrack(string name) : Track(name)
    {
        protected override void Show(object? bound, double time, ReadOnlySpan<TrackInput> running)
        {
            var strength = 0f;
            foreach (var input in running) strength += input.Weight;
            if (bound is Shape lamp) lamp.Get<UiGroup>()!.Opacity = 0.15f + 0.85f * Math.Clamp(strength, 0, 1);
        }
    }

    private sealed class Watcher : Component
    {
        public Action Look = () => { };
        protected override void Late() => Look();
    }
}
