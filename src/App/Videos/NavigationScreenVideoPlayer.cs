using App.Audio;
using App.Data;
using App.Toys;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using DeviceSdk.Figures;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;

namespace App.Videos;

/// <summary>Plays a video in full screen and repeats it until the user leaves or starts a level with a figure.</summary>
public sealed class NavigationScreenVideoPlayer : NavigationScreenGeneric<ScreenParameterVideoPlayer>
{
    private const float Volume = 0.1f;

    private UserOnboardingManager userOnboardingManager = null!;
    private IFigureModelManager figureModelManager = null!;
    private ScreenParameterVideoPlayer parameters = null!;

    [field: Designed] public VideoPlayerUtility Video { get; set; } = null!;
    [field: Designed] public Button BackButton { get; set; } = null!;

    /// <summary>Leads from the intro video into the app.</summary>
    [field: Designed] public Button ArrowButton { get; set; } = null!;

    public void InjectDependencies(UserOnboardingManager userOnboardingManager, IFigureModelManager figureModelManager) =>
        (this.userOnboardingManager, this.figureModelManager) = (userOnboardingManager, figureModelManager);

    public override string GetNavigationAnalyticsEvent() =>
        parameters.AnalyticsIdentifier is { Length: > 0 } name ? name : NavigationAnalyticsEvent;

    public override void PrepareAudio()
    {
        FeedbackEventBus.AmbienceChangeToOff.Publish();
        FeedbackEventBus.MusicChangeToOff.Publish();
    }

    /// <summary>Waits for the first picture, but not for a slow network.</summary>
    public override Task PrepareScreenAsync()
    {
        Play();
        var end = Clock.RealNow + VideoPlayerUtility.LongestWait;
        return Frames.Until(() => Video.VideoPlayer.IsPrepared || Clock.RealNow > end);
    }

    public override void OnTransitionInStart()
    {
        if (!Video.VideoPlayer.IsPlaying) Play();
    }

    public override void OnTransitionInEnd() => parameters.VideoCompleteCallback?.Invoke(true);

    public override void OnTransitionOutEnd()
    {
        if (parameters.IsIntroVideo)
        {
            userOnboardingManager.UpdateFirstTimeUserFlowToCompleted();
            FeedbackEventBus.EnterMySets.Publish(); // a link can lead past the home field
        }
        Video.StopVideo();
    }

    public override void Return() => NavigationController.RequestChangeScreen(parameters.ReturnScreen,
        parameters.NextTransitionOut ?? DefaultTransitionOutType, parameters.NextTransitionIn ?? DefaultTransitionInType);

    protected override void SetSpecificParameters(ScreenParameterVideoPlayer? parameters)
    {
        this.parameters = parameters ?? throw new ArgumentException("Remember to add ScreenVideoPlayerParameters on RequestChangeScreen.");
        (ArrowButton.Object.Active, BackButton.Object.Active) = (parameters.IsIntroVideo, !parameters.IsIntroVideo);
        Video.HasControls = !parameters.IsIntroVideo;
    }

    protected override void Created()
    {
        BackButton.Clicked += Return;
        ArrowButton.Clicked += Return;
        figureModelManager.GamePlayStateSubscription.Subscribe(OnGamePlayStateChanged);
    }

    protected override void Destroyed() => figureModelManager.GamePlayStateSubscription.Unsubscribe(OnGamePlayStateChanged);

    private void Play()
    {
        if (parameters.IsLocalVideo) Video.PlayLocalVideo(parameters.VideoAddress, Volume, loops: true);
        else Video.PlayVideo(parameters.VideoAddress, Volume, loops: true);
    }

    private void OnGamePlayStateChanged(string deviceId, GamePlayStateValue state)
    {
        if (state == GamePlayStateValue.LevelPlay) Video.StopVideo();
    }
}

[Template("Screens/VideoContent", Label = NavigationView.ScreenTemplateLabel)]
internal static class VideoPlayerTemplate
{
    private const string Forward = "M6 24 H41 M28 10 L42 24 L28 38";

    internal static NavigationScreenVideoPlayer Make()
    {
        var root = ScreenBuilding.New("VideoContent", "");
        var video = Templates.Copy<VideoPlayerUtility>(root);
        var back = root.PutBackButton();
        back.Get<ButtonAudio>()!.Type = ButtonAudio.AudioType.BackButton;
        var arrow = root.PutMainRoundButton("Forward", Forward);
        return root.Add<NavigationScreenVideoPlayer>(screen =>
        {
            (screen.ScreenType, screen.NavigationAnalyticsEvent) = (UiScreenType.VideoContent, "video");
            (screen.ScreenDisplayLayer, screen.ScreenOverlayLayerPriority) = (UiScreenDisplayLayer.Overlay, 4);
            screen.NavigationBarType = [UiNavigationBarType.InvisiblePlayPortal];
            screen.DefaultTransitionInType = TransitionConfigType.None;
            screen.DefaultTransitionOutType = TransitionConfigType.SlideOutToBottom;
            screen.Video = video;
            screen.BackButton = back;
            screen.ArrowButton = arrow;
        });
    }
}
