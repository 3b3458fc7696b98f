using Engine.Injection;
using Engine.Time;
using Foundation.Events;
using static App.Audio.FeedbackEventBus;
using static App.Audio.SoundKit;

namespace App.Audio;

/// <summary>Plays the ambience and music of the tabs, at the volume that each screen requests.</summary>
public sealed class AmbienceAndMusicAudio : FeedbackSounds
{
    public sealed class Configs
    {
        public AudioConfig MySetsAmbient { get; init; } = Loop(MixerGroupType.Ambience, fadeIn: 1);
        public SnapshotConfig AmbientDefaultSnapshot { get; init; } = new(MixerGroupType.Ambience, "default", 1);
        public SnapshotConfig AmbientLowSnapshot { get; init; } = new(MixerGroupType.Ambience, "low", 0.8f);
        public SnapshotConfig AmbientOffSnapshot { get; init; } = new(MixerGroupType.Ambience, "off", 0.5f);
        public AudioConfig MySetsMusic { get; init; } = Loop(MixerGroupType.Music, fadeIn: 1);
        public AudioConfig MyCreationsMusic { get; init; } = Loop(MixerGroupType.Music, fadeIn: 1);
        public AudioConfig InspirationMusic { get; init; } = Loop(MixerGroupType.Music, fadeIn: 1);
        public AudioConfig IntroScreenMusic { get; init; } = Loop(MixerGroupType.Music, fadeIn: 1);
        public SnapshotConfig MusicDefaultSnapshot { get; init; } = new(MixerGroupType.Music, "default", 1);
        public SnapshotConfig MusicLowSnapshot { get; init; } = new(MixerGroupType.Music, "low", 0.8f);
        public SnapshotConfig MusicOffSnapshot { get; init; } = new(MixerGroupType.Music, "off", 0.5f);
    }

    private readonly Configs configs;
    private readonly Background ambience, music;

    public AmbienceAndMusicAudio(IAudioView audioView, Configs configs) : base(audioView)
    {
        this.configs = configs;
        ambience = new(audioView, configs.AmbientOffSnapshot);
        music = new(audioView, configs.MusicOffSnapshot);
    }

    public Task StopAmbientTask() => ambience.Stop();
    public Task StopMusicTask() => music.Stop();

    public override void Initialize()
    {
        On(EnterMySets, () => ambience.SwitchTo(configs.MySetsAmbient).Unawaited());
        On(BeginSceneChange, () => StopAmbientTask().Unawaited());
        On(EnterMySets, () => music.SwitchTo(configs.MySetsMusic).Unawaited());
        On(EnterCommunity, () => music.SwitchTo(configs.MyCreationsMusic).Unawaited());
        On(EnterPlayCenter, () => music.SwitchTo(configs.InspirationMusic).Unawaited());
        On(IntroScreenOpen, () => music.SwitchTo(configs.IntroScreenMusic).Unawaited());
        // The field's birds are heard nowhere else. Not every way to these pages begins with a change of scenes.
        foreach (var elsewhere in (Event[])[EnterCommunity, EnterPlayCenter, IntroScreenOpen])
            On(elsewhere, () => StopAmbientTask().Unawaited());
        On(BeginSceneChange, () => StopMusicTask().Unawaited());
        On(IntroScreenClose, () => StopMusicTask().Unawaited());
        On(AmbienceChangeToDefault, () => ambience.ChangeMood(configs.AmbientDefaultSnapshot));
        On(AmbienceChangeToLow, () => ambience.ChangeMood(configs.AmbientLowSnapshot));
        On(AmbienceChangeToOff, () => ambience.ChangeMood(configs.AmbientOffSnapshot));
        On(MusicChangeToDefault, () => music.ChangeMood(configs.MusicDefaultSnapshot));
        On(MusicChangeToLow, () => music.ChangeMood(configs.MusicLowSnapshot));
        On(MusicChangeToOff, () => music.ChangeMood(configs.MusicOffSnapshot));
    }

    /// <summary>Plays one sound at a time and fades it out before the next one begins. The latest request wins.</summary>
    private sealed class Background(IAudioView audioView, SnapshotConfig off)
    {
        private AudioConfig? wanted, active;
        private SnapshotConfig? mood;
        private Task fade = Task.CompletedTask;

        public async Task SwitchTo(AudioConfig next)
        {
            if (wanted == next) return;
            (wanted, mood) = (next, null);
            await FadeOut();
            if (wanted != next || active == next) return;
            audioView.Play(next);
            active = next;
            if (mood is not null) audioView.Play(mood);
        }

        public Task Stop()
        {
            wanted = null;
            return FadeOut();
        }

        /// <summary>Until the next sound begins, the snapshot waits: it would make the old one audible again, or be lost to the new one.</summary>
        public void ChangeMood(SnapshotConfig snapshot)
        {
            if (active is not null) audioView.Play(snapshot);
            else mood = snapshot;
        }

        private Task FadeOut()
        {
            if (active is not { } fading) return fade.IsCompleted ? Task.CompletedTask : fade;
            active = null;
            return fade = Fade(fading);
        }

        private async Task Fade(AudioConfig fading)
        {
            audioView.Play(off);
            await Frames.Until(() => !audioView.IsFading(off.MixerGroupType));
            audioView.Stop(fading);
        }
    }
}

internal sealed class AmbienceAndMusicAudioInstaller : Installer
{
    public override void InstallBindings()
    {
        // reads files: bindings are made on a background thread
        Bind<AmbienceAndMusicAudio.Configs>().From(new AmbienceAndMusicAudio.Configs());
        Bind<AmbienceAndMusicAudio>();
    }
}
