using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Devices;
using Engine.Input;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Media;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Tests.Agents;
using InstructionsPlatform.Tests.Chrome;
using InstructionsPlatform.Tracking;
using InstructionsPlatform.Utilities;
using ModelToolkit.Ostrel;
using ModelToolkit.Storage;

namespace InstructionsPlatform.Tests.Media;

public sealed class MediaTests : ChromeTest
{
    private const string Token = "secret";

    private readonly VideoPlayerPresentation view;
    private readonly IVideoPlayerControl video;
    private readonly PlatformAppSettingsController settings = new(PersistenceFactory.CreateNoPersistence(), static () => new());

    public MediaTests()
    {
        var keys = StandIn.For<IZorvOstrelService>((name, arguments) =>
            name == nameof(IZorvOstrelService.GetOstrelToken)
                ? ((string)arguments[0]!).Contains("127.0.0.1", StringComparison.Ordinal) ? Token : ""
                : null);
        var presentations = new PresentationFactory(new(), Rates, new SilentTexts(), defaultParent: Canvas.Rect);
        view = presentations.Create<VideoPlayerPresentation>(Canvas.Rect, new(), false);
        // The control works on the same settings object that the tests change later, and its
        // messages come back to this test, where Heard and LastMessage read them.
        video = new VideoPlayerControl(view, new(), this, keys, new(settings));
    }

    /// <summary>A video of two seconds.</summary>
    private static string Film()
    {
        var path = Path.Combine(Folders.Cache, "film.mkv");
        // Needs ffmpeg on the search path. The picture has 40 frames (two seconds at 20 per
        // second), with a tone of the same length. The file name is fixed, so -y lets a later call
        // replace the film without a question.
        using var maker = Process.Start("ffmpeg",
            ["-v", "error", "-y", "-f", "lavfi", "-i", "color=size=32x16:rate=20:duration=2", "-f", "lavfi", "-i", "sine=duration=2",
                "-c:v", "ffv1", "-c:a", "libvorbis", path]);
        // The path may not be handed out before ffmpeg has ended, or the player would open a
        // half-written film.
        maker.WaitForExit();
        return path;
    }

    /// <summary>
    /// Plays the film once in full, then shows it six more times on the same control and puts it
    /// away at a different moment each time.
    /// </summary>
    [Fact]
    public void A_film_plays_to_its_end_and_can_be_put_away_at_any_moment()
    {
        var film = Film();
        video.Show(new() { ContentPath = film, InStep = true });
        Assert.True(HandClock.AdvanceUntil(() => view.Player.IsPrepared));
        // Three seconds are more than the film's two, so both the start and the end must have been
        // reported.
        Wait(3);
        Assert.Equal("VideoPlaybackStartedEventArgument VideoPlaybackCompletedEventArgument", Heard());
        Assert.Equal(1, view.Overlay.Opacity);
        Assert.Empty(Rates.GetAllHighRefreshRatePresentations());

        // Zero stops the film in the same moment in which it is shown, 0.02 is shorter than one
        // frame of 0.05 seconds, 1.9 lies just before the end, and 2.1 is longer than the film.
        foreach (var moment in new[] { 0, 0.02, 0.3, 1, 1.9, 2.1 })
        {
            video.Show(new() { ContentPath = film, InStep = true });
            if (moment > 0) Wait(moment);
            // Read before Stop, because the tracking message must report the state at that moment.
            // The casts matter too: the message holds boxed values, and boxed numbers of different
            // types are never equal.
            var (watched, length) = ((float)view.Player.Time, (float)view.Player.Length);
            video.Stop();
            video.Hide();
            var told = Assert.IsType<TrackingCustomEventArgument>(LastMessage).Arguments;
            Assert.Equal((watched, length), (told[nameof(TrackingContext.WatchDuration)], told[nameof(TrackingContext.VideoLength)]));
            // Drops the messages of this showing. Whatever is heard in the next three seconds,
            // longer than the whole film, would then come from a film that went on after it was
            // put away.
            Heard();
            Wait(3);
            Assert.Equal(("", false, false), (Heard(), view.Player.IsPlaying, view.Object.Active));
            Assert.Empty(Rates.GetAllHighRefreshRatePresentations());
        }
    }

    /// <summary>
    /// A row gives the builder's locale, the track to be chosen and the tracks in the order of the
    /// file. The chosen track is the second in all four rows, so simply taking the first would
    /// fail. The last file has no Korean, and English wins over the German before it.
    /// </summary>
    [Theory]
    [InlineData("de-DE", "ger", "eng ger fre")] // many files use the older codes
    [InlineData("fr-FR", "fr", "en fr")]
    [InlineData("zh-CN", "zh-CN", "en-US zh-CN")]
    [InlineData("ko-KR", "en", "de en")]
    public void Subtitles_are_in_the_builders_language_or_else_in_English(string locale, string chosen, string tracks)
    {
        var words = Path.Combine(Folders.Cache, "words.srt");
        var (path, languages) = (Path.Combine(Folders.Cache, "subtitled.mkv"), tracks.Split(' '));
        // One cue covers the full two seconds, so the text is due whenever the player is asked.
        File.WriteAllText(words, "1\n00:00:00,000 --> 00:00:02,000\nHello\n");
        // Maps the same words once per language and tags each copy: "de en" gives stream 0 the tag
        // de and stream 1 the tag en. As the text is the same in all of them, the tag alone tells
        // which track was chosen. No sound is mapped, hence the hidden audio button expected
        // below.
        using (var maker = Process.Start("ffmpeg",
        [
            "-v", "error", "-y", "-f", "lavfi", "-i", "color=size=32x16:rate=20:duration=2", "-i", words, "-map", "0",
            .. languages.SelectMany(static (language, i) => new[] { "-map", "1", $"-metadata:s:s:{i}", $"language={language}" }),
            "-c:v", "ffv1", "-c:s", "srt", path,
        ])) maker.WaitForExit();
        video.SetSubtitlesVisible(true);
        video.Show(new() { ContentPath = path, Locale = locale, InStep = true });
        Assert.True(HandClock.AdvanceUntil(() => view.Player.Subtitle == "Hello"));
        // Leaves the view a moment to take over the text that the player already has.
        Wait(0.1);
        Assert.Equal((chosen, "Hello", true, false),
            (view.Player.TextTrack!.Language, view.Subtitle.Text, view.SubtitleButton.Object.Active, view.AudioButton.Object.Active));
    }

    [Fact]
    public void Each_film_begins_with_the_sound_and_subtitles_that_are_set_by_then()
    {
        // Both rounds use one control, so the second one proves that a setting changed between two
        // films is picked up. The state is read straight after Show, so no film has to open.
        foreach (var isOn in new[] { false, true })
        {
            settings.SetVideoAudioStatus(isOn);
            settings.SetVideoSubtitlesStatus(isOn);
            video.Show(new() { ContentPath = "none.mkv", InStep = true });
            Assert.Equal((!isOn, isOn ? Types.Icon.Subtitle : Types.Icon.SubtitleSlash),
                (view.Player.IsMuted, view.SubtitleButton.GetOptions().Icon));
        }
    }

    /// <summary>Else another picture would flash up while the film is opened.</summary>
    [Fact]
    public void A_film_of_a_set_begins_with_the_picture_that_has_stood_in_for_it()
    {
        var folder = Path.Combine(Folders.Packaged, "sets", "81304");
        var story = ContentJson.Read<EnrichmentDataModel>(File.ReadAllText(Path.Combine(folder, "81304.81304M.1.en-us.json")))!;
        // Takes the first video in the order of the story, whichever path it is on; First throws
        // if the story has none.
        var film = story.Paths.SelectMany(static path => path.Story).OfType<VideoMediaData>().First();
        using var cover = Texture.FromFile(File.ReadAllBytes(Path.Combine(folder, film.Cover)))!;
        Device.Choose(DeviceModel.Tablet, density: 2); // the only one that shows films in their full size
        video.Show(new() { ContentPath = film.Url, InStep = true });
        Assert.True(HandClock.AdvanceUntil(() => view.Film.Texture is not null));
        var begin = (Texture)view.Film.Texture!;
        Assert.Equal((cover.Width, cover.Height), (begin.Width, begin.Height));
        // Compares the green values pixel by pixel and allows a mean difference of up to 4, which
        // leaves room for lossy coding. Zip stops at the shorter list without a word, so the equal
        // sizes must be checked first.
        Assert.InRange(cover.Pixels().ToArray().Zip(begin.Pixels().ToArray(), static (one, other) => Math.Abs(one.G - other.G)).Average(),
            0, 4);
    }

    [Fact]
    public void A_cut_connection_leaves_the_cover_and_a_button_to_try_again()
    {
        // The server's callback captures isCut itself, not its value, so setting it to false
        // further down mends the connection for the next request.
        var (film, isCut) = (File.ReadAllBytes(Film()), true);
        using var server = new TestServer(context =>
        {
            // Promises the full length even when half of it follows, so the player can tell that
            // the film was cut and did not just end.
            context.Response.ContentLength64 = film.Length;
            context.Response.OutputStream.Write(film, 0, isCut ? film.Length / 2 : film.Length);
            if (isCut) context.Response.Abort();
            else context.Response.Close();
        });
        video.Show(new() { ContentPath = server.Address + "/film.mkv", Cover = new Texture(4, 4) });
        Assert.True(view.Spinner.Active);
        Assert.True(HandClock.AdvanceUntil(() => !view.Spinner.Active));
        Assert.Equal((true, true), (view.Cover.Object.Active, view.PlaybackButton.Object.Active));
        // The error is the sole message: a film that never got ready must not be reported as
        // started.
        Assert.Equal("VideoPlaybackErrorEventArgument", Heard());
        Assert.Empty(Rates.GetAllHighRefreshRatePresentations());

        isCut = false;
        // The button alone has to load the film again, without a second call of Show.
        view.PlaybackButton.Click();
        Assert.True(HandClock.AdvanceUntil(() => view.Player.IsPrepared));
        Assert.Equal((false, false), (view.Spinner.Active, view.Cover.Object.Active));
    }

    [Fact]
    public void The_access_key_goes_to_its_own_host_only()
    {
        // Requests may be answered on another thread than the test's, hence a queue that allows
        // this.
        var seen = new ConcurrentQueue<string>();
        // Declared before it is created because the callback reads its port. A request can come
        // only after the address is known, and by then the variable is set.
        TestServer? server = null;
        server = new(context =>
        {
            seen.Enqueue($"{context.Request.Url!.Host} {context.Request.Headers[OstrelConstants.OSTREL_HEADER_KEY]}");
            context.Response.StatusCode = (int)(context.Request.Url.Host == "localhost"
                ? HttpStatusCode.NotFound
                : HttpStatusCode.Redirect);
            context.Response.RedirectLocation = $"http://localhost:{server!.Port}/elsewhere";
            context.Response.Close();
        });
        using (server)
        {
            foreach (var address in new[] { server.Address, $"http://localhost:{server.Port}" })
            {
                video.Show(new() { ContentPath = address + "/film" });
                Assert.True(HandClock.AdvanceUntil(() => !view.Spinner.Active));
            }
        }
        // The first film causes two requests, its own with the token and the redirected one
        // without; the second film asks localhost directly and gets no token either.
        Assert.Equal(["127.0.0.1 " + Token, "localhost ", "localhost "], seen);
    }

    /// <summary>
    /// The rows try an absolute path, a climb out of the folder, a file address, ffmpeg's way of
    /// joining files, and a foreign web host. Source is checked besides the error, so a refused
    /// path must not have reached the player.
    /// </summary>
    [Theory]
    [InlineData("/etc/hostname")]
    [InlineData("../../film.mkv")]
    [InlineData("file:///etc/hostname")]
    [InlineData("concat:a|b")]
    [InlineData("http://example.invalid/film.mkv")]
    public void A_story_opens_no_files_of_others(string path)
    {
        video.Show(new() { ContentPath = path });
        Assert.True(HandClock.AdvanceUntil(() => !view.Spinner.Active));
        Assert.Equal(("", "VideoPlaybackErrorEventArgument"), (view.Player.Source, Heard()));
    }

    [Fact]
    public void A_picture_is_enlarged_where_it_is_tapped_and_never_leaves_the_edge()
    {
        var image = Children.Create<IImagePlayerControl>(new(), Canvas.Rect);
        // Inactive objects are included because the view may still be hidden before Show.
        var shown = Scenes.FindAny<ImagePlayerPresentation>(Inactive.Include)!;
        image.Show(new(null, Content: new Texture(16, 10)));
        Wait(0.1);
        // The upper right corner of the screen in world coordinates, against which the picture's
        // own corner is measured.
        var at = Canvas.Rect.PointToWorld(new(Canvas.Rect.Max, 0));
        DoubleTap();
        Wait(1.1);
        Assert.Equal(10, shown.Zoom, 3);
        var corner = shown.Image.Rect.PointToWorld(new(shown.Image.Rect.Max, 0));
        // If the picture's right edge lay further left than the screen's, a gap would show beside
        // it. One unit is allowed for rounding.
        Assert.True(corner.X >= at.X - 1, $"{corner} {at}");
        DoubleTap();
        Wait(1.1);
        Assert.Equal((1, default), (shown.Zoom, shown.Image.Rect.Position2));

        // The next picture opens without the zoom of the last one.
        DoubleTap();
        // Half a second is less than the 1.1 that the other zooms get to finish, so the picture is
        // put away early.
        Wait(0.5);
        image.Hide();
        image.Show(new(null, Content: new Texture(16, 10)));
        Wait(1);
        Assert.Equal(1, shown.Zoom);
        Assert.Empty(Rates.GetAllHighRefreshRatePresentations());

        void DoubleTap()
        {
            // The pause keeps these two taps apart from earlier ones, which could otherwise pair
            // up with them.
            Wait(1);
            Hand.Tap(Canvas.Rect);
            Hand.Tap(Canvas.Rect);
        }
    }

    [Fact]
    public void An_enlarged_picture_can_be_moved_to_its_own_edge_also_where_it_is_higher_than_the_screen()
    {
        var image = Children.Create<IImagePlayerControl>(new(), Canvas.Rect);
        var shown = Scenes.FindAny<ImagePlayerPresentation>(Inactive.Include)!;
        image.Show(new(null, Content: new Texture(10, 10)));
        Wait(0.1);
        Hand.Tap(Canvas.Rect);
        Hand.Tap(Canvas.Rect);
        Wait(1.1);
        var screen = Canvas.Rect.PointToWorld(new(Canvas.Rect.Max, 0));
        // Thirty drags of 600 pixels make 18,000, far more than needed, so the picture must stop
        // by itself with its upper edge at the screen's. The check below fails if it halts too
        // early as well as if it goes too far.
        for (var drags = 0; drags < 30; drags++) Hand.Drag(new(600, 700), new(600, 100));
        Wait(1);
        Assert.Equal(screen.Y, shown.Image.Rect.PointToWorld(new(shown.Image.Rect.Max, 0)).Y, 1f);
    }

    [Fact]
    public void An_enlarged_picture_stays_below_the_fingers()
    {
        var image = Children.Create<IImagePlayerControl>(new(), Canvas.Rect);
        var shown = Scenes.FindAny<ImagePlayerPresentation>(Inactive.Include)!;
        image.Show(new(null, Content: new Texture(16, 10)));
        Wait(0.1);
        Vector2 left = new(500, 400), right = new(700, 400);
        // Remembers which points of the picture, in its own coordinates, lie below the two fingers
        // at the start.
        var (first, second) = (At(left), At(right));
        Hand.Press(left, 0);
        Hand.Press(right, 1);
        // The fingers begin 200 pixels apart. After 50 steps they are at 250 and 900, so 650
        // apart, and 650 / 200 gives a zoom of about 3.25.
        for (var step = 0; step < 50; step++)
        {
            Hand.Move(left -= new Vector2(5, 0), 0);
            Hand.Move(right += new Vector2(4, 0), 1);
            Wait(HandClock.FrameTime);
        }
        Assert.InRange(shown.Zoom, 3, 3.5f);
        // The distance is in the picture's own units; multiplied by the zoom it becomes the
        // distance as seen on the screen.
        Assert.InRange(Vector2.Distance(first, At(left)) * shown.Zoom, 0, 20);
        Assert.InRange(Vector2.Distance(second, At(right)) * shown.Zoom, 0, 20);
        // Both fingers must be up before the drag with one finger begins, or it would still count
        // as part of the pinch.
        Hand.Release(left, 0);
        Hand.Release(right, 1);
        Wait(0.1);

        var below = At(new(600, 300));
        Hand.Drag(new(600, 300), new(700, 350));
        Assert.InRange(Vector2.Distance(below, At(new(700, 350))) * shown.Zoom, 0, 12);

        // The pattern always matches and merely names the point within the expression; the default
        // is never used.
        Vector2 At(Vector2 pixel) => shown.Image.Rect.PointToLocal(new(pixel, 0)) is var point ? new(point.X, point.Y) : default;
    }

    [Fact]
    public void Each_button_opens_its_card_and_all_pictures_are_freed()
    {
        var around = Children.Create<IAugmentationsControl>(new(), Canvas.Rect);
        var shown = Scenes.FindAny<AugmentationsPresentation>(Inactive.Include)!;
        // Puts the picture into the disk cache under the address that the buttons name, so no
        // download is needed.
        DataDiskCache.Instance.SaveTexture("card", new Texture(4, 4).ToPng());
        StoryItemPopupButton Button(string text) =>
            new() { Headline = new() { Text = text }, BackgroundImageReference = new() { Url = "card" } };
        around.Show([new StoryItemAugmentationPopup { CenterTriggerButton = Button("first"), RightTriggerButton = Button("second") }]);
        // Of the four buttons, the third belongs to the centre and the fourth to the right, which
        // is why indices 2 and 3 are clicked.
        Assert.Equal([false, false, true, true], shown.Buttons.Select(button => button.Object.Active));
        shown.Buttons[2].Click();
        var first = shown.PopupPicture.Texture!;
        shown.Buttons[3].Click();
        var second = shown.PopupPicture.Texture!;
        // Opening the second card must free the picture of the first, while its own is still in
        // use.
        Assert.Equal(("second", true, false), (shown.PopupHeadline.Text, first.IsGone, second.IsGone));
        around.Hide();
        Assert.Equal((true, false), (second.IsGone, shown.Popup.Active));
        around.Show([new StoryItemAugmentationPopup { CenterTriggerButton = Button("first") }]);
        shown.Buttons[2].Click();
        // Escape closes the card but leaves the buttons, so it can be opened again; Hide takes
        // away both.
        Hand.Strike((int)Key.Escape);
        Assert.Equal((false, true), (shown.Popup.Active, shown.Buttons[2].Object.Active));
        around.Hide();
        around.Show([new StoryItemAugmentationHeadline { Text = new() { Text = "Hello" } }]);
        Assert.Equal((true, false), (shown.Headline.Active, shown.Buttons.Any(button => button.Object.Active)));
    }
}
