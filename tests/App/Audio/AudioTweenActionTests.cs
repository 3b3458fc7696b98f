using System.Numerics;
using App.Audio;
using Engine;
using Engine.Media;
using Engine.Objects;
using Engine.Time;
using UiTools.TweenSequencer;
using UiTools.TweenSequencer.TweenActions;

namespace App.Tests.Audio;

public sealed class AudioTweenActionTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    private sealed class Speaker : IAudioView
    {
        public readonly List<string> Played = [];
        public void Play(AudioConfig audioConfig) => Played.Add($"{audioConfig} {Clock.Now:0.0}");
        public void Play(SnapshotConfig snapshotConfig) { }
        public bool IsFading(MixerGroupType group) => false;
        public void Play(Vector3 position, AudioConfig audioConfig) { }
        public void Stop(AudioConfig audioConfig) { }
    }

    [Fact]
    public void A_sound_plays_at_its_time_in_each_loop_and_adds_its_duration()
    {
        var speaker = new Speaker();
        _ = new TweenAudioView(speaker);
        var second = new Sound("second", new short[100], 1, 100);
        var controller = SceneObject.NewUi("thing").Add<TweenAnimationController>(c => (c.Loops, c.Parts) = (2,
        [
            new EmptyTweenAction { Duration = 0.5f }, new AudioTweenAction { Audio = new("clip", second), Delay = 0.5f },
            new AudioTweenAction { Audio = new("manual", second), UseAudioDuration = false, ManualDuration = 3 },
        ]));
        Assert.Equal(10, controller.Duration);
        HandClock.Advance(10);
        Assert.Equal(["clip 1.0", "manual 2.0", "clip 6.0", "manual 7.0"], speaker.Played);
    }
}
