using System.Diagnostics;
using Engine.Media;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace Engine.Tests.Media;

public sealed class VideoTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly List<string> events = [];
    public void Dispose() => run.Dispose();

    /// <summary>A video of two seconds with 20 frames each, whose brightness is their number × 5; with a tone and a subtitle.</summary>
    private static string Film(string size = "32x16")
    {
        var path = Path.Combine(Folders.Cache, "film.mkv");
        var texts = Path.Combine(Folders.Cache, "texts.srt");
        File.WriteAllText(texts, "1\n00:00:00,500 --> 00:00:01,250\n<i>Build</i>\nthe tower\n");
        using var maker = Process.Start("ffmpeg",
            ["-v", "error", "-y", "-f", "lavfi", "-i", $"color=size=32x16:rate=20:duration=2,format=gray,geq=lum=N*5,scale={size}",
                "-f", "lavfi", "-i", "sine=duration=2", "-i", texts,
                "-map", "0", "-map", "1", "-map", "2", "-c:v", "ffv1", "-c:a", "libvorbis", "-c:s", "srt", "-metadata:s:a:0",
                "language=eng", "-metadata:s:s:0", "language=ger", path]);
        maker.WaitForExit();
        return path;
    }

    /// <summary>A recording of two seconds that does not report its length, as it was written before its end was known.</summary>
    private static string Recording()
    {
        var path = Path.Combine(Folders.Cache, "recording.mkv");
        using var maker = Process.Start(new ProcessStartInfo("ffmpeg",
            ["-v", "error", "-i", Film(), "-map", "0:v", "-c", "copy", "-f", "matroska", "pipe:1"])
        { RedirectStandardOutput = true })!;
        using (var file = File.Create(path)) maker.StandardOutput.BaseStream.CopyTo(file);
        maker.WaitForExit();
        return path;
    }

    private VideoPlayer Player(string source)
    {
        var player = new SceneObject("player").Add<VideoPlayer>(player => player.Source = source);
        player.Prepared += _ => events.Add("prepared");
        player.FirstFrameShown += _ => events.Add("first");
        player.SeekDone += _ => events.Add("seek");
        player.EndReached += _ => events.Add("end");
        player.Finished += _ => events.Add("finished");
        player.Failed += (_, error, _) => events.Add($"{error}");
        return player;
    }

    private static long Shown(VideoPlayer player) => (long)MathF.Round(player.Texture![0, 0].R * 255 / 5);

    [Fact]
    public void A_video_shows_the_frame_of_its_time()
    {
        var player = Player(Film());
        player.Prepare();
        Assert.True(HandClock.AdvanceUntil(() => player.IsPrepared));
        Assert.Equal((40, 2, 32, 16), (player.FrameCount, player.Length, player.Texture!.Width, player.Texture.Height));
        Assert.Equal([(TrackKind.Audio, "eng"), (TrackKind.Text, "ger")], player.Tracks.Select(track => (track.Kind, track.Language)));
        Assert.Equal("eng", player.AudioTrack!.Language);
        player.TextTrack = player.Tracks[1];
        Assert.Equal(0, Shown(player));

        player.Play();
        HandClock.Advance(1);
        Assert.InRange(player.Frame, 19, 20);
        Assert.Equal(player.Frame, Shown(player));
        Assert.Equal("Build\nthe tower", player.Subtitle);

        player.Pause();
        player.Frame = 33;
        HandClock.Advance(0.5);
        Assert.Equal((33, 33, ""), (player.Frame, Shown(player), player.Subtitle));
        player.Play();
        HandClock.Advance(1);
        Assert.False(player.IsPlaying);
        Assert.Equal(39, Shown(player));
        Assert.Equal(["first", "prepared", "seek", "end", "finished"], events);

        player.Loops = true;
        player.Play();
        HandClock.Advance(2.5);
        Assert.True(player.IsPlaying);
        Assert.InRange(Shown(player), 8, 11);
    }

    [Fact]
    public void A_video_that_loops_loses_no_time_to_its_sound_on_a_slow_machine()
    {
        var player = Player(Film());
        player.Loops = true;
        player.Play();
        Assert.True(HandClock.AdvanceUntil(() => player.IsPrepared));
        var begun = Clock.RealNow - player.Time;
        for (var frame = 0; frame < 60; frame++)
        {
            for (var missed = 0; missed < 6; missed++) Clock.MoveHand();
            HandClock.Advance(HandClock.FrameTime);
        }
        Assert.Equal(3, events.Count(static one => one == "end"));
        Assert.Equal((Clock.RealNow - begun) % player.Length, player.Time, 0.01);
    }

    [Fact]
    public void A_listener_can_stop_the_video_at_any_picture()
    {
        var player = Player(Film());
        player.ReportsFrames = true;
        player.FrameShown += one =>
        {
            if (one.Frame > 5) one.Stop();
        };
        player.Play();
        HandClock.Advance(1);
        Assert.False(player.IsPlaying);
    }

    [Theory]
    [InlineData("2560x1440", 1422, 800)] // fills the screen, and its sides are cut off
    [InlineData("1280x720", 1280, 720)]
    public void Pictures_are_no_finer_than_the_device_shows_them(string size, int width, int height)
    {
        var player = Player(Film(size));
        player.Prepare();
        Assert.True(HandClock.AdvanceUntil(() => player.IsPrepared));
        Assert.Equal((width, height), (player.Texture!.Width, player.Texture.Height));
    }

    [Fact]
    public void A_recording_that_does_not_report_its_length_is_measured()
    {
        var player = Player(Recording());
        player.Prepare();
        Assert.True(HandClock.AdvanceUntil(() => player.IsPrepared));
        Assert.Equal((40, 2), (player.FrameCount, player.Length));
    }

    [Fact]
    public void A_video_that_cannot_be_loaded_or_decoded_fails_with_the_reason()
    {
        Player("/nowhere.webm").Play();
        HandClock.Advance(0.1);
        var text = Path.Combine(Folders.Cache, "text.webm");
        File.WriteAllText(text, "no film");
        var player = Player(text);
        player.Play();
        HandClock.AdvanceUntil(() => events.Count == 2);
        Assert.Equal(["Load", "Decode"], events);
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void Without_a_decoder_a_still_picture_has_all_events()
    {
        var film = Film();
        var path = Environment.GetEnvironmentVariable("PATH");
        Environment.SetEnvironmentVariable("PATH", "");
        try
        {
            var player = Player(film);
            player.Play();
            Assert.True(HandClock.AdvanceUntil(() => events.Contains("finished")));
            Assert.Equal(["first", "prepared", "end", "finished"], events);
            Assert.True(player.Texture.Exists());
        }
        finally { Environment.SetEnvironmentVariable("PATH", path); }
    }

    /// <summary>A child touches the button while a film comes over a slow network.</summary>
    [Fact]
    public void A_video_that_is_paused_while_it_loads_is_loaded_only_once()
    {
        var (film, asked) = (File.ReadAllBytes(Film()), 0);
        using ManualResetEventSlim goesOn = new(), isAnswered = new();
        using var server = new TestServer(context =>
        {
            Interlocked.Increment(ref asked);
            using (RealWork.WaitForClock()) goesOn.Wait(TimeSpan.FromSeconds(20));
            isAnswered.Set();
            context.Response.Close(film, willBlock: true);
        });
        var player = Player(server.Address);
        for (var touch = 0; touch < 3; touch++)
        {
            player.Play();
            HandClock.Advance(0.5);
            player.Pause();
        }
        goesOn.Set();
        isAnswered.Wait(TimeSpan.FromSeconds(20)); // until then the clock would run ahead of the answer
        Assert.True(HandClock.AdvanceUntil(() => player.IsPrepared));
        Assert.Equal((1, false), (asked, player.IsPlaying));
    }
}
