using System.Diagnostics;
using Engine.Media;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Media;

public sealed class SoundTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    private static Sound Steady(double seconds, short value = 16384) =>
        new("steady", [.. Enumerable.Repeat(value, (int)(seconds * 1000))], 1, 1000);

    private static SoundSource Source(Sound sound) => new SceneObject("source").Add<SoundSource>(source => source.Sound = sound);

    private static float Heard()
    {
        var part = new float[64];
        Speaker.Mix(part, rate: 1000);
        return part[^1]; // a change of loudness is complete at the end of a part
    }

    [Fact]
    public void Playing_follows_the_clock_with_delay_pitch_pause_and_loop()
    {
        var source = Source(Steady(1));
        source.Pitch = 2;
        source.Play(after: 0.5);
        Assert.True(source.IsPlaying);
        Assert.Equal(0, Heard());
        HandClock.Advance(0.75);
        Assert.Equal(0.5, source.Time, 0.05);
        source.Pause();
        Assert.False(source.IsPlaying);
        HandClock.Advance(5);
        source.Resume();
        HandClock.Advance(0.2);
        Assert.True(source.IsPlaying);
        HandClock.Advance(0.1);
        Assert.False(source.IsPlaying);

        source.Loops = true;
        source.Play();
        HandClock.Advance(20);
        Assert.True(source.IsPlaying);
        source.Object.Active = false;
        Assert.False(source.IsPlaying);
        Assert.Equal(0, Heard());
    }

    [Fact]
    public void Mixers_move_to_snapshots_and_feed_each_other()
    {
        var master = new Mixer("Master", null).With("low", 0.5f);
        var music = new Mixer("Music", master.Group("Master")).With("off", 0).With("default", 1);
        Assert.False(music.MoveTo("unknown"));

        var source = Source(Steady(100));
        source.Group = music.Group("Master");
        source.Play();
        Assert.Equal(0.5f, Heard(), 0.001f);
        master.MoveTo("low");
        Assert.Equal(0.25f, Heard(), 0.001f);
        music.MoveTo("off", seconds: 2);
        HandClock.Advance(1);
        Assert.Equal(0.125f, Heard(), 0.005f);
        HandClock.Advance(1.1);
        Assert.Equal(0, Heard());

        source.PlayOnce(Steady(1));
        Assert.Equal(0, Heard());
        source.Group = null;
        Assert.Equal(0.5f, Heard(), 0.001f);
    }

    [Fact]
    public void What_is_taken_away_paused_or_hushed_fades_out_and_what_comes_back_fades_in()
    {
        var voice = new Voice(Steady(100), loops: false);
        Speaker.Add(voice);
        Assert.Equal(0.5f, Heard(), 0.001f);
        voice.IsPaused = true;
        AssertFades(0.5f, 0);
        voice.IsPaused = false;
        AssertFades(0, 0.5f);
        voice.End();
        AssertFades(0.5f, 0);
        Assert.True(voice.IsOver);

        Speaker.Add(new(Steady(100), loops: false));
        Speaker.IsHushed = true;
        var part = new float[1200]; // 0.6 s
        Speaker.Mix(part, rate: 1000);
        Assert.Equal([0.4f, 0.25f, 0], new[] { 200, 500, 1100 }.Select(at => MathF.Round(part[at], 2)));
        Speaker.IsHushed = false;
        Speaker.Mix(part, rate: 1000);
        Assert.Equal(0.5f, part[^1], 0.01f);

        static void AssertFades(float from, float to)
        {
            var part = new float[200];
            Speaker.Mix(part, rate: 1000);
            Assert.Equal([from, (from + to) / 2, to], new[] { 0, 100, 198 }.Select(at => part[at]), (a, b) => Math.Abs(a - b) < 0.02f);
        }
    }

    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 10)] // as after a pause or a seek in a film
    public void A_start_in_the_midst_of_a_sound_rises_as_soon_as_that_is_decoded_but_soon_enough_for_a_beat(bool loops, int at)
    {
        using var isAwaited = new ManualResetEventSlim();
        var sound = new Sound("music", 1000, 1, 1000, track =>
        {
            isAwaited.Wait();
            track.Samples.Fill(16384);
            track.Ready = 1000;
        });
        Speaker.Add(new(sound, loops) { At = at });
        Assert.Equal(0, Heard());
        isAwaited.Set();
        Assert.True(SpinWait.SpinUntil(() => sound.Track.Ready == 1000, TimeSpan.FromSeconds(20)));
        var part = new float[64];
        Speaker.Mix(part, rate: 1000);
        Assert.Equal([0.1f, 0.3f, 0.5f, 0.5f], new[] { 0, 4, 8, 62 }.Select(at => MathF.Round(part[at], 2)));
    }

    [Fact]
    public void A_long_frame_does_not_cut_a_fade_short()
    {
        var music = new Mixer("Music", null).With("off", 0);
        music.MoveTo("off", seconds: 0.5);
        for (var missed = 0; missed < 60; missed++) Clock.MoveHand();
        HandClock.Advance(0.1);
        Assert.InRange(music.Groups[0].Volume, 0.6f, 0.9f);
        HandClock.Advance(0.5);
        Assert.Equal((0, false), (music.Groups[0].Volume, music.IsMoving));
    }

    private static byte[] Packed(string format, string codec)
    {
        var start = new ProcessStartInfo("ffmpeg", ["-v", "error", "-f", "lavfi", "-i", "sine=frequency=100:duration=1:sample_rate=44100",
            "-c:a", codec, "-f", format, "pipe:1"])
        { RedirectStandardOutput = true };
        using var maker = Process.Start(start)!;
        var file = new MemoryStream();
        maker.StandardOutput.BaseStream.CopyTo(file);
        return file.ToArray();
    }

    [Theory]
    [InlineData("wav", "pcm_s16le")]
    [InlineData("wav", "pcm_u8")]
    [InlineData("wav", "pcm_f32le")]
    [InlineData("ogg", "libvorbis")]
    [InlineData("mp3", "libmp3lame")]
    public void Files_of_all_kinds_sound_alike(string format, string codec)
    {
        var sound = Sound.FromFile(Packed(format, codec), "sine")!;
        Assert.Equal(1, sound.Length, 0.1);
        SpinWait.SpinUntil(() => sound.Track.Ready == sound.Frames);
        // A sine of 100 Hz crosses zero 200 times a second.
        var left = sound.Track.Samples.ToArray().Where((_, i) => i % sound.Channels == 0)
            .Where(value => Math.Abs((int)value) > 300).ToArray();
        var crossings = left.Zip(left.Skip(1)).Count(pair => pair.First < 0 != pair.Second < 0);
        Assert.InRange(crossings, 195, 205);
        Assert.InRange(left.Max(value => (int)value), 3500, 4700);
    }

    [Fact]
    public void A_damaged_file_is_silent_where_it_cannot_be_read()
    {
        var file = Packed("ogg", "libvorbis");
        file.AsSpan(file.Length / 2, 200).Fill(0xFF);
        var sound = Sound.FromFile(file, "damaged")!;
        Assert.True(SpinWait.SpinUntil(() => sound.Track.Ready == 44100, TimeSpan.FromSeconds(20)));
        var source = Source(sound);
        source.Play();
        HandClock.Advance(1.1);
        Assert.False(source.IsPlaying);
        Assert.StartsWith("[damaged]", Assert.Single(LoggedErrors.Take()).Text);
    }

    [Fact]
    public void A_file_that_is_no_sound_gives_none()
    {
        Assert.Null(Sound.FromFile("RIFF....WAVEfmt "u8.ToArray(), ""));
        Assert.Null(Sound.FromFile("OggS and nothing more"u8.ToArray(), ""));
        Assert.Null(Sound.FromFile("<html></html>"u8.ToArray(), ""));
    }
}
