using App.Audio;
using App.Data;
using App.Data.UserData;
using App.Tests.UI.Navigation;
using App.UI.Buttons;
using App.UI.Navigation;
using App.UI.Popups;
using App.UI.Popups.Content;
using Engine.Content;
using Engine.Controls;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Pictures;
using Engine.Time;

namespace App.Tests.UI.Popups;

public sealed class PopupTests : IDisposable
{
    private readonly Frame frame = new(UiScreenType.Popup);
    private readonly Downloads downloads = new();

    public PopupTests()
    {
        frame.PutUsual();
        Services.Open(new DownloadsInstaller(downloads));
        frame.Open();
        Assert.True(HandClock.AdvanceUntil(() => frame.View.LoadingComplete && !frame.Model.IsInTransition()));
        frame.Go(UiScreenType.FieldUi);
    }

    public void Dispose() => frame.Dispose();

    private NavigationScreenPopup Popup => (NavigationScreenPopup)frame.View.GetScreenFromType(UiScreenType.Popup);
    private string Contents => string.Join(' ', Names(Popup.PopupContentManager.ScrollableContent)) + " | "
        + string.Join(' ', Names(Popup.PopupContentManager.RationaleContainer));
    private Button[] Buttons => [.. Popup.PopupButtonManager.ButtonContainer.AllBelow<Button>()];

    private static IEnumerable<SceneObject> In(SceneObject container) =>
        Enumerable.Range(0, container.ChildCount).Select(i => container.Children[i]);
    private static IEnumerable<string> Names(SceneObject container) =>
        In(container).Select(child => child.FindBelow<Label>()?.Text is { Length: > 0 } text ? $"{child.Name}:{text}" : child.Name);

    private static ButtonData Button(string term, Action? action = null, bool goesBack = true) =>
        new() { TextTerm = term, Action = action, ShouldExecuteBackAction = goesBack };

    private void Open(IPopupContentData[] content, ButtonData[] buttons, (Action?, bool) back = default)
    {
        frame.Go(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
            new ScreenParameterPopup(UiScreenType.FieldUi, PopupIcon.PopupIconType.Star, content, buttons, back, false, null));
    }

    private void Close() => frame.Go(UiScreenType.FieldUi, TransitionConfigType.PopupOut, TransitionConfigType.None);

    [Fact]
    public void A_popup_shows_its_contents_in_order_and_nothing_of_the_previous_popup()
    {
        var sprite = Packaged.Load<Sprite>("figures/pelto")!;
        var embedded = SceneObject.NewUi("Own");
        embedded.Rect.ExtraSize = new(120, 40);
        embedded.Active = false;
        using var log = new HeardLog();
        Open(
            [
                new PopupDoNotShowAgainData(), new PopupImageData(sprite, 90, 60, 80), new PopupHeaderData(""),
                new PopupBodyData("MOSK_UI/Done"), new Unknown(),
                new PopupRationaleData(null), new PopupFreeTextBodyData("<b>Mika"), new PopupEmbeddedViewData(embedded),
                new PopupRationaleData("MOSK_UI/Cancel"), new PopupHeaderData("MOSK_UI/Ok"),
            ], [Button("MOSK_UI/Switch Yes"), Button("MOSK_UI/Switch No")]);

        Assert.Equal("Content Body:Done Body:<b>Mika Content Header:OK | DoNotShowAgain:Don’t show this again Rationale:Cancel", Contents);
        Assert.Contains("[SetContent] PopupContent of type: Unknown is not supported.", log.Texts);
        Assert.Equal(["BtnMOSK_UI/SwitchYes", "BtnMOSK_UI/SwitchNo"],
            In(Popup.PopupButtonManager.ButtonContainer).Select(child => child.Name));
        Assert.True(Buttons[0].Rect.Position.X > Buttons[1].Rect.Position.X); // the main button is on the right
        var copy = Popup.PopupContentManager.ScrollableContent.AllBelow<PopupContentView>()[1].Object.Children[0];
        Assert.Equal((120, 40, 40), (copy.Rect.Width, copy.Rect.Height, copy.Parent!.Rect.Height));
        Assert.True(copy.Active && !embedded.Active);

        Close();
        Open([], [Button("MOSK_UI/Ok")]);
        Assert.Equal(" | ", Contents);
        Assert.Single(Buttons);
    }

    private sealed class Unknown : IPopupContentData;

    [Theory]
    [InlineData(false, false, "button, home")]
    [InlineData(true, false, "button, home, back")]
    [InlineData(true, true, "button, back")]
    [InlineData(false, true, "button")]
    public void Buttons_that_go_back_and_the_back_key_do_what_the_caller_asked(bool hasAction, bool replaces, string expected)
    {
        var calls = new List<string>();
        using var leaving = NavigationEventBus.OnScreenChanging.Subscribe(type =>
        {
            if (type == UiScreenType.FieldUi) calls.Add("home");
        });
        foreach (var byKey in new[] { false, true })
        {
            Open([], [Button("MOSK_UI/Ok", () => calls.Add("button"))], (hasAction ? () => calls.Add("back") : null, replaces));
            calls.Clear();
            if (byKey) Hand.Strike((int)Key.Escape);
            else Hand.Tap(Buttons[0].Rect);
            frame.Settle();
            Assert.Equal(byKey ? expected.Replace("button, ", "").Replace("button", "") : expected, string.Join(", ", calls));
            Assert.Equal(!expected.Contains("home"), frame.Model.IsPopupActive());
            if (frame.Model.IsPopupActive()) Close();
        }
    }

    [Fact]
    public void A_tap_during_the_opening_either_acts_and_closes_or_does_nothing()
    {
        for (var frames = 1; frames < 25; frames++)
        {
            var taps = 0;
            var parameters = new ScreenParameterPopup(UiScreenType.FieldUi, PopupIcon.PopupIconType.Star, [],
                [Button("MOSK_UI/Ok", () => taps++)]);
            Assert.True(frame.Controller.RequestChangeScreen(UiScreenType.Popup, TransitionConfigType.None, TransitionConfigType.PopupIn,
                parameters));
            HandClock.Advance(frames * HandClock.FrameTime);
            if (Buttons is [var button]) Hand.Tap(button.Rect);
            frame.Settle();
            Assert.Equal((frames, taps == 0), (frames, frame.Model.IsPopupActive()));
            if (frame.Model.IsPopupActive()) Close();
        }
    }

    [Theory]
    [InlineData(3, 560, false)] // as wide as two buttons
    [InlineData(85, 0, false)] // wider, so that nothing scrolls
    [InlineData(400, 720, true)]
    public void A_popup_grows_with_its_text_and_then_scrolls(int words, float expectedWidth, bool scrolls)
    {
        Open([new PopupHeaderData("MOSK_UI/Done"), new PopupFreeTextBodyData(string.Join(' ', Enumerable.Repeat("building", words)))],
            [Button("MOSK_UI/Ok"), Button("MOSK_UI/Cancel")]);
        var size = Popup.PopupSizeManager;
        var (panel, view) = (size.MainLayoutGroup.Rect, Popup.ScrollRect);
        if (expectedWidth > 0) Assert.Equal(expectedWidth, panel.Width);
        else Assert.InRange(panel.Width, 562, 718);
        Assert.Equal(scrolls, view.Hidden.Y > 1);
        Assert.Equal(1, view.Position.Y);
        if (scrolls) Assert.Equal(size.MaxHeight, panel.Height);
        else Assert.InRange(panel.Height, 200, size.MaxHeight);
        // The contents and the buttons are both on the panel, one below the other.
        var (content, buttons) = (view.Rect, size.ButtonsContainer);
        Assert.InRange(content.LocalPosition.Y + content.Min.Y - (buttons.LocalPosition.Y + buttons.Max.Y), 23, 26);
        Assert.InRange(buttons.LocalPosition.Y + buttons.Min.Y - panel.Min.Y, 32, 40);
    }

    [Fact]
    public void Declining_sounds_different_from_going_on()
    {
        var heard = new List<string>();
        using var confirming = FeedbackEventBus.ConfirmButtonPressed.Subscribe(_ => heard.Add("confirm"));
        using var dismissing = FeedbackEventBus.DismissButtonPressed.Subscribe(_ => heard.Add("dismiss"));
        Open([],
            [
                Button("MOSK_UI/Ok", goesBack: false),
                new() { TextTerm = "MOSK_UI/Cancel", StyleType = ButtonStyle.ButtonStyleType.Secondary },
            ]);
        foreach (var button in Buttons) Hand.Tap(button.Rect);
        Assert.Equal(["confirm", "dismiss"], heard);
    }

    [Fact]
    public void Ticked_boxes_are_written_to_the_callers_data()
    {
        var (again, videos) = (new PopupDoNotShowAgainData(), new PopupDownloadVideosData { SKU = "81201" });
        var data = Services.Current!.Get<IDataManager>();
        Open([again, videos], [Button("MOSK_UI/Ok")]);
        Assert.False(data.GetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically)); // off as soon as the box is shown

        var rows = Popup.PopupContentManager.RationaleContainer;
        Hand.Tap(rows.Child("DoNotShowAgain")!.Rect);
        Hand.Tap(rows.Child("DownloadVideos")!.Rect);
        Assert.Equal((false, false), (again.DoNotShow, videos.DownloadVideos));
        Assert.True(data.GetYesNoUserSetting(YesNoUserSettings.ShowQrHelpAutomatically));

        var stats = rows.Child("DownloadVideos/Stats")!;
        Assert.False(stats.Active);
        downloads.Answer!("12.5");
        Assert.Equal("Videos: 2 (12.5 MB)", stats.Get<Label>()!.Text);

        Close();
        Open([], [Button("MOSK_UI/Ok")]);
        downloads.Answer!("13"); // the popup that asked for the size is closed
        Assert.Equal("Videos: 2 (12.5 MB)", stats.Get<Label>()!.Text);
    }

    private sealed class DownloadsInstaller(Downloads downloads) : Installer
    {
        public override void InstallBindings() => Bind<Downloads>().ToInterfaces().From(downloads);
    }

    private sealed class Downloads : IVideoSizes
    {
        public Action<string>? Answer;
        public void GetDownloadSize(string sku, Action<string> callback) => Answer = callback;
        public IReadOnlyList<string> VideoCollection(string sku) => ["one", "two"];
    }
}
