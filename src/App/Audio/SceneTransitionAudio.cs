using Engine.Injection;
using Engine.Time;
using static App.Audio.FeedbackEventBus;
using static App.Audio.SoundKit;

namespace App.Audio;

/// <summary>Plays the sounds for changes between the scenes of two tabs.</summary>
public sealed class SceneTransitionAudio(IAudioView audioView, SceneTransitionAudio.Configs configs) : FeedbackSounds(audioView)
{
    public sealed class Configs
    {
        public AudioConfig SceneTransitionAudioLoop { get; init; } = Loop(MixerGroupType.Transition, fadeIn: 0.2f);

        /// <summary>Has no clips; it only turns the mixer down.</summary>
        public AudioConfig SceneTransitionOffSnapshot { get; init; } =
            new(nameof(SceneTransitionOffSnapshot))
            {
                MixerGroupType = MixerGroupType.Transition,
                SnapshotName = "off",
                SnapshotTransitionTime = 0.4f,
            };

        public AudioConfig SceneTransitionEndEffect { get; init; } = Effect();
    }

    public override void Initialize()
    {
        On(BeginSceneChange, () => AudioView.Play(configs.SceneTransitionAudioLoop));
        On(EndSceneChange, () => StopSceneTransitionLoop().Unawaited());
    }

    private async Task StopSceneTransitionLoop()
    {
        AudioView.Play(configs.SceneTransitionOffSnapshot);
        await Frames.Until(() => !AudioView.IsFading(configs.SceneTransitionOffSnapshot.MixerGroupType));
        AudioView.Play(configs.SceneTransitionEndEffect);
        AudioView.Stop(configs.SceneTransitionAudioLoop);
    }
}

internal sealed class SceneTransitionAudioInstaller : Installer
{
    public override void InstallBindings()
    {
        // reads files: bindings are made on a background thread
        Bind<SceneTransitionAudio.Configs>().From(new SceneTransitionAudio.Configs());
        Bind<SceneTransitionAudio>();
    }
}
