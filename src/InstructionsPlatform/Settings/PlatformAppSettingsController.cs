/*
 * Holds the user's settings in one DataModel object, which the getters read and the setters change
 * directly, so a change is visible at once but is lost unless the inherited Save runs. The state
 * of the parts panel has a second source, an override kept outside DataModel. The override
 * therefore survives Load and never reaches storage.
 */
namespace InstructionsPlatform.Settings;

/// <summary>The stored form of the settings.</summary>
public sealed class PlatformUserSettings
{
    public bool music = true;
    public bool sfx = true;
    public bool videoAudio = true;

    /// <summary>Whether the user has chosen a state for the parts panel.</summary>
    public bool brickPreview = true;

    /// <summary>The number of an <see cref="ElementOverviewState"/>.</summary>
    public int elementOverviewPreferredState = (int)ElementOverviewState.Fullscreen;
    public bool videoSubtitles = true;
}

public sealed class PlatformAppSettingsController(IPersistence persistence, Func<PlatformUserSettings> defaultSettings)
    : SettingsController<PlatformUserSettings>(persistence, defaultSettings), IPlatformAppSettingsController
{
    public const string SettingsKey = "PlatformUserSettings";

    private ElementOverviewState? overridden;

    protected override string PersistenceKey => SettingsKey;

    public bool GetMusicStatus() => DataModel.music;
    public void SetMusicStatus(bool on) => DataModel.music = on;
    public bool GetVideoAudioStatus() => DataModel.videoAudio;
    public void SetVideoAudioStatus(bool on) => DataModel.videoAudio = on;
    public bool GetSfxStatus() => DataModel.sfx;
    public void SetSfxStatus(bool on) => DataModel.sfx = on;
    public bool GetVideoSubtitlesStatus() => DataModel.videoSubtitles;
    public void SetVideoSubtitlesStatus(bool on) => DataModel.videoSubtitles = on;
    public void SetOverrideElementOverviewPreferredState(ElementOverviewState state) => overridden = state;
    public bool GetShouldShowFullScreenElementOverview() => GetElementOverviewPreferredState() == ElementOverviewState.Fullscreen;

    /// <summary>
    /// The override wins over the stored choice. A stored number counts only if brickPreview is
    /// true and the enum defines it: fresh defaults give Fullscreen, while 7, or brickPreview set
    /// to false, gives Open.
    /// </summary>
    public ElementOverviewState GetElementOverviewPreferredState() => overridden
        ?? (DataModel.brickPreview && Enum.IsDefined((ElementOverviewState)DataModel.elementOverviewPreferredState)
            ? (ElementOverviewState)DataModel.elementOverviewPreferredState : ElementOverviewState.Open);

    public void SetElementOverviewPreferredState(ElementOverviewState state)
    {
        // Without this the getter would keep returning the override and hide the state that was
        // just chosen.
        overridden = null;
        (DataModel.elementOverviewPreferredState, DataModel.brickPreview) = ((int)state, true);
    }
}
