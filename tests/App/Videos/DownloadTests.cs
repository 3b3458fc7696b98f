using App.AccountService;
using App.Atlases;
using App.Data;
using App.Tests.UI.Navigation;
using App.UI.Navigation;
using App.UI.Navigation.Screens;
using App.UI.Popups;
using App.Utility;
using App.Videos;
using Engine.Devices;
using Engine.Injection;
using Engine.Layout;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;

namespace App.Tests.Videos;

public sealed class DownloadTests : IDisposable
{
    private const string Pond = "trainingvideos/81201_pond";

    private readonly Frame frame;
    private readonly VideoServer server = new();
    private readonly IDownloadManagementSystem downloads;
    private readonly List<string> events = [];

    public DownloadTests()
    {
        frame = new Frame().PutUsual();
        frame.Open(more: [new VideoServerInstaller(server.Address), new AtlasManagementSystemInstaller(),
            new DownloadManagementSystemInstaller(), new DelayedInvocationInstaller()]);
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.TrainingGroup);
        downloads = Services.Current!.Get<IDownloadManagementSystem>();
        downloads.OnDownloadStarted += name => events.Add("started " + name);
        downloads.OnDownloadEnded += ended => events.Add($"ended {ended.FileName} {ended.Reason}");
        downloads.OnDownloadRemoved += name => events.Add("removed " + name);
        downloads.OnVideoCollectionRemoved += () => events.Add("collection removed");
        NetworkReachabilityOverride.HasConnectionOverride = true;
    }

    public void Dispose()
    {
        NetworkReachabilityOverride.HasConnectionOverride = NetworkReachabilityOverride.IsMobileConnectionOverride = null;
        server.Dispose();
        frame.Dispose();
    }

    private ScreenParameterPopup Popup => Assert.IsType<ScreenParameterPopup>(frame.Model.CurrentParameters);
    private string[] Texts => [.. Popup.PopupContentData.OfType<PopupFreeTextBodyData>().Select(text => text.FreeText!)];

    /// <summary>Requests these videos and confirms the popup.</summary>
    private void Load(params string[] names)
    {
        downloads.DownloadVideoCollectionWithPopup(names, "81201", UiScreenType.TrainingGroup, null, onlyCollection: true).Unawaited();
        WaitForPopup();
        Press(0);
    }

    private void WaitForPopup() =>
        Assert.True(HandClock.AdvanceUntil(() => frame.Model.IsPopupActive() && !frame.Model.IsInTransition(), 10));

    /// <summary>Returns to the page and runs the button's action, as the popup does.</summary>
    private void Press(int button)
    {
        var action = Popup.ButtonsData[button].Action;
        frame.Go(UiScreenType.TrainingGroup, TransitionConfigType.PopupOut, TransitionConfigType.None);
        action?.Invoke();
    }

    private void Until(Func<bool> condition) => Assert.True(HandClock.AdvanceUntil(condition, 30));

    [Fact]
    public void A_video_is_downloaded_after_a_popup_with_its_size_and_then_counted()
    {
        var progress = new List<float>();
        downloads.OnDownloadProgress += (_, part) => progress.Add(part);
        downloads.OnDownloadProgress += (_, _) => throw new InvalidOperationException("a listener that fails");
        downloads.DownloadVideoCollectionWithPopup([Pond], "81201", UiScreenType.TrainingGroup, () => events.Add("confirmed"),
            onlyCollection: false).Unawaited();
        WaitForPopup();
        Assert.Equal("Videos: 1 (1.25 MB)", Assert.Single(Texts));
        Press(0);
        Until(() => downloads.IsDownloaded(Pond));
        Assert.Equal([$"started {Pond}", "confirmed", $"ended {Pond} Success"], events);
        Assert.Equal(1, progress[^1]);
        Assert.Equal(VideoServer.Size, new FileInfo(downloads.GetVideoPath(Pond)).Length);
        Assert.Equal((1, 1.25, 1.25, 0),
            (downloads.TotalVideoCount(), downloads.TotalVideosMegaBytes(), downloads.TotalVideosMegaBytes([Pond]),
                downloads.TotalVideosMegaBytes(["trainingvideos/other"])));

        downloads.RemoveVideoCollection([Pond]);
        Assert.Equal([$"removed {Pond}", "collection removed"], events[3..]);
        Assert.Equal("", downloads.GetVideoPath(Pond));
        downloads.GetDownloadSize("81201", events.Add); // the size is known by now
        Assert.Equal("1.25", events[^1]);
        Assert.All(LoggedErrors.Take(), static error => Assert.Contains("a listener that fails", error.Text));
    }

    /// <summary>The size is known late, and the question does not name the set.</summary>
    [Fact]
    public void The_question_about_one_sets_videos_does_not_appear_on_another_sets_page()
    {
        downloads.DownloadVideoCollectionWithPopup([Pond], "81201", UiScreenType.TrainingGroup, null, onlyCollection: true).Unawaited();
        frame.Go(UiScreenType.FieldUi);
        frame.Go(UiScreenType.TrainingGroup, parameters: new ScreenParameterTrainingGroup { ContentId = new ContentIdDeepLink("81202", null) });
        HandClock.Advance(10);
        Assert.False(frame.Model.IsPopupActive());
    }

    [Fact]
    public void Failed_downloads_leave_nothing_behind()
    {
        Load("trainingvideos/cut", "trainingvideos/missing");
        Until(() => events.Count == 6);
        Assert.Contains("ended trainingvideos/cut ConnectionError", events);
        Assert.Contains("ended trainingvideos/missing ConnectionError", events);
        Assert.Equal(0, downloads.TotalVideosMegaBytes());

        // A file in place of the folder makes every write fail.
        var folder = Path.Combine(Folders.Data, "trainingvideos");
        Directory.Delete(folder, recursive: true);
        File.WriteAllText(folder, "");
        events.Clear();
        Load(Pond);
        Until(() => events.Count == 3);
        Assert.Equal($"ended {Pond} LowStorage", events[1]);
    }

    [Fact]
    public void A_corrected_video_replaces_the_old_one_once_that_has_been_watched()
    {
        Load(Pond);
        Until(() => downloads.IsDownloaded(Pond));
        downloads.RenewVideo(Pond).Unawaited();
        HandClock.Advance(2);
        Assert.DoesNotContain("GET", server.Seen[^1]); // nothing has changed

        server.Correction = 20_000;
        downloads.RenewVideo(Pond).Unawaited();
        Until(() => downloads.TotalVideosMegaBytes() == 1.27);
        Until(() => downloads.IsDownloaded(Pond));
    }

    /// <summary>Nobody has asked for the newer one.</summary>
    [Theory]
    [InlineData("trainingvideos/slow")]
    [InlineData("trainingvideos/cut")]
    public void An_older_video_stays_while_it_is_renewed_and_nobody_hears_of_a_failure(string name)
    {
        File.WriteAllText(Path.Combine(Folders.Data, name + ".webm"), "an older film");
        var renewal = downloads.RenewVideo(name);
        Until(() => server.Seen.Contains($"GET /{name}.webm"));
        Assert.Equal((true, false), (downloads.IsDownloaded(name), downloads.IsInActiveDownloads(name)));
        server.GoOn();
        Until(() => renewal.IsCompleted);
        Assert.True(downloads.IsDownloaded(name));
        Assert.Empty(events);
    }

    [Fact]
    public void An_unplayable_download_is_deleted_and_the_video_is_streamed_instead()
    {
        Load(Pond);
        Until(() => downloads.IsDownloaded(Pond));
        Templates.Copy<VideoPlayerUtility>(Canvas.New("in front", order: 5).Object).PlayVideo(Pond, 1, loops: false);
        Until(() => server.Seen.Count(static text => text.StartsWith("GET", StringComparison.Ordinal)) == 2);
        Assert.False(downloads.IsDownloaded(Pond));
    }

    [Theory]
    [InlineData(false, 31)]
    [InlineData(true, 1)]
    public void A_download_that_receives_no_more_data_fails(bool isNetworkGone, double seconds)
    {
        Load("trainingvideos/slow");
        Until(() => server.Seen.Contains("GET /trainingvideos/slow.webm"));
        Device.HasNetwork = !isNetworkGone;
        HandClock.Advance(seconds);
        Assert.Contains("ended trainingvideos/slow ConnectionError", events);
        Assert.Equal(0, downloads.TotalVideosMegaBytes());
    }

    [Fact]
    public void A_video_is_downloaded_once_and_removing_it_stops_only_its_own_download()
    {
        const string one = "trainingvideos/slow1", ten = "trainingvideos/slow10";
        Load(one, ten, one);
        Until(() => server.Seen.Count(text => text.StartsWith("GET", StringComparison.Ordinal)) == 2);
        Assert.True(downloads.IsInActiveDownloads(ten));
        Assert.False(downloads.IsDownloaded(ten));

        downloads.RemoveVideoCollection([one]);
        Assert.False(downloads.IsInActiveDownloads(one));
        Load(one); // is requested again at once
        server.GoOn();
        Until(() => downloads.GetDownloadedCount([one, ten]) == 2);
        Assert.Equal(2, events.Count(text => text.StartsWith("ended", StringComparison.Ordinal)));

        downloads.DeleteAllVideos();
        Assert.Equal(0, downloads.TotalVideoCount());
        Load(ten);
        Until(() => downloads.IsDownloaded(ten));
    }

    [Fact]
    public void Without_a_connection_the_child_can_go_on_and_mobile_data_need_confirmation()
    {
        NetworkReachabilityOverride.HasConnectionOverride = false;
        downloads.DownloadVideoCollection("81201", () => events.Add("on")).Unawaited();
        downloads.DownloadVideoCollection("81201", () => events.Add("on")).Unawaited(); // a second tap
        downloads.DownloadVideoCollection("81301", () => events.Add("another")).Unawaited(); // is told as well
        WaitForPopup();
        HandClock.Advance(0.5);
        Assert.Equal(PopupIcon.PopupIconType.NoInternetGray, Popup.PopupIconType);
        Press(0);
        HandClock.Advance(2);
        Assert.False(frame.Model.IsPopupActive());
        Assert.Equal(["on"], events);
        downloads.DownloadVideoCollection("81201", () => events.Add("by the back key")).Unawaited();
        WaitForPopup();
        var back = Popup.BackBehaviour;
        Press(0);
        back.Action!(); // also called after the button
        Assert.Equal((false, "on, by the back key"), (back.ReplacesReturn, string.Join(", ", events)));

        (NetworkReachabilityOverride.HasConnectionOverride, NetworkReachabilityOverride.IsMobileConnectionOverride) = (true, true);
        downloads.DownloadVideoCollection("81201", () => events.Add("later")).Unawaited();
        WaitForPopup();
        Assert.Contains("1.25", Assert.Single(Texts));
        back = Popup.BackBehaviour;
        Press(1);
        back.Action!(); // the back key leads where the button does, and the button calls it, too
        Assert.Single(events, "later");
        Assert.DoesNotContain(server.Seen, text => text.StartsWith("GET", StringComparison.Ordinal));
    }

    [Fact]
    public void Videos_of_two_sets_are_downloaded_even_if_both_wait_for_an_answer()
    {
        NetworkReachabilityOverride.IsMobileConnectionOverride = true;
        string[] sets = ["81201", "81301"];
        foreach (var set in sets) downloads.DownloadVideoCollection(set, null).Unawaited();
        foreach (var _ in sets)
        {
            WaitForPopup();
            var download = Popup.ButtonsData[0].Action!;
            Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.TrainingGroup, TransitionConfigType.PopupOut,
                TransitionConfigType.None));
            download();
        }
        Until(() => sets.All(set => downloads.VideoCollection(set) is { Count: > 0 } videos && videos.All(downloads.IsDownloaded)));
    }

    [Theory]
    [InlineData("trainingvideos/missing", "?")]
    [InlineData("trainingvideos/Set1_Intro", "1.25")]
    public void Sizes_come_from_the_server(string name, string size)
    {
        downloads.GetDownloadSize(new VideoContentData("81201", ["trainingvideos/a", name]), events.Add);
        Until(() => events.Count > 0);
        Assert.Equal(size == "?" ? "?" : "2.5", Assert.Single(events));
        Assert.Contains("HEAD /" + name.ToLowerInvariant() + ".webm", server.Seen);
    }

    [Theory]
    [InlineData("../userstate")]
    [InlineData("/etc/passwd")]
    [InlineData("trainingvideos/../../settings")]
    public void Names_that_lead_out_of_the_video_folder_are_ignored(string name)
    {
        Load(name);
        HandClock.Advance(1);
        downloads.RemoveVideoCollection([name]);
        Assert.Equal(["collection removed"], events);
        Assert.Equal("", downloads.GetVideoPath(name));
    }
}
