using System.Globalization;
using System.Numerics;
using DesignSystem.Buttons;
using DesignSystem.Tokens;
using DesignSystem.Widgets;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Media;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;
using Foundation.Logging;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using ModelToolkit.Ostrel;

namespace InstructionsPlatform.Media;

/// <summary>Shows a film on the whole screen. A tap shows or hides its buttons.</summary>
public sealed class VideoPlayerPresentation : Presentation, ITakesClicks
{
    private const double OverlayDuration = 0.5, StallTimeout = 15;

    private VideoPlayerConfiguration configuration = new();
    private Tween? fading;
    private IDisposable? moving;
    private double stallTime;
    private bool isStalled, isOver, isOverlayShown, hasSubtitles, isMuted;

    public event Action? PlaybackPlay, PlaybackPaused, PlaybackFinished, PlaybackStalled, ExitButtonClicked;
    public event Action<VideoError>? PlaybackFailed;
    public event Action<bool>? SubtitleVisibilityChanged, AudioMutedChanged;

    [field: Designed] internal VideoPlayer Player { get; set; } = null!;
    [field: Designed] internal Shape Ground { get; set; } = null!;
    [field: Designed] internal TexturePicture Film { get; set; } = null!;
    [field: Designed] internal TexturePicture Cover { get; set; } = null!;
    [field: Designed] internal UiGroup Overlay { get; set; } = null!;
    [field: Designed] internal ConfigurableButton PlaybackButton { get; set; } = null!;
    [field: Designed] internal ConfigurableButton AudioButton { get; set; } = null!;
    [field: Designed] internal ConfigurableButton SubtitleButton { get; set; } = null!;
    [field: Designed] internal ConfigurableButton CloseButton { get; set; } = null!;
    [field: Designed] internal ProgressBar Progress { get; set; } = null!;
    [field: Designed] internal Label ContentName { get; set; } = null!;
    [field: Designed] internal Label Subtitle { get; set; } = null!;
    [field: Designed] internal SceneObject Spinner { get; set; } = null!;

    /// <param name="source">Null if the source is not allowed.</param>
    public void Open(VideoPlayerConfiguration configuration, string? source, AnyTexture? cover, string token)
    {
        this.configuration = configuration;
        (isStalled, isOver, stallTime) = (false, false, 0);
        Ground.Tint = configuration.BackgroundColor;
        ContentName.Text = configuration.ShowName ? configuration.ContentName : "";
        Film.Texture = null;
        Fit(Cover, cover);
        CloseButton.Object.Active = !configuration.InStep;
        Progress.Object.Active = configuration.ShowProgressBar;
        Progress.SetOptions(Progress.GetOptions() with { FillColor = configuration.ProgressBarColor });
        Progress.SetProgress(0);
        Subtitle.Tint = configuration.SubtitleColor;
        AudioButton.Object.Active = SubtitleButton.Object.Active = false;
        ShowOverlay(true, immediate: true);

        Player.Headers.Clear();
        if (token.Length > 0) Player.Headers.Add((OstrelConstants.OSTREL_HEADER_KEY, token));
        Player.Source = source ?? "";
        (Player.Loops, Player.IsMuted) = (configuration.Loop, isMuted);
        Load(configuration.AutoPlay);
    }

    public void StopVideo()
    {
        Player.Stop();
        Rest();
    }

    public void SetAudioMuted(bool muted)
    {
        Player.IsMuted = isMuted = muted;
        SetIcon(AudioButton, muted ? Types.Icon.VolumeSlash : Types.Icon.VolumeHigh);
    }

    public void SetSubtitleVisibility(bool show)
    {
        hasSubtitles = show;
        SetIcon(SubtitleButton, show ? Types.Icon.Subtitle : Types.Icon.SubtitleSlash);
    }

    public override void ShowImmediate() => Object.Active = true;
    public override void HideImmediate() => Object.Active = false;

    void ITakesClicks.Clicked(Pointer pointer)
    {
        if (!isOver && !Spinner.Active) ShowOverlay(!isOverlayShown, immediate: false);
    }

    protected override void Created()
    {
        Player.FirstFrameShown += _ => ShowFilm();
        Player.EndReached += _ => End();
        Player.Failed += (_, error, _) => Fail(error);
        Player.Stalled += _ => Note("Stalled", stalled: true);
        Player.Resumed += _ => Note("Unstalled", stalled: false);
        PlaybackButton.OnClick += TogglePlayback;
        AudioButton.OnClick += () => AudioMutedChanged?.Invoke(!isMuted);
        SubtitleButton.OnClick += () => SubtitleVisibilityChanged?.Invoke(!hasSubtitles);
        CloseButton.OnClick += () => ExitButtonClicked?.Invoke();
    }

    protected override void Disabled()
    {
        fading?.Kill();
        Rest();
        // The textures belong to the film and to the caller, so they are only removed here, not disposed.
        Film.Texture = Cover.Texture = null;
    }

    protected override void Late()
    {
        if (isStalled && (stallTime += Clock.RealDelta) >= StallTimeout) PlaybackStalled?.Invoke();
        if (Player.IsPlaying && Player.Length > 0) Progress.SetProgress((float)(Player.Time / Player.Length));
        ShowSubtitle(hasSubtitles ? Player.Subtitle : "");
    }

    private static void SetIcon(ConfigurableButton button, Types.Icon icon) => button.SetOptions(button.GetOptions() with { Icon = icon });

    private void Load(bool play)
    {
        SetSpinner(true);
        moving ??= BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        if (play) Player.Play();
        else Player.Prepare();
    }

    private void ShowFilm()
    {
        Fit(Film, Player.Texture);
        Cover.Object.Active = false;
        SetSpinner(false);
        var (sounds, texts) = (Tracks(TrackKind.Audio), Tracks(TrackKind.Text));
        if (Choose(sounds) is { } sound) Player.AudioTrack = sound;
        Player.TextTrack = Choose(texts);
        AudioButton.Object.Active = sounds.Length > 0 && configuration.ShowMuteButton;
        SubtitleButton.Object.Active = texts.Length > 0 && configuration.ShowSubtitleButton;
        SetIcon(PlaybackButton, Player.IsPlaying ? Types.Icon.MediaPauseSolid : Types.Icon.MediaPlaySolid);
        ShowOverlay(!Player.IsPlaying, immediate: false);
        (Player.IsPlaying ? PlaybackPlay : PlaybackPaused)?.Invoke();
        if (!Player.IsPlaying) Rest();

        MediaTrack[] Tracks(TrackKind kind) => [.. Player.Tracks.Where(track => track.Kind == kind)];
    }

    /// <summary>Chooses the track in the builder's language, otherwise the English one.</summary>
    private MediaTrack? Choose(MediaTrack[] tracks)
    {
        var wanted = configuration.Locale.Length > 0
            ? CultureInfo.GetCultureInfo(configuration.Locale)
            : LocalizationService?.GetCurrentLocale();
        return Find(wanted) ?? Find(CultureInfo.GetCultureInfo("en-US"));

        MediaTrack? Find(CultureInfo? culture)
        {
            if (culture is null) return null;
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.Generic, $"search for culture {culture.Name}");
            string[] names = [culture.TwoLetterISOLanguageName, culture.ThreeLetterISOLanguageName, OlderCode(culture), culture.Name];
            var found = Array.Find(tracks, track => track.Language.Length > 0
                && names.Contains(track.Language, StringComparer.OrdinalIgnoreCase));
            ZEKOLogger.LogDebug(ZORVPlatformLogCategories.Generic, found is null
                ? $"did not find for culture {culture.Name}"
                : $"found for culture {culture.Name} {found.Name}");
            return found;
        }
    }

    /// <summary>Some languages have two codes of three letters, and many films name their tracks by the older one.</summary>
    private static string OlderCode(CultureInfo culture) => culture.ThreeLetterISOLanguageName switch
    {
        "deu" => "ger",
        "fra" => "fre",
        "zho" => "chi",
        var code => code,
    };

    private void End()
    {
        if (!configuration.Loop) Finish();
        PlaybackFinished?.Invoke();
    }

    /// <summary>Shows the error. The builder can continue or try again.</summary>
    private void Fail(VideoError error)
    {
        Finish();
        PlaybackFailed?.Invoke(error);
    }

    private void Finish()
    {
        isOver = true;
        SetStalled(false);
        SetIcon(PlaybackButton, Types.Icon.Restart);
        ShowOverlay(true, immediate: true);
        if (Player.IsPrepared) Progress.SetProgress(1);
        Rest();
    }

    private void TogglePlayback()
    {
        if (isStalled) return;
        if (Player.IsPlaying)
        {
            Player.Pause();
            Rest();
            SetIcon(PlaybackButton, Types.Icon.MediaPlaySolid);
            PlaybackPaused?.Invoke();
            return;
        }
        if (isOver) ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Generic, "PlaybackRestarted");
        isOver = false;
        if (!Player.IsPrepared)
        {
            Load(play: true);
            return;
        }
        moving ??= BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        Player.Play();
        SetIcon(PlaybackButton, Types.Icon.MediaPauseSolid);
        PlaybackPlay?.Invoke();
    }

    private void Note(string what, bool stalled)
    {
        ZEKOLogger.LogInfo(ZORVPlatformLogCategories.Generic, $"VIDEOPLAYER - Unhandled event: {what}");
        SetStalled(stalled);
    }

    private void SetStalled(bool stalled)
    {
        (isStalled, stallTime) = (stalled, 0);
        SetSpinner(stalled);
    }

    private void SetSpinner(bool visible)
    {
        Spinner.Active = visible;
        PlaybackButton.Object.Active = !visible;
    }

    private void ShowOverlay(bool show, bool immediate)
    {
        isOverlayShown = show;
        fading?.Kill();
        Overlay.Usable = Overlay.CatchesTouches = show;
        var quick = BeginHighRefreshRate(HighRefreshRateType.TwoDimensional);
        fading = Tween.To(() => Overlay.Opacity, value => Overlay.Opacity = value, show ? 1 : 0, OverlayDuration).On(this)
            .WhenEnded(quick.Dispose);
        if (immediate) fading.Complete();
    }

    private void ShowSubtitle(string text)
    {
        var ground = Subtitle.Rect.ParentRect!;
        ground.Object.Active = text.Length > 0;
        // Between the buttons for the steps, or above the progress bar while it is visible there.
        var low = StepNavigationPresentation.ComputeNavigationButtonsOffset();
        ground.Position2 = new(0, float.Lerp(low / 2, low, Overlay.Opacity));
        if (text.Length == 0 || Subtitle.Text == text) return;
        Subtitle.Text = text;
        ground.ExtraSize = Subtitle.PreferredSize(text, Rect.Width * 0.6f) + new Vector2(44, 24);
    }

    private void Fit(TexturePicture picture, AnyTexture? texture)
    {
        picture.Object.Active = texture is not null;
        picture.Texture = texture;
        if (texture is null) return;
        var aspect = picture.Get<KeepAspect>()!;
        aspect.Kind = configuration.AspectFill ? AspectKind.Around : AspectKind.Inside;
        aspect.Ratio = (float)texture.Width / texture.Height;
    }

    /// <summary>Ends the high refresh rate when nothing moves any more.</summary>
    private void Rest()
    {
        moving?.Dispose();
        moving = null;
    }
}
