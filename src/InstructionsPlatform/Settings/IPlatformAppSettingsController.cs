using InstructionsPlatform.PartsPanel;

namespace InstructionsPlatform.Settings;

/// <summary>What the user has chosen for the instructions. A choice counts at once, and is kept by <see cref="Save"/>.</summary>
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

    /// <summary>How the parts panel opens.</summary>
    ElementOverviewState GetElementOverviewPreferredState();
    void SetElementOverviewPreferredState(ElementOverviewState state);

    /// <summary>Until somebody chooses; never kept.</summary>
    void SetOverrideElementOverviewPreferredState(ElementOverviewState state);
    bool GetShouldShowFullScreenElementOverview();
    void Load();
    void Save();
}
