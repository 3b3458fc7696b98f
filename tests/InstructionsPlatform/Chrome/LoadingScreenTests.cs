/*
 * Checks the loading screen's progress bricks, back button and flying picture, and the row of
 * buttons at the top. The constructor creates the pop-up manager first, because the loading screen
 * is sorted relative to it. The tests feed progress through two sources, move the clock with Wait
 * and read the result from the presentation on the canvas or from the diary of sounds and
 * messages.
 */
using System.Numerics;
using DesignSystem.Tokens;
using Engine.Input;
using Engine.Maths;
using Engine.Pictures;
using Foundation.Events;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Chrome.TopPanel;

namespace InstructionsPlatform.Tests.Chrome;

public sealed class LoadingScreenTests : ChromeTest
{
    private readonly IPopupManagerControl popups;
    private readonly ILoadingScreenControl loading;
    private readonly SubscribableProgress<float> first = new(), second = new();

    public LoadingScreenTests()
    {
        popups = Children.Create<IPopupManagerControl, CreatePopupManagerOptions>(new(), null, Canvas.Rect);
        // Placed below the pop-ups, so that a pop-up can cover the loading screen and take its
        // taps.
        loading = Children.Create<ILoadingScreenControl>(new()
        {
            Insert = SortOrderArgument.InsertType.Bellow,
            Target = popups.GetUIPresentationSortOrder(),
        }, Canvas.Rect);
        // Black is the colour of a filled brick, and Full counts by it. Other colours here would
        // break the count.
        loading.SetLoadingBarColors(Color.Black, Color.White);
    }

    private LoadingScreenPresentation Screen => Canvas.Object.FindBelow<LoadingScreenPresentation>()!;

    /// <summary>The number of filled bricks, without the last one, which blinks if no other follows soon.</summary>
    private int Full => Screen.Bricks.Count(brick => brick.Tint == Color.Black) - 1;

    [Fact]
    public void Bricks_fill_with_what_all_sources_report_and_never_empty()
    {
        // Both sources count equally. The first at 1 and the second at 0 make a half, which fills
        // 5 bricks besides the last one.
        loading.ShowLoading(first, second);
        Wait(0.1);
        Assert.Equal(0, Full);
        first.Report(1);
        Wait(0.1);
        Assert.Equal(5, Full);
        second.Report(0.4f);
        // A lower report must not take bricks away. The row stays at (1 + 0.4) / 2 = 0.7, or 7
        // bricks, where 0.1 would give only 0.55.
        second.Report(0.1f);
        Wait(0.1);
        Assert.Equal(7, Full);
        Wait(1.2);
        Assert.Equal(6, Full); // the last one blinks
        loading.Hide();
        // The first source no longer belongs to the screen, so neither this report nor the one
        // after ShowLoading may change the bricks. The second source still stands at 0.1, which
        // gives 1 brick.
        first.Report(0);
        loading.ShowLoading(second);
        first.Report(1);
        Wait(0.1);
        Assert.Equal(1, Full); // what the second source has loaded before the screen is shown
    }

    [Fact]
    public void Back_always_works_but_not_through_a_pop_up()
    {
        loading.ShowLoading(first);
        Wait();
        // The tap and the key lead to the same sound and message. Only the tap adds "buttonSound",
        // which comes from the button itself.
        Hand.Tap(Screen.Object.FindBelow<TopPanelPresentation>()!.LeftGroup.Rect);
        Hand.Strike((int)Key.Escape);
        Assert.Equal(
            "backButtonClickAudioClip LoadingScreenBackButtonClickedEventArgument buttonSound "
            + "backButtonClickAudioClip LoadingScreenBackButtonClickedEventArgument", Heard());
        popups.ShowDebugPopup("Wait");
        Wait();
        // The pop-up keeps the tap from the back button, and Escape closes the pop-up instead of
        // leaving the loading screen. Only one sound is heard for both.
        Hand.Tap(Screen.Object.FindBelow<TopPanelPresentation>()!.LeftGroup.Rect);
        Hand.Strike((int)Key.Escape);
        Assert.Equal(("CloseButtonClick", false), (Heard(), popups.HasActivePopup()));
        loading.Hide();
        // A hidden loading screen must no longer listen to the key.
        Hand.Strike((int)Key.Escape);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void The_picture_flies_in_from_where_it_was_tapped_unless_it_is_called_back()
    {
        loading.SetProductImage(null);
        using var cancel = new CancellationTokenSource();
        var picture = new Sprite(new Texture(100, 50));
        var landed = loading.ShowAnimatedLoadingScreen(first, picture, new(100, 50), new(200, 300), cancel.Token);
        var rect = Screen.Product.Rect;
        // The picture starts at the tapped point in the size it had there: its width times its
        // scale is the 100 passed in. After landing, it has scale 1 and lies at the origin.
        Assert.Equal(new Vector3(200, 300, 0), rect.Position);
        Assert.Equal(100, rect.Width * rect.LocalScale.X, 3);
        Wait();
        Assert.True(landed.IsCompletedSuccessfully);
        Assert.Equal((1, Vector2.Zero), (rect.LocalScale.X, rect.Position2));

        // The task ends before the screen has gone, so a caller can go on while the screen is
        // still fading. After 0.6 seconds the task is done and the screen still showing.
        var begins = loading.HideAnimated();
        Wait(0.6);
        Assert.Equal((true, true), (begins.IsCompletedSuccessfully, loading.IsShowing()));
        Wait(4);
        Assert.False(loading.IsShowing());

        var again = loading.ShowAnimatedLoadingScreen(first, picture, new(100, 50), new(200, 300), cancel.Token);
        Wait(0.2);
        // Cancels in mid-flight. This only ends the waiting task as cancelled, and
        // CancelAnimatedLoad then takes the picture back and hides the screen.
        cancel.Cancel();
        Wait(0.1);
        Assert.True(again.IsCanceled);
        var back = loading.CancelAnimatedLoad(new(200, 300));
        Wait();
        Assert.Equal((true, false), (back.IsCompletedSuccessfully, loading.IsShowing()));
    }

    [Fact]
    public void The_top_row_shows_hides_and_switches_its_buttons()
    {
        var top = Children.Create<ITopPanelControl>(null, Canvas.Rect);
        top.SetButtons(
            new TopPanelButtonData { Id = "close", OnClick = () => Diary.Add("close") },
            new TopPanelToggleData
            {
                Id = "sound",
                OnIcon = Types.Icon.VolumeHigh,
                OffIcon = Types.Icon.VolumeSlash,
                OnToggle = on => Diary.Add($"sound {on}"),
                SortLast = false,
                Visible = false,
            });
        var group = Canvas.Object.FindBelow<TopPanelPresentation>()!.RightGroup.Object;
        Wait();
        // "sound" was passed second but has SortLast set to false, so it stands before "close".
        Assert.Equal(["sound", "close"], group.Children.ToArray().Select(button => button.Name));
        // The button was created with Visible set to false and must be enabled before it can be
        // tapped.
        top.EnableButton("sound");
        Wait();
        Hand.Tap(group.Child("sound")!.Rect);
        Hand.Tap(group.Child("sound")!.Rect);
        // The switch starts in the off state, so the first tap reports True. The callback runs
        // before the button's sound.
        Assert.Equal("sound True buttonSound sound False buttonSound", Heard());

        // Show replaces the running Hide, whose callback is dropped. Only "there" may be heard.
        top.Hide(() => Diary.Add("lost"));
        top.Show(() => Diary.Add("there"));
        Wait();
        Assert.Equal("there", Heard());
        top.Hide();
        Wait(0.1);
        top.ShowImmediate(); // snaps back into its place
        // An empty list removes the buttons that were set before.
        top.SetButtons();
        Wait();
        Assert.Equal(0, group.ChildCount);
        // No animation may leave its request for a high refresh rate behind, not even one that was
        // cut short.
        Assert.False(Rates.GetAllHighRefreshRatePresentations().Any());
    }
}
