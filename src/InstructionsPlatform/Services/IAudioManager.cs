namespace InstructionsPlatform.Services;

/// <summary>Plays the experience's sounds by name. Missing files are ignored, and so are identifiers of sounds that have ended.</summary>
public interface IAudioManager : IDisposable
{
    /// <summary>Plays the clip repeatedly until it is stopped.</summary>
    Guid PlayMusic(string clip, float fadeTime = 0);

    /// <param name="shouldChangePitch">Whether the pitch varies a little each time, for frequent sounds.</param>
    void PlaySfx(string clip, float fadeTime = 0, bool shouldChangePitch = false);
    Guid PlayLoopedSfx(string clip, float fadeTime = 0);
    void StopLoopingSound(Guid id, float fadeTime = 0);
    void KillLoopingSounds();
    void FadeAudioTo(Guid id, float volume, float duration);

    /// <summary>Returns the empty identifier if no music is playing.</summary>
    Guid GetCurrentMusicId();
    void ResumeSound(Guid id);
    void PauseSound(Guid id);

    /// <summary>Switches sound effects on or off, including those that are playing.</summary>
    void SetSfxEnabled(bool on);
    void SetMusicEnabled(bool on);
}
