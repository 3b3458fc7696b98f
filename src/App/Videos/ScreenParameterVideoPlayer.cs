using App.UI.Navigation;
using App.UI.Navigation.Screens;

namespace App.Videos;

/// <summary>Opens a video.</summary>
/// <param name="isLocalVideo">Whether the video is part of the program; otherwise it belongs to a set.</param>
public sealed class ScreenParameterVideoPlayer(bool isLocalVideo, string videoAddress, UiScreenType returnScreen) : ScreenParameter
{
    public bool IsLocalVideo { get; } = isLocalVideo;
    public string VideoAddress { get; } = videoAddress;
    public UiScreenType ReturnScreen { get; } = returnScreen;

    /// <summary>Called with true once the screen has arrived.</summary>
    public Action<bool>? VideoCompleteCallback { get; set; }
    public string AnalyticsIdentifier { get; set; } = "";

    /// <summary>The transitions for leaving; null for the screen's defaults.</summary>
    public TransitionConfigType? NextTransitionIn { get; set; }
    public TransitionConfigType? NextTransitionOut { get; set; }

    /// <summary>Whether this is the intro video for new users.</summary>
    public bool IsIntroVideo { get; set; }
}
