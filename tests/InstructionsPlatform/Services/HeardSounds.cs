using InstructionsPlatform.Services;

namespace InstructionsPlatform.Tests.Services;

/// <summary>Writes the name of each effect into a diary instead of playing it.</summary>
internal sealed class HeardSounds(List<string> diary) : IAudioManager
{
    public Guid PlayMusic(string clip, float fadeTime) => default;
    public void PlaySfx(string clip, float fadeTime, bool shouldChangePitch) => diary.Add(clip.Split('.')[^1]);
    public Guid PlayLoopedSfx(string clip, float fadeTime) => default;
    public void StopLoopingSound(Guid id, float fadeTime) { }
    public void KillLoopingSounds() { }
    public void FadeAudioTo(Guid id, float volume, float duration) { }
    public Guid GetCurrentMusicId() => default;
    public void ResumeSound(Guid id) { }
    public void PauseSound(Guid id) { }
    public void SetSfxEnabled(bool on) => diary.Add($"effects {on}");
    public void SetMusicEnabled(bool on) => diary.Add($"music {on}");
    public void Dispose() { }
}
