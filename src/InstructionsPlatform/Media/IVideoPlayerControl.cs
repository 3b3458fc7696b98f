using InstructionsPlatform.Agents;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Themes;

namespace InstructionsPlatform.Media;

/// <summary>Plays films of the building instructions.</summary>
public interface IVideoPlayerControl : IControl
{
    void Show(VideoPlayerConfiguration configuration, Action? onComplete = null);
    void Hide(Action? onComplete = null);

    /// <param name="notify">Whether the view gets a message about it.</param>
    void OnPlay(bool notify);
    void OnPause(bool notify);
    void Stop();
    void SetSubtitlesVisible(bool enabled);
    void SetVideoMuted(bool muted);
}

public sealed record CreateVideoPlayerOptions(IPlatformAppSettingsController? SettingsController, FranchiseManager? FranchiseManager = null,
    bool UseNaturalScale = false);
