using Engine.Injection;
using static App.Audio.FeedbackEventBus;
using static App.Audio.SoundKit;

namespace App.Audio;

/// <summary>Plays the sounds of the home field's effects.</summary>
public sealed class HubAudio(IAudioView audioView, HubAudio.Configs configs) : FeedbackSounds(audioView)
{
    public sealed class Configs
    {
        public AudioConfig TapIncentiviserEffect { get; init; } = Effect();
        public AudioConfig RevealAnimationEffect { get; init; } = Effect();
        public AudioConfig StarterSetRevealAudioEffect { get; init; } = Effect();
    }

    public override void Initialize()
    {
        On(OnTapIncentiviser, configs.TapIncentiviserEffect);
        On(OnRevealAnimation, configs.RevealAnimationEffect);
        On(OnStarterSetRevealAnimation, configs.StarterSetRevealAudioEffect);
    }
}

internal sealed class HubAudioInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<HubAudio.Configs>().From(new HubAudio.Configs()); // reads files: bindings are made on a background thread
        Bind<HubAudio>();
    }
}
