using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Foundation.Logging;

namespace App.Videos;

/// <summary>
/// Shows a short film as part of a screen, uncropped and only while it plays. It needs a <see cref="Engine.Media.VideoPlayer"/> beside it,
/// whose events can be used to move other elements along with the film.
/// </summary>
public sealed class VideoFx : Component
{
    private readonly IMoskLogger logger = new MoskLogger<VideoFx>();

    public event Action<VideoFx>? PrepareCompleted;
    public event Action<VideoFx>? LoopPointReached;

    /// <summary>Not raised when a looping film starts again.</summary>
    public event Action<VideoFx>? FinishedPlaying;

    /// <summary>Identifies the film in the log.</summary>
    [field: Designed] public string AnimationName { get; set; } = "";
    [field: Designed] public TexturePicture RawImage { get; set; } = null!;

    /// <summary>Whether the film's resources are released as soon as it has ended.</summary>
    [field: Designed] public bool AutoRelease { get; set; } = true;

    public VideoPlayer VideoPlayer => field ??= Object.Get<VideoPlayer>()!;
    public bool IsPlaying => VideoPlayer.IsPlaying;
    public bool IsPrepared => VideoPlayer.IsPrepared;

    private string AnimationNameLog => $"Animation name: \"{AnimationName}\"";

    public void Play(bool doLoop)
    {
        logger.Debug($"VideoFX.Play(doLoop: {doLoop});\n{AnimationNameLog}");
        VideoPlayer.Play();
        (VideoPlayer.Frame, VideoPlayer.Loops) = (0, doLoop);
        UpdateRawImage();
    }

    public void Prepare()
    {
        logger.Debug($"VideoPlayer.Prepare();\n{AnimationNameLog}");
        VideoPlayer.Prepare();
    }

    /// <param name="releaseResources">If false, the film stays loaded at its first frame.</param>
    public void Stop(bool releaseResources)
    {
        logger.Debug($"VideoFX.Stop(releaseResources: {releaseResources});\nWas playing: {IsPlaying}\n{AnimationNameLog}");
        if (releaseResources) VideoPlayer.Stop();
        else
        {
            VideoPlayer.Frame = 0;
            VideoPlayer.Pause();
        }
        UpdateRawImage();
        FinishedPlaying?.Invoke(this);
    }

    protected override void Started()
    {
        VideoPlayer.Prepared += OnPrepared;
        VideoPlayer.EndReached += OnEndReached;
        if (AnimationName.Length == 0) logger.Warning("Animation name not specified.");
        UpdateRawImage();
    }

    protected override void Destroyed()
    {
        VideoPlayer.Prepared -= OnPrepared;
        VideoPlayer.EndReached -= OnEndReached;
    }

    private void UpdateRawImage()
    {
        (RawImage.Texture, RawImage.On) = (VideoPlayer.Texture, IsPlaying);
        if (VideoPlayer.Texture is not { } picture) return;
        var shape = RawImage.Object.Get<KeepAspect>() ?? RawImage.Object.Add<KeepAspect>();
        (shape.Kind, shape.Ratio) = (AspectKind.Inside, (float)picture.Width / picture.Height);
    }

    private void OnPrepared(VideoPlayer player)
    {
        UpdateRawImage();
        PrepareCompleted?.Invoke(this);
        logger.Debug($"VideoPlayer finished preparing resources.\n{AnimationNameLog}");
    }

    private void OnEndReached(VideoPlayer player)
    {
        LoopPointReached?.Invoke(this);
        if (player.Loops) return;
        if (AutoRelease) player.Stop();
        UpdateRawImage();
        FinishedPlaying?.Invoke(this);
    }
}
