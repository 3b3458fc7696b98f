namespace InstructionsPlatform.Services;

/// <summary>
/// Plays the experience's sounds by their names. One whose file is missing is not heard, and an identifier of a sound that
/// has ended does nothing.
/// </summary>
public interface IAudioManager : IDisposable
{
    /// <summary>Repeats it until it is stopped.</summary>
    Guid PlayMusic(string clip, float fadeTime = 0);

    /// <param name="shouldChangePitch">A little higher or lower each time, for what is heard often.</param>
    void PlaySfx(string clip, float fadeTime = 0, bool shouldChangePitch = false);
    Guid PlayLoopedSfx(string clip, float fadeTime = 0);
    void StopLoopingSound(Guid id, float fadeTime = 0);
    void KillLoopingSounds();
    void FadeAudioTo(Guid id, float volume, float duration);

    /// <summary>The empty identifier while no music plays.</summary>
    Guid GetCurrentMusicId();
    void ResumeSound(Guid id);
    void PauseSound(Guid id);

    /// <summary>Also for what sounds already.</summary>
    void SetSfxEnabled(bool on);
    void SetMusicEnabled(bool on);
}
