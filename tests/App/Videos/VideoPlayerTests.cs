using App.Atlases;
using App.Tests.UI.Navigation;
using App.Utility;
using App.Videos;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Engine.Time;

namespace App.Tests.Videos;

public sealed class VideoPlayerTests : IDisposable
{
    private const string Film = "trainingvideos/81201_pond";

    private readonly Frame frame = new Frame().PutUsual();
    private readonly VideoPlayerUtility video;

    public VideoPlayerTests()
    {
        frame.Open(more: [new AtlasManagementSystemInstaller(), new DownloadManagementSystemInstaller(), new DelayedInvocationInstaller()]);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.VideoContent);
        video = Templates.Copy<VideoPlayerUtility>(Canvas.New("in front", order: 5).Object);
        video.PlayLocalVideo(Film, 0.1f, loops: true);
        Assert.True(HandClock.AdvanceUntil(() => video.VideoPlayer.IsPrepared));
    }

    public void Dispose() => frame.Dispose();

    private bool HasControls => video.ControlsTweener is { IsOut: false, IsTweening: false };

    [Fact]
    public void Controls_hide_after_a_while_and_return_on_a_tap()
    {
        Assert.True(HasControls);
        HandClock.Advance(3);
        Assert.True(video.ControlsTweener.IsOut);
        Hand.Tap(Hand.Middle(video.Rect));
        HandClock.Advance(3);
        Assert.True(HasControls);
        video.PlayPauseButton.Click(); // keeps the controls for as long again
        HandClock.Advance(4);
        Assert.True(HasControls);
        Assert.True(video.VideoPlayer.IsPaused);
        Assert.True(video.PlayIcon.Active);
        Hand.Tap(Hand.Middle(video.Rect));
        HandClock.Advance(1);
        Assert.True(video.ControlsTweener.IsOut);
    }

    [Fact]
    public void The_next_video_has_its_controls_unless_nothing_may_lie_on_it()
    {
        HandClock.Advance(3);
        foreach (var hasControls in new[] { true, false, true })
        {
            video.HasControls = hasControls;
            video.PlayLocalVideo(Film, 0.1f, loops: true);
            Assert.Equal(0, video.ScrubSlider.Part);
            Assert.Equal(hasControls, video.PlayPauseButton.IsActiveAndOn);
            HandClock.Advance(3);
            Hand.Tap(Hand.Middle(video.Rect));
            HandClock.Advance(1);
            Assert.Equal(hasControls, video.PlayPauseButton.IsActiveAndOn);
        }
    }

    [Fact]
    public void Scrubbing_leaves_the_video_playing_or_paused_as_it_was()
    {
        var knob = video.ScrubSlider.Rect;
        Hand.Drag(Hand.Middle(knob), Hand.Middle(knob) + new System.Numerics.Vector2(40, 0));
        Assert.True(HandClock.AdvanceUntil(() => video.VideoPlayer.IsPlaying));
        HandClock.Advance(0.2);
        Assert.InRange((float)video.VideoPlayer.Frame / video.VideoPlayer.FrameCount, 0.45f, 0.75f);

        video.Pause();
        Hand.Drag(Hand.Middle(knob), Hand.Middle(knob) - new System.Numerics.Vector2(60, 0));
        HandClock.Advance(0.5);
        Assert.True(video.VideoPlayer.IsPaused);
        Assert.InRange((float)video.VideoPlayer.Frame / video.VideoPlayer.FrameCount, 0.2f, 0.49f);
        Assert.Equal(video.ScrubSlider.Part, (float)video.VideoPlayer.Frame / video.VideoPlayer.FrameCount, 0.02f);
    }

    [Fact]
    public void The_controls_stay_at_a_tap_on_the_slider_and_while_a_finger_rests_on_it()
    {
        Hand.Tap(video.ScrubSlider.Rect, across: 0.8f);
        HandClock.Advance(1);
        Assert.True(HasControls);
        Hand.Press(Hand.Middle(video.ScrubSlider.Rect));
        HandClock.Advance(6);
        Assert.True(HasControls);
        Hand.Release(Hand.Middle(video.ScrubSlider.Rect));
        HandClock.Advance(6);
        Assert.True(video.ControlsTweener.IsOut);
    }

    [Fact]
    public void A_video_that_cannot_be_played_is_logged()
    {
        using var log = new HeardLog();
        video.PlayLocalVideo("trainingvideos/none", 1, loops: false);
        video.PlayVideo("trainingvideos/none", 1, loops: false); // there is no server either
        HandClock.Advance(1);
        Assert.Equal(2, log.Texts.Count(text => text.Contains("Video retrieval failed")));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_embedded_video_is_visible_while_it_plays_and_reports_its_end(bool loops)
    {
        var place = Canvas.New("film", order: 6).Object.Put<Shape>("Place").Object;
        place.Rect.Pin(new(0.5f), default, new(400, 300));
        place.Add<VideoPlayer>().Source = video.VideoPlayer.Source;
        var film = place.Add<VideoFx>(made => (made.AnimationName, made.RawImage) = ("pond", place.Put<TexturePicture>("Film")));
        var told = new List<string>();
        film.PrepareCompleted += _ => told.Add("prepared");
        film.LoopPointReached += _ => told.Add("end");
        film.FinishedPlaying += _ => told.Add("finished");
        HandClock.Advance(0.1);
        film.Prepare();
        Assert.True(HandClock.AdvanceUntil(() => film.IsPrepared));
        Assert.False(film.RawImage.On);

        film.Play(loops);
        HandClock.Advance(0.5);
        Assert.True(film.RawImage.On);
        Assert.Equal(400 / (film.VideoPlayer.Texture!.Width / (float)film.VideoPlayer.Texture.Height), film.RawImage.Rect.Size.Y, 0.5f);
        HandClock.Advance(film.VideoPlayer.Length * 1.5);
        Assert.Equal(loops ? ["prepared", "end"] : ["prepared", "end", "finished"], told);
        Assert.Equal(loops, film.RawImage.On);
        film.Stop(releaseResources: false);
        Assert.Equal(("finished", false), (told[^1], film.RawImage.On));
    }
}
