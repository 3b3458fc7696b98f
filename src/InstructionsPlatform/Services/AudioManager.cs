using Engine;
using Engine.Content;
using Engine.Media;
using Engine.Objects;
using Engine.Time;

namespace InstructionsPlatform.Services;

public sealed class AudioManager : IAudioManager
{
    private const string Playing = "Playing", Muted = "Muted";

    /// <summary>
    /// The seconds until an effect is heard again. The slider may pass a step in each frame: all their sounds together would be louder than
    /// anything else.
    /// </summary>
    private const double ShortestGap = 0.08;

    private readonly MixerGroup effects = MakeMixer("SfxMixer"), music = MakeMixer("MusicMixer");
    private readonly OrderedDictionary<Guid, ExtendedAudioSource> loopingAudio = [];
    private readonly Dictionary<string, double> begun = [];

    public Guid PlayMusic(string clip, float fadeTime = 0) => Loop(clip, music, fadeTime);
    public Guid PlayLoopedSfx(string clip, float fadeTime = 0) => Loop(clip, effects, fadeTime);

    public void PlaySfx(string clip, float fadeTime = 0, bool shouldChangePitch = false)
    {
        if (begun.TryGetValue(clip, out var last) && Clock.RealNow - last < ShortestGap || Find(clip) is not { } sound) return;
        begun[clip] = Clock.RealNow;
        var source = Make(clip, effects);
        source.Play(sound, looped: false, shouldChangePitch);
        if (fadeTime > 0) source.FadeIn(fadeTime);
    }

    public void StopLoopingSound(Guid id, float fadeTime = 0)
    {
        if (loopingAudio.Remove(id, out var source) && source.Exists()) source.FadeOut(fadeTime);
    }

    public void KillLoopingSounds()
    {
        foreach (var source in loopingAudio.Values)
            if (source.Exists()) source.Kill();
        loopingAudio.Clear();
    }

    public void FadeAudioTo(Guid id, float volume, float duration) => Find(id)?.FadeTo(volume, duration);

    public Guid GetCurrentMusicId()
    {
        foreach (var (id, source) in loopingAudio)
            if (source.Exists() && source.Group == music) return id;
        return Guid.Empty;
    }

    public void ResumeSound(Guid id) => Find(id)?.Resume();
    public void PauseSound(Guid id) => Find(id)?.Pause();
    public void SetSfxEnabled(bool on) => effects.Mixer.MoveTo(on ? Playing : Muted);
    public void SetMusicEnabled(bool on) => music.Mixer.MoveTo(on ? Playing : Muted);
    public void Dispose() => KillLoopingSounds();

    private Guid Loop(string clip, MixerGroup group, float fadeTime)
    {
        var (id, source) = (Guid.NewGuid(), Make(clip, group));
        loopingAudio[id] = source;
        source.Play(Find(clip), looped: true, shouldChangePitch: false);
        source.FadeIn(fadeTime);
        return id;
    }

    private ExtendedAudioSource? Find(Guid id) => loopingAudio.TryGetValue(id, out var source) && source.Exists() ? source : null;
    private static Sound? Find(string clip) => Packaged.Load<Sound>(clip);

    /// <summary>Creates a source that keeps playing when scenes change.</summary>
    private static ExtendedAudioSource Make(string clip, MixerGroup group)
    {
        var made = new SceneObject(clip);
        Scenes.Keep(made);
        made.Add<SoundSource>(source => source.Group = group);
        return made.Add<ExtendedAudioSource>();
    }

    private static MixerGroup MakeMixer(string name) => new Mixer(name, null).With(Playing, 1).With(Muted, 0).Groups[0];
}
