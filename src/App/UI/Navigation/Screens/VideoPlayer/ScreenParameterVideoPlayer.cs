namespace App.UI.Navigation.Screens.VideoPlayer;

/// <summary>Opens a video.</summary>
/// <param name="isLocalVideo">Whether it comes with the program; else it is a set's.</param>
public sealed class ScreenParameterVideoPlayer(bool isLocalVideo, string videoAddress, UiScreenType returnScreen) : ScreenParameter
{
    public bool IsLocalVideo { get; } = isLocalVideo;
    public string VideoAddress { get; } = videoAddress;
    public UiScreenType ReturnScreen { get; } = returnScreen;

    /// <summary>Called with true once the screen has come in.</summary>
    public Action<bool>? VideoCompleteCallback { get; set; }
    public string AnalyticsIdentifier { get; set; } = "";

    /// <summary>For leaving; none for the screen's own.</summary>
    public TransitionConfigType? NextTransitionIn { get; set; }
    public TransitionConfigType? NextTransitionOut { get; set; }

    /// <summary>It is the first thing that a new user sees.</summary>
    public bool IsIntroVideo { get; set; }
}
