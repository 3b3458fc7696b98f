using System.Numerics;
using App.UI.TweenTracks;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App.Motion;

/// <summary>A small scene on a timeline: drag the time, or let it play.</summary>
public sealed class TimelinePage : GalleryPage
{
    private static readonly TweenConfig arrive = new() { TweenType = TweenType.CubicEaseOut },
        gentle = new() { TweenType = TweenType.CubicEaseInOut },
        bounce = new() { TweenType = TweenType.BounceEaseOut };

    private TrackPlayer player = null!;
    private Slider slider = null!;

    public override string Title => "Timeline tracks: place, size, colour and group";
    public override double BestAfter => 1.5;

    public override IEnumerable<PageState> States =>
    [
        new("Play", Play), new("Stop", () => player.Stop()),
        new("At 0.4 s", () => Scrub(0.4f)), new("At 2.6 s", () => Scrub(2.6f)),
        new("At the end", () => Scrub((float)player.Timeline!.Length)),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var (width, height) = (root.Rect.Width, root.Rect.Height);
        var stage = root.Put<Shape>("Stage", shape =>
        {
            shape.Corners = 24;
            shape.Shadow = 4;
            shape.Tint = Color.Hex("8FCBEE");
            shape.LowerColor = Color.Hex("E6F5FD");
        }).Object;
        (stage.Rect.AnchorLow, stage.Rect.AnchorHigh) = (new(0, 0.42f), Vector2.One);
        (stage.Rect.OffsetLow, stage.Rect.OffsetHigh) = (new(24, 12), new(-24, -24));
        stage.Add<Mask>();
        var room = stage.Rect.Size;
        var hill = stage.Put<Shape>("Hill", shape => (shape.Corners, shape.Tint) = (Corners.Pill, Color.Hex("7CC48D")));
        hill.Rect.Pin(new(0.5f, 0), new(0, room.Y * 0.36f - room.X * 1.6f), new(room.X * 1.6f));

        var sun = stage.Put<Shape>("Sun", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Yellow));
        sun.Rect.Pin(new(0.85f, 0.75f), Vector2.Zero, new(room.Y * 0.24f));
        var figure = stage.Put<Picture>("Figure", picture => picture.Sprite = Packaged.Load<Sprite>("figures/pelto"));
        var target = figure.Object.Add<TransformControlTarget>();
        figure.Rect.Pin(new(0.5f, 0), new(0, room.Y * 0.05f), new(room.Y * 0.62f));
        var bubble = stage.Put<Shape>("Words", shape => (shape.Corners, shape.Shadow) = (Corners.Pill, 4));
        bubble.Rect.Pin(new(0.5f, 1), new(0, -room.Y * 0.08f), new(220, 56));
        var words = bubble.Object.PutLabel("Text", "Here I am!", 24, 700);
        (words.Align, words.Stand) = (TextAlign.Centre, TextStand.Capitals);
        words.Rect.Fill();

        // Positions are fractions of the whole screen.
        Vector2 At(float x, float y) => new Vector2(x, y) * room / new Vector2(width, height);
        player = root.Add<TrackPlayer>(player => player.Timeline = new(
            new PositionTweenTrack("Place")
            {
                Clips =
                {
                    new PositionTweenClip
                    {
                        Length = 0.8,
                        StartPosition = At(-0.7f, 0.05f),
                        EndPosition = At(0, 0.05f),
                        TweenConfig = arrive,
                    },
                    new PositionTweenClip
                    {
                        Start = 2.2,
                        Length = 0.8,
                        StartPosition = At(0, 0.05f),
                        EndPosition = At(0.7f, 0.05f),
                        TweenConfig = gentle,
                    },
                },
            },
            new ScaleTweenTrack("Size")
            {
                Clips =
                {
                    new ScaleTweenClip { Start = 0.8, Length = 0.4, EndScale = new(1.15f, 0.85f, 1), TweenConfig = gentle },
                    new ScaleTweenClip { Start = 1.2, Length = 0.6, StartScale = new(1.15f, 0.85f, 1), TweenConfig = bounce },
                },
            },
            new ImageControlTweenTrack("Colour")
            {
                Clips =
                {
                    new ImageControlTweenClip { Start = 0.4, Length = 1.4, UseInitialColorAsStart = true, EndColor = ColorLibrary.Orange },
                    new ImageControlTweenClip
                    {
                        Start = 2,
                        Length = 1,
                        StartColor = ColorLibrary.Orange,
                        EndColor = ColorLibrary.Red.WithOpacity(0),
                    },
                },
            },
            new CanvasGroupControlTweenTrack("Group")
            {
                Clips =
                {
                    new CanvasGroupControlTweenClip { Start = 0, Length = 0.9 },
                    new CanvasGroupControlTweenClip { Start = 0.9, Length = 0.4, EndAlpha = 1 },
                    new CanvasGroupControlTweenClip { Start = 2, Length = 0.3, StartAlpha = 1 },
                },
            }));
        player.Bind("Place", target);
        player.Bind("Size", target);
        player.Bind("Colour", sun);
        player.Bind("Group", bubble.Object.Add<UiGroup>());

        BuildRows(root);
        Play();
    }

    private void BuildRows(SceneObject root)
    {
        var panel = root.Put<Shape>("Panel", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        (panel.Rect.AnchorLow, panel.Rect.AnchorHigh) = (Vector2.Zero, new(1, 0.42f));
        (panel.Rect.OffsetLow, panel.Rect.OffsetHigh) = (new(24, 24), new(-24, -4));
        var (timeline, left) = (player.Timeline!, 112f);
        var scale = (panel.Rect.Width - left - 28) / (float)timeline.Length;
        var row = (panel.Rect.Height - 84) / timeline.Tracks.Count;
        Color[] colors = [ColorLibrary.Blue, ColorLibrary.Green, ColorLibrary.Orange, ColorLibrary.Purple];
        for (var i = 0; i < timeline.Tracks.Count; i++)
        {
            var (track, top) = (timeline.Tracks[i], -12 - i * row);
            var name = panel.PutLabel("Name", track.Name, 18, 700);
            (name.SmallestSize, name.Wraps) = (9, false);
            name.Rect.Pin(new(0, 1), new(24, top), new(left - 24, row));
            var bed = panel.Put<Shape>("Bed", shape => (shape.Corners, shape.Tint) = (8, ColorLibrary.AlmostWhite));
            bed.Rect.Pin(new(0, 1), new(left, top - 2), new((float)timeline.Length * scale, row - 4));
            foreach (var clip in track.Clips)
                panel.Put<Shape>("Clip", shape => (shape.Corners, shape.Tint) = (8, colors[i]))
                    .Rect.Pin(new(0, 1), new(left + (float)clip.Start * scale + 1, top - 2), new((float)clip.Length * scale - 2, row - 4));
        }
        var needle = panel.Put<Shape>("Needle", shape => (shape.Corners, shape.Tint) = (2, ColorLibrary.Night));
        needle.Rect.Pin(new(0, 1), new(left, -8), new(4, row * timeline.Tracks.Count + 8));

        panel.PutRoundButton("Play", LineIcon.Play, ButtonLook.Main).Clicked += Play;
        panel.Child("Play")!.Rect.Pin(Vector2.Zero, new(16, 10), new(Button.Height));
        slider = panel.PutSlider("Time", 0, (float)timeline.Length);
        slider.Rect.Pin(Vector2.Zero, new(left - 22, 18), new((float)timeline.Length * scale + 44, 40));
        slider.Changed += Scrub;
        panel.Add<Follower>().Look = () =>
        {
            needle.Rect.Position2 = needle.Rect.Position2 with { X = left + (float)player.Time * scale - 2 };
            slider.SetSilently((float)player.Time);
        };
    }

    private void Play()
    {
        player.Stop();
        player.Play();
    }

    private void Scrub(float time)
    {
        if (player.IsPlaying) player.Stop();
        player.GoTo(time);
    }

    private sealed class Follower : Component
    {
        public Action Look = () => { };
        protected override void Late() => Look();
    }
}
