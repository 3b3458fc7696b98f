using Engine;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;
using Foundation.Logging;
using ModelToolkit.Assets;
using ModelToolkit.Testing;

namespace ModelToolkit.Tests.Testing;

public sealed class TestSceneTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly SceneObject screen = Canvas.New("Screen").Object;
    private readonly List<string> heard = [];

    public void Dispose() => run.Dispose();

    private sealed class Popups : PopupGUIBase
    {
        public override void LocalizePanels(string rootLanguagePath) { }
    }

    [Fact]
    public void One_panel_is_shown_at_a_time_and_its_action_runs_when_it_has_left()
    {
        var dim = screen.Put<Shape>("ScreenDim", static shape => shape.Tint = Color.Black.WithOpacity(0));
        var panel = screen.Put<Shape>("Note").Object;
        panel.Rect.AnchorLow = panel.Rect.AnchorHigh = default;
        (panel.Rect.ExtraSize, panel.Rect.Position2) = (new(400, 200), new(500, -100));
        new SceneObject("PanelTopBounds", panel).Rect.Pin(new(0.5f, 1), default, default);
        var group = screen.Add<UiGroup>(static group => group.CatchesTouches = false);
        var popups = screen.Add<Popups>(made => (made.AllPopupPanels, made.PopupsCanvasGroup, made.PopupSleepTime) = ([panel], group, 60));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Throws<MissingMemberException>(() => popups.ShowPopUpPanel("None"));
        Assert.False(popups.DiscardPopup());

        popups.ShowPopUpPanel("Note", interfaceLockHandler: () => heard.Add("locked"), first: () => heard.Add("first"));
        popups.ShowPopUpPanel("Note", ignoreSleepTimer: true, () => heard.Add("busy"));
        HandClock.Advance(1);
        Assert.Equal((100, true, 0.5f), (panel.Place.Position.Y, group.CatchesTouches, dim.Tint.A));
        popups.InputLocked = true;
        Assert.False(popups.DiscardPopup());
        popups.InputLocked = false;
        Assert.True(popups.DiscardPopup());
        popups.SecondActionHandler(closesPopup: true); // the panel is leaving already
        Assert.Equal(["busy"], heard);
        HandClock.Advance(1);
        Assert.Equal((-100, false, 0), (panel.Place.Position.Y, group.CatchesTouches, dim.Tint.A));

        popups.ShowPopUpPanel("Note", interfaceLockHandler: () => heard.Add("asleep"));
        HandClock.Advance(60);
        popups.ShowPopUpPanel("Note", interfaceLockHandler: () => heard.Add("asleep"));
        Assert.Equal(["busy", "first", "asleep"], heard);
        Assert.True(popups.DiscardPopup());
    }

    [Fact]
    public void The_log_keeps_the_newest_lines_and_those_that_stay()
    {
        var scroll = screen.PutScrollView("Lines");
        scroll.Rect.Fill();
        var panel = screen.Put<Column>("Panel").Object;
        panel.Active = false;
        var view = screen.Add<DebugUI>(made => (made.ScrollRect, made.PermanentPanel) = (scroll, panel));
        ZEKOLogger.SetIGameConsoleController(view);
        for (var i = 0; i < 151; i++) ZEKOLogger.LogWarning("tests", $"{i}");
        HandClock.Advance(HandClock.FrameTime);
        var lines = scroll.Content!.AllBelow<Label>();
        Assert.Equal((150, "1", "150", new Color(1, 0, 1)), (lines.Count, lines[0].Text, lines[^1].Text, lines[0].Tint));
        Assert.Equal(0, scroll.Position.Y, 0.01);

        foreach (var (text, index) in new[] { ("a", 0), ("b", -1), ("c", 0), ("d", 7) }) view.SetPermaPanelItem(text, index);
        Assert.Equal(["c", "b", "d"], panel.AllBelow<Label>().Select(static label => label.Text));
        view.ClearLogs();
        Assert.Equal(0, scroll.Content!.ChildCount);
    }

    [Fact]
    public void A_test_scene_has_one_root_which_hands_in_answers_of_the_driver()
    {
        var (first, second) = (new SceneObject("First").Add<Tester>(), new SceneObject("Second").Add<Tester>());
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((false, true), (first.IsGone, second.IsGone));

        var listener = new Listener();
        RESTHelper.SetRequestListener(listener);
        var asset = new JsonAsset(new() { FullUrl = "http://127.0.0.1/a", AddAuthentication = true });
        RESTHelper.WrapSendRESTRequest("http://127.0.0.1/a", null, asset);
        asset.EntityStatus = EntityStatus.Progress;
        first.OnFinishRESTRequest(listener.Guid, "Complete", "{}");
        Assert.Equal((EntityStatus.Complete, "{}"), (asset.EntityStatus, asset.Text));
    }

    private sealed class Listener : IRESTRequestListener
    {
        public string Guid { get; private set; } = "";
        public void SendRESTRequest(string guid, string url, string requestType, string? postData) => Guid = guid;
    }
}
