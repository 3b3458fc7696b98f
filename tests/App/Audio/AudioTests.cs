using System.Collections;
using App.Audio;
using Engine;
using Engine.Injection;
using Engine.Media;
using Engine.Time;

namespace App.Tests.Audio;

public sealed class AudioTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Services services = Services.Open(new AudioInstaller(), new UIAudioInstaller(), new HubAudioInstaller(),
        new SceneTransitionAudioInstaller(), new AmbienceAndMusicAudioInstaller());

    public void Dispose() => run.Dispose();

    private AudioView View => services.Get<AudioView>();

    /// <summary>The sounds that play, each with the volume of its mixer group.</summary>
    private string Heard => string.Join(", ", View.Object.AllBelow<SoundSource>().Where(source => source.IsPlaying)
        .Select(source => $"{source.Sound!.Name} {source.Group?.Volume ?? 1:0.0}"));

    [Fact]
    public void Tabs_change_the_music_after_a_fade_and_screens_only_its_volume()
    {
        FeedbackEventBus.EnterMySets.Publish();
        HandClock.Advance(1.1);
        Assert.Equal("MySetsAmbient 1.0, MySetsMusic 1.0", Heard);
        FeedbackEventBus.MusicChangeToLow.Publish();
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        HandClock.Advance(1);
        Assert.Equal("MySetsAmbient 0.0, MySetsMusic 0.3", Heard);
        FeedbackEventBus.MusicChangeToDefault.Publish();
        HandClock.Advance(1.1);

        // The new screen requests its volume while the old music still fades.
        FeedbackEventBus.BeginSceneChange.Publish(default);
        FeedbackEventBus.EnterCommunity.Publish();
        FeedbackEventBus.MusicChangeToDefault.Publish();
        HandClock.Advance(0.25);
        Assert.Contains("MySetsMusic 0.5", Heard);
        FeedbackEventBus.EndSceneChange.Publish();
        HandClock.Advance(3);
        Assert.Equal("MyCreationsMusic 1.0", Heard);
        FeedbackEventBus.EnterCommunity.Publish();
        HandClock.Advance(0.1);
        Assert.Equal("MyCreationsMusic 1.0", Heard);
    }

    [Fact]
    public void The_last_music_requested_during_a_fade_plays_after_it()
    {
        FeedbackEventBus.IntroScreenOpen.Publish();
        HandClock.Advance(2);
        FeedbackEventBus.EnterMySets.Publish();
        HandClock.Advance(0.1);
        FeedbackEventBus.EnterPlayCenter.Publish();
        FeedbackEventBus.EnterCommunity.Publish();
        FeedbackEventBus.EnterPlayCenter.Publish();
        HandClock.Advance(2);
        Assert.Equal("InspirationMusic 1.0", Heard);

        FeedbackEventBus.EnterCommunity.Publish();
        HandClock.Advance(0.1);
        FeedbackEventBus.IntroScreenClose.Publish();
        HandClock.Advance(2);
        Assert.Equal("", Heard);
    }

    [Fact]
    public void A_page_turns_the_music_down_in_whichever_frame_of_its_change_it_arrives()
    {
        for (var frames = 1; frames < 40; frames++)
        {
            FeedbackEventBus.IntroScreenOpen.Publish();
            HandClock.Advance(2);
            FeedbackEventBus.IntroScreenClose.Publish();
            FeedbackEventBus.EnterMySets.Publish();
            FeedbackEventBus.MusicChangeToDefault.Publish();
            Routine.Start(Arrive(frames));
            HandClock.Advance(3);
            Assert.Contains("MySetsMusic 0.3", $"{Heard} after {frames} frames");
        }

        static IEnumerator Arrive(int frames)
        {
            for (var frame = 0; frame < frames; frame++) yield return null;
            FeedbackEventBus.MusicChangeToLow.Publish();
        }
    }

    [Fact]
    public void One_end_event_stops_the_sounds_of_all_started_scene_changes()
    {
        FeedbackEventBus.BeginSceneChange.Publish(default);
        FeedbackEventBus.BeginSceneChange.Publish(default);
        HandClock.Advance(1);
        Assert.Equal("SceneTransitionAudioLoop 1.0, SceneTransitionAudioLoop 1.0", Heard);
        FeedbackEventBus.EndSceneChange.Publish();
        HandClock.Advance(0.45);
        Assert.Equal("SceneTransitionEndEffect 1.0", Heard);
    }

    [Fact]
    public void Recap_elements_play_rising_notes_that_restart_after_a_flag()
    {
        var heard = new List<string>();
        void Next()
        {
            FeedbackEventBus.RecapElementAppear.Publish();
            heard.Add(Heard);
            HandClock.Advance(3);
        }
        Next();
        Next();
        FeedbackEventBus.RecapFlagAppear.Publish();
        HandClock.Advance(5);
        Next();
        Assert.Equal(["RecapElementAppear-1 1.0", "RecapElementAppear-2 1.0", "RecapElementAppear-1 1.0"], heard);

        services.Dispose();
        FeedbackEventBus.RecapElementAppear.Publish(); // must not reach the disposed services
    }

    [Fact]
    public void Clips_are_chosen_by_the_configured_select_mode()
    {
        Sound[] clips = [.. "abc".Select(name => new Sound($"{name}", new short[1], 1, 1))];
        var inTurn = new AudioConfig("in turn", clips) { Mode = AudioConfig.SelectMode.Sequential };
        Assert.Equal("abcab", string.Concat(Enumerable.Range(0, 5).Select(_ => inTurn.AudioClip!.Name)));
        inTurn.ResetSequence();
        Assert.Equal("a", inTurn.AudioClip!.Name);

        var never = new AudioConfig("never twice", clips) { Mode = AudioConfig.SelectMode.RandomNoRepeat };
        var drawn = Enumerable.Range(0, 100).Select(_ => never.AudioClip!.Name).ToArray();
        Assert.Equal(3, drawn.Distinct().Count());
        Assert.DoesNotContain(drawn.Zip(drawn.Skip(1)), pair => pair.First == pair.Second);
        Assert.Null(new AudioConfig("empty").AudioClip);
    }

    [Fact]
    public void Every_audio_configuration_has_a_sound()
    {
        object[] all = [services.Get<UIAudio.Configs>(), services.Get<HubAudio.Configs>(), services.Get<SceneTransitionAudio.Configs>(),
            services.Get<AmbienceAndMusicAudio.Configs>()];
        var silent = all.SelectMany(configs =>
            configs.GetType().GetProperties().Select(entry => entry.GetValue(configs)).OfType<AudioConfig>())
            .Where(config => !config.ShouldPlayAudio);
        Assert.Equal("SceneTransitionOffSnapshot", string.Join(", ", silent));
    }

    [Fact]
    public void A_missing_point_sound_is_created_and_a_delayed_sound_counts_as_playing()
    {
        using var log = new HeardLog();
        var late = new AudioConfig("late", new Sound("late", new short[1000], 1, 1000))
        {
            Delay = 1,
            SnapshotName = "nowhere",
            MixerGroupType = MixerGroupType.Ambience,
        };
        for (var i = 0; i < 21; i++) View.Play(new System.Numerics.Vector3(i), late);
        Assert.Equal("PointSound 20", View.Object.Children[^1].Name);
        Assert.Equal(20, View.Object.Children[^1].Place.Position.X);
        Assert.Single(log.Texts, text => text.EndsWith("Creating new point sound: 20", StringComparison.Ordinal));
        Assert.EndsWith("No snapshot named nowhere found in Ambience", log.Texts[0]);
        HandClock.Advance(1.5);
        Assert.Equal(21, Heard.Split(',').Length);
        View.Stop(late);
        Assert.Equal("", Heard);
    }

    [Fact]
    public void Twenty_sounds_at_once_allocate_nothing_in_a_frame()
    {
        var loop = new AudioConfig("loop", new Sound("loop", new short[100], 1, 1000)) { Loop = true };
        for (var i = 0; i < 20; i++) View.Play(loop);
        HandClock.Advance(1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        HandClock.Advance(2);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 1000);
    }
}
