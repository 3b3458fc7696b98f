using App.UI;
using App.UI.Navigation;
using App.UI.Tweeners;
using App.Utility;
using Engine;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Motion;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using Foundation.Timing;

namespace App.Videos;

/// <summary>A video with a pause button and a position slider. Both hide automatically, and reappear at a touch.</summary>
public sealed class VideoPlayerUtility : Component
{
    /// <summary>How long a page waits for the first picture before it comes in, in seconds. A later one fades in.</summary>
    internal const double LongestWait = 0.25;

    /// <summary>In seconds.</summary>
    private const int HideControlsTimeoutInitial = 2, HideControlsTimeout = 5;

    /// <summary>
    /// Frames between a completed seek and the next one: a fast finger would otherwise request more than the decoder can do.
    /// </summary>
    private const int SeekWaitFrames = 10;

    /// <summary>A video fills the screen if at least this share of it stays visible. The app's own films keep their edges free.</summary>
    private const float SmallestShare = 0.8f;

    private readonly IMoskLogger logger = new MoskLogger<VideoPlayerUtility>();
    private IDownloadManagementSystem downloads = null!;
    private IDelayedInvocation hideTimer = null!;
    private INavigationModel navigationModel = null!;
    private bool wasPlaying, isSeekDone = true, videoUpdatesSlider = true;
    private double begun;
    private Tween? appearing;

    /// <summary>The name of the downloaded video that is playing; null if the video is not played from the device.</summary>
    private string? kept;

    [field: Designed] public VideoPlayer VideoPlayer { get; set; } = null!;
    [field: Designed] public TexturePicture TargetImage { get; set; } = null!;

    /// <summary>Around the video. It is black only with a video: a black page would come over the screen before.</summary>
    [field: Designed] public Shape Ground { get; set; } = null!;
    [field: Designed] public KeepAspect AspectRatioFitter { get; set; } = null!;
    [field: Designed] public Button PlayPauseButton { get; set; } = null!;

    /// <summary>The button's icon while the video plays.</summary>
    [field: Designed] public SceneObject PauseIcon { get; set; } = null!;
    [field: Designed] public SceneObject PlayIcon { get; set; } = null!;
    [field: Designed] public Slider ScrubSlider { get; set; } = null!;

    /// <summary>Covers the whole video.</summary>
    [field: Designed] public Button ShowControlsButton { get; set; } = null!;
    [field: Designed] public PivotTweener ControlsTweener { get; set; } = null!;

    /// <summary>Whether the video can be paused and wound. Otherwise nothing lies on it.</summary>
    public bool HasControls { get; set; } = true;

    public void InjectDependencies(IDownloadManagementSystem downloads, IDelayedInvocation hideTimer, INavigationModel navigationModel) =>
        (this.downloads, this.hideTimer, this.navigationModel) = (downloads, hideTimer, navigationModel);

    /// <summary>Plays the downloaded file if there is one, else streams the video.</summary>
    public void PlayVideo(string name, float volume, bool loops)
    {
        var isKept = downloads.IsDownloaded(name);
        Play(isKept ? downloads.GetVideoPath(name) : downloads.GetDirectLink(name), volume, loops);
        if (isKept) kept = name;
    }

    /// <summary>Plays a video that is part of the program.</summary>
    public void PlayLocalVideo(string address, float volume, bool loops)
    {
        if (Packaged.File(Path.GetFileName(address) + VideoFolder.FileExtension) is { } file) Play(file, volume, loops);
        else logger.Error("Video retrieval failed");
    }

    public void StopVideo()
    {
        VideoPlayer.Stop();
        hideTimer.Cancel();
        if (kept is not { } name) return;
        kept = null;
        downloads.RenewVideo(name).Unawaited();
    }

    public void Pause()
    {
        VideoPlayer.Pause();
        ShowIcon();
    }

    protected override void Created()
    {
        PlayPauseButton.Clicked += OnTogglePlay;
        ShowControlsButton.Clicked += OnVideoTouched;
        ScrubSlider.Pressed += OnSliderPressed;
        ScrubSlider.Changed += OnScrub;
        ScrubSlider.Released += OnSliderReleased;
        VideoPlayer.Prepared += Prepared;
        VideoPlayer.SeekDone += _ => AllowSeekLater().Unawaited();
        VideoPlayer.FrameShown += FrameShown;
        VideoPlayer.Failed += Failed;
    }

    protected override void EachFrame()
    {
        if (ScrubSlider.IsHeld) hideTimer.Restart(); // also below a finger that rests
        if (videoUpdatesSlider && VideoPlayer.FrameCount > 0) ScrubSlider.SetSilently((float)VideoPlayer.Frame / VideoPlayer.FrameCount);
    }

    protected override void Disabled() => hideTimer.Cancel();

    private void Play(string source, float volume, bool loops)
    {
        logger.Info($"Playing video: {source}");
        kept = null;
        (VideoPlayer.Source, VideoPlayer.Loops, VideoPlayer.Volume) = (source, loops, volume);
        (isSeekDone, videoUpdatesSlider) = (true, true);
        appearing?.Kill();
        (TargetImage.Texture, TargetImage.Tint, Ground.Tint) = (null, ColorLibrary.White, ColorLibrary.PaleBlue);
        begun = Clock.RealNow;
        ScrubSlider.SetSilently(0); // it still stands where the last film was left
        VideoPlayer.Play();
        ShowIcon();
        ControlsTweener.Object.Active = HasControls;
        if (!HasControls || navigationModel.CurrentScreenType != UiScreenType.VideoContent) return;
        hideTimer.Start(HideControlsTimeoutInitial, HideControls);
        ControlsTweener.SetInPosition();
    }

    private void Prepared(VideoPlayer player)
    {
        TargetImage.Texture = player.Texture;
        if (Clock.RealNow - begun <= LongestWait) Ground.Tint = ColorLibrary.Black;
        else
        {
            TargetImage.Tint = ColorLibrary.White.WithOpacity(0);
            appearing = TargetImage.TintTo(ColorLibrary.White, MotionStyle.PopIn).InRealTime().On(this)
                .WhenCompleted(() => Ground.Tint = ColorLibrary.Black);
        }
        var (film, screen) = ((float)player.Texture!.Width / player.Texture.Height, Rect.Width / Rect.Height);
        AspectRatioFitter.Ratio = film;
        AspectRatioFitter.Kind = MathF.Min(film / screen, screen / film) >= SmallestShare ? AspectKind.Around : AspectKind.Inside;
    }

    /// <summary>
    /// A downloaded file that is no video, such as the login page of a public network, would never play: it is deleted, and the video is
    /// requested again.
    /// </summary>
    private void Failed(VideoPlayer player, VideoError error, string reason)
    {
        if (kept is not { } name || error != VideoError.Decode)
        {
            logger.Error($"Video retrieval failed: {reason}");
            return;
        }
        logger.Warning($"The downloaded video {name} is damaged.");
        downloads.RemoveVideoCollection([name]);
        Play(downloads.GetDirectLink(name), player.Volume, player.Loops);
    }

    private void OnTogglePlay()
    {
        hideTimer.Restart();
        if (VideoPlayer.IsPlaying) VideoPlayer.Pause();
        else VideoPlayer.Play();
        ShowIcon();
    }

    private void ShowIcon() => (PauseIcon.Active, PlayIcon.Active) = (VideoPlayer.IsPlaying, !VideoPlayer.IsPlaying);

    private void OnSliderPressed()
    {
        hideTimer.Restart();
        (videoUpdatesSlider, wasPlaying) = (false, VideoPlayer.IsPlaying);
        VideoPlayer.Pause();
        Seek();
    }

    private void OnScrub(float part)
    {
        if (!ScrubSlider.IsHeld || !isSeekDone) return;
        isSeekDone = false;
        Seek();
    }

    private async Task AllowSeekLater()
    {
        for (var i = 0; i < SeekWaitFrames; i++) await Frames.Next();
        isSeekDone = true;
    }

    private void OnSliderReleased()
    {
        hideTimer.Restart();
        VideoPlayer.ReportsFrames = true;
        Seek();
        if (wasPlaying) VideoPlayer.Play();
    }

    /// <summary>Until this frame the video reported its old position, and the slider would have jumped back.</summary>
    private void FrameShown(VideoPlayer player) => (videoUpdatesSlider, player.ReportsFrames) = (!ScrubSlider.IsHeld, false);

    private void Seek() => VideoPlayer.Frame = (long)(ScrubSlider.Part * VideoPlayer.FrameCount);

    private void OnVideoTouched()
    {
        if (!HasControls || ControlsTweener.IsTweening) return;
        if (ControlsTweener.IsOut)
        {
            hideTimer.Start(HideControlsTimeout, HideControls);
            ControlsTweener.TweenIn();
            return;
        }
        hideTimer.Cancel();
        HideControls();
    }

    private void HideControls()
    {
        if (this.Exists()) ControlsTweener.TweenOut();
    }
}
