namespace InstructionsPlatform.Settings;

/// <summary>What the user has chosen for the instructions.</summary>
public interface IPlatformAppSettingsController
{
    bool GetSfxStatus();
    void SetSfxStatus(bool on);
    bool GetMusicStatus();
    void SetMusicStatus(bool on);
    void Save();
}
