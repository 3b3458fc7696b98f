namespace InstructionsPlatform.Settings;

/// <summary>The user's settings for the instructions. A change applies at once and is stored by <see cref="Save"/>.</summary>
public interface IPlatformAppSettingsController
{
    event Action<PlatformUserSettings>? SettingsSaved;

    bool GetMusicStatus();
    void SetMusicStatus(bool on);
    bool GetVideoAudioStatus();
    void SetVideoAudioStatus(bool on);
    bool GetSfxStatus();
    void SetSfxStatus(bool on);
    bool GetVideoSubtitlesStatus();
    void SetVideoSubtitlesStatus(bool on);

    /// <summary>Returns the state in which the parts panel opens.</summary>
    ElementOverviewState GetElementOverviewPreferredState();
    void SetElementOverviewPreferredState(ElementOverviewState state);

    /// <summary>Sets a state that applies until the user chooses another one. It is never stored.</summary>
    void SetOverrideElementOverviewPreferredState(ElementOverviewState state);
    bool GetShouldShowFullScreenElementOverview();
    void Load();
    void Save();
}
