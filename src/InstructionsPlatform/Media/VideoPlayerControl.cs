using Engine.Media;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Tracking;
using ModelToolkit.Assets;
using ModelToolkit.Ostrel;
using ModelToolkit.Settings;

namespace InstructionsPlatform.Media;

internal sealed class VideoPlayerAgent() : Agent<IVideoPlayerControl, CreateVideoPlayerOptions>(static (made, options) =>
    new VideoPlayerControl(made.Presentation<VideoPlayerPresentation>(options.UseNaturalScale), new(), made.Parent,
        made.Service<IZorvOstrelService>(), options));

public sealed class VideoPlayerControl : Control<VideoPlayerPresentation, Abstraction>, IVideoPlayerControl
{
    private readonly IZorvOstrelService ostrelService;
    private readonly CreateVideoPlayerOptions options;
    private VideoPlayerConfiguration? configuration;
    private TextureAsset? cover;
    private TrackingContext? film;

    public VideoPlayerControl(VideoPlayerPresentation presentation, Abstraction abstraction, IMediator parent,
        IZorvOstrelService ostrelService, CreateVideoPlayerOptions options)
        : base(presentation, abstraction, parent)
    {
        (this.ostrelService, this.options) = (ostrelService, options);
        presentation.PlaybackPlay += () => OnPlay(true);
        presentation.PlaybackPaused += () => OnPause(true);
        presentation.PlaybackFinished += () =>
            Notify(configuration is { Loop: true } ? new VideoPlaybackLoopedEventArgument() : new VideoPlaybackCompletedEventArgument());
        presentation.PlaybackStalled += () => Tell(new VideoPlayerBufferingTimeoutException());
        presentation.PlaybackFailed += error => Tell(error == VideoError.Decode
            ? new VideoPlayerDecodeFailException()
            : new VideoPlayerLoadFailException(configuration?.ContentPath ?? ""));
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
        if (configuration.Cover is null && !string.IsNullOrEmpty(configuration.CoverUrl))
            cover = CachedPicture.Load(configuration.CoverUrl);
        film = new() { TrackingId = configuration.ContentName, Show = Clock.UtcNow };
        if (options.SettingsController is { } settings)
        {
            Presentation.SetAudioMuted(!settings.GetVideoAudioStatus());
            Presentation.SetSubtitleVisibility(settings.GetVideoSubtitlesStatus());
        }
        Presentation.ShowImmediate();
        // The access key is sent only to the film's own host.
        Presentation.Open(configuration, FindSource(configuration.ContentPath), configuration.Cover ?? cover?.Texture,
            ostrelService.GetOstrelToken(configuration.ContentPath, ServiceBackend.NONE));
        onComplete?.Invoke();
    }

    public void Hide(Action? onComplete = null)
    {
        TellHowMuchWasSeen();
        Presentation.HideImmediate();
        Unload();
        onComplete?.Invoke();
    }

    public void OnPlay(bool notify)
    {
        if (film is not null) film.PlaybackStart ??= Clock.UtcNow;
        if (notify) Notify(new VideoPlaybackStartedEventArgument());
    }

    public void OnPause(bool notify)
    {
        if (notify) Notify(new VideoPlaybackPausedEventArgument());
    }

    public void Stop()
    {
        TellHowMuchWasSeen(); // a stopped player has forgotten the film's times
        Presentation.StopVideo();
    }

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

    protected override void OnDispose()
    {
        TellHowMuchWasSeen();
        Unload();
    }

    /// <summary>
    /// Returns the source of the film. Stories are external data: only web addresses and the program's own files are allowed;
    /// for anything else it returns null.
    /// </summary>
    private static string? FindSource(string path)
    {
        if (!path.Contains("://", StringComparison.Ordinal))
            return new[] { Folders.Packaged, Folders.Data, Folders.Cache }.Select(root => Folders.Inside(root, path))
                .FirstOrDefault(File.Exists);
        return Uri.TryCreate(path, UriKind.Absolute, out var address)
            && (address.Scheme == Uri.UriSchemeHttps || address.Scheme == Uri.UriSchemeHttp && address.IsLoopback) ? path : null;
    }

    private void Tell(VideoPlayerGenericError error)
    {
        if (film is not null) film.Error = error.GetType().Name;
        Notify(new VideoPlaybackErrorEventArgument { ExceptionType = error });
    }

    /// <summary>Reports once for each film how much was watched, when the film is left.</summary>
    private void TellHowMuchWasSeen()
    {
        if (film is not { } seen) return;
        film = null;
        seen.Exit = Clock.UtcNow;
        seen.VideoLength = (float)Presentation.Player.Length;
        seen.WatchDuration = (float)Presentation.Player.Time;
        Notify(TrackingEventFactory.VideoPlaybackEvent(seen));
    }

    private void Unload()
    {
        cover?.UnloadResources();
        cover = null;
    }
}
