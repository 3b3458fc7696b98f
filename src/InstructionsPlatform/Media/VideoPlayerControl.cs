using Engine.Media;
using Engine.Storage;
using InstructionsPlatform.Agents;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Media;

internal sealed class VideoPlayerAgent() : Agent<IVideoPlayerControl, CreateVideoPlayerOptions>(static (made, options) =>
    new VideoPlayerControl(made.Presentation<VideoPlayerPresentation>(options.UseNaturalScale), new(), made.Parent, made.Service<IZorvOstrelService>(), options));

public sealed class VideoPlayerControl : Control<VideoPlayerPresentation, Abstraction>, IVideoPlayerControl
{
    private readonly IZorvOstrelService ostrelService;
    private readonly CreateVideoPlayerOptions options;
    private VideoPlayerConfiguration? configuration;
    private TextureAsset? cover;

    public VideoPlayerControl(VideoPlayerPresentation presentation, Abstraction abstraction, IMediator parent, IZorvOstrelService ostrelService, CreateVideoPlayerOptions options)
        : base(presentation, abstraction, parent)
    {
        (this.ostrelService, this.options) = (ostrelService, options);
        presentation.PlaybackPlay += () => OnPlay(true);
        presentation.PlaybackPaused += () => OnPause(true);
        presentation.PlaybackFinished += () => Notify(configuration is { Loop: true } ? new VideoPlaybackLoopedEventArgument() : new VideoPlaybackCompletedEventArgument());
        presentation.PlaybackStalled += () => Tell(new VideoPlayerBufferingTimeoutException());
        presentation.PlaybackFailed += error => Tell(error == VideoError.Decode ? new VideoPlayerDecodeFailException() : new VideoPlayerLoadFailException(configuration?.ContentPath ?? ""));
        presentation.ExitButtonClicked += () => Notify(new VideoClosedEventArgument());
        presentation.AudioMutedChanged += SetVideoMuted;
        presentation.SubtitleVisibilityChanged += SetSubtitlesVisible;
        presentation.HideImmediate();
    }

    public void Show(VideoPlayerConfiguration configuration, Action? onComplete = null)
    {
        if (string.IsNullOrEmpty(configuration?.ContentPath))
        {
            Tell(new(configuration is null ? "No configuration passed" : "No content specified in the configuration"));
            return;
        }
        Hide();
        this.configuration = configuration;
        if (configuration.Cover is null && !string.IsNullOrEmpty(configuration.CoverUrl)) cover = CachedPicture.Load(configuration.CoverUrl);
        Presentation.ShowImmediate();
        // The call that fetches the film takes the key to the film's own host only.
        Presentation.Open(configuration, FindSource(configuration.ContentPath), configuration.Cover ?? cover?.Texture, ostrelService.GetOstrelToken(configuration.ContentPath, ServiceBackend.NONE));
        onComplete?.Invoke();
    }

    public void Hide(Action? onComplete = null)
    {
        Presentation.HideImmediate();
        Unload();
        onComplete?.Invoke();
    }

    public void OnPlay(bool notify)
    {
        if (notify) Notify(new VideoPlaybackStartedEventArgument());
    }

    public void OnPause(bool notify)
    {
        if (notify) Notify(new VideoPlaybackPausedEventArgument());
    }

    public void Stop() => Presentation.StopVideo();

    public void SetSubtitlesVisible(bool enabled)
    {
        Presentation.SetSubtitleVisibility(enabled);
        if (options.SettingsController is not { } settings || settings.GetVideoSubtitlesStatus() == enabled) return;
        settings.SetVideoSubtitlesStatus(enabled);
        settings.Save();
    }

    public void SetVideoMuted(bool muted)
    {
        Presentation.SetAudioMuted(muted);
        if (options.SettingsController is not { } settings || settings.GetVideoAudioStatus() != muted) return;
        settings.SetVideoAudioStatus(!muted);
        settings.Save();
    }

    protected override void OnDispose() => Unload();

    /// <summary>Stories come from outside: they may name an address, and files of this program. None for anything else.</summary>
    private static string? FindSource(string path)
    {
        if (!path.Contains("://", StringComparison.Ordinal))
            return new[] { Folders.Packaged, Folders.Data, Folders.Cache }.Select(root => Folders.Inside(root, path)).FirstOrDefault(File.Exists);
        return Uri.TryCreate(path, UriKind.Absolute, out var address) && (address.Scheme == Uri.UriSchemeHttps || address.Scheme == Uri.UriSchemeHttp && address.IsLoopback) ? path : null;
    }

    private void Tell(VideoPlayerGenericError error) => Notify(new VideoPlaybackErrorEventArgument { ExceptionType = error });

    private void Unload()
    {
        cover?.UnloadResources();
        cover = null;
    }
}
