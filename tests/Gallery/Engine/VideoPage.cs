using System.Diagnostics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Engine.Storage;

namespace Gallery.Engine;

public sealed class VideoPage : GalleryPage
{
    private VideoPlayer player = null!;

    public override string Title => "A video with its controls";
    public override double BestAfter => 2;

    public override IEnumerable<PageState> States =>
    [
        new("Play in a loop", () => player.Loops = true),
        new("Play once", () => player.Loops = false),
        new("Half as loud", () => player.Volume = 0.5f),
        new("Silent", () => player.IsMuted = !player.IsMuted),
        new("No such file", () =>
        {
            player.Source = "missing.webm";
            player.Play();
        }),
        new("Again", () =>
        {
            player.Source = Film();
            player.Play();
        }),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var frame = new SceneObject("Frame", root);
        frame.Rect.Fill(24, 104, 24, 24);
        var glass = frame.Put<Shape>("Glass", shape => shape.Corners = 16).Object;
        glass.Add<KeepAspect>(keep => keep.Ratio = 16f / 9);
        glass.Add<Mask>();
        var picture = glass.Put<TexturePicture>("Picture");
        picture.Rect.Fill();

        var bar = root.Put<Shape>("Bar", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        (bar.Rect.AnchorLow, bar.Rect.AnchorHigh, bar.Rect.Pivot) = (new(0, 0), new(1, 0), new(0.5f, 0));
        (bar.Rect.OffsetLow, bar.Rect.OffsetHigh) = (new(24, 16), new(-24, 88));
        bar.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(16, 8), 16, Align.Left));
        var play = bar.PutRoundButton("Play", LineIcon.Play, ButtonLook.Main);
        var place = bar.PutSlider("Place");
        place.Object.Get<SizeHints>()!.FlexibleWidth = 1;
        var time = bar.PutLabel("Time", "", 20, 700);
        time.Object.Add<SizeHints>().Width = 120;

        player = root.Add<VideoPlayer>(player => player.Source = Film());
        player.Prepared += _ => picture.Texture = player.Texture;
        player.Failed += (_, error, text) => time.Text = $"{error}";
        play.Clicked += () =>
        {
            if (player.IsPlaying) player.Pause();
            else player.Play();
        };
        place.Changed += part => player.Frame = (long)(part * player.FrameCount);
        root.Add<Follower>(follower => (follower.Player, follower.Seeker, follower.Time) = (player, place, time));
        player.Play();
    }

    /// <summary>Six seconds of a yellow plate that flies through the picture, with a tone.</summary>
    private static string Film()
    {
        var path = Path.Combine(Folders.Cache, "film.mkv");
        if (File.Exists(path)) return path;
        using var maker = Process.Start("ffmpeg",
        [
            "-v", "error", "-f", "lavfi", "-i", "color=0x0070B4:size=640x360:rate=30:duration=6", "-f", "lavfi", "-i",
            "color=0xFFD237:size=96x40:rate=30:duration=6",
            "-f", "lavfi", "-i", "sine=330:duration=6", "-filter_complex", "[0][1]overlay=x=30+80*t:y=160+110*sin(2*t)",
            "-c:v", "mjpeg", "-pix_fmt", "yuvj420p", "-q:v", "3", "-c:a", "libvorbis", path,
        ]);
        maker.WaitForExit();
        return path;
    }

    private sealed class Follower : Component
    {
        public VideoPlayer Player = null!;
        public Slider Seeker = null!;
        public Label Time = null!;

        protected override void EachFrame()
        {
            if (!Player.IsPrepared) return;
            Seeker.SetSilently((float)Player.Frame / Player.FrameCount);
            Time.Text = $"{Player.Time:0.0} / {Player.Length:0.0} s";
        }
    }
}
