/*
 * Checks the order in which pop-ups are shown, replaced and closed, and which presses they answer.
 * The constructor registers three templates, one of priority 1 and two of priority 5, and writes
 * the manager's events into the diary. Tests request pop-ups by name through Ask, tap their
 * buttons through Press and compare the diary with the expected order. Time must pass between
 * replacing a pop-up and pressing a button, because presses during the change are ignored.
 */
using Engine.Controls;
using Engine.Input;
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Popups;

namespace InstructionsPlatform.Tests.Chrome;

public sealed class PopupTests : ChromeTest
{
    private readonly IPopupManagerControl popups;

    public PopupTests()
    {
        popups = Children.Create<IPopupManagerControl, CreatePopupManagerOptions>(new(), null, Canvas.Rect);
        // "shown" is written once for each accepted request, even if that pop-up has to wait.
        // "closed" comes only when no pop-up is left.
        popups.OnPopupShown += () => Diary.Add("shown");
        popups.OnPopupClosed += () => Diary.Add("closed");
        Templates.Add("PopupData/Low",
            () => new PopupData { Priority = 1, Terms = new() { Title = "Low", PrimaryText = "Popup/Ok", SecondaryText = "Popup/Ok" } });
        Templates.Add("PopupData/High", () => new PopupData { Priority = 5, Terms = new() { Title = "High", PrimaryText = "Popup/Ok" } });
        Templates.Add("PopupData/AlsoHigh",
            () => new PopupData { Priority = 5, Terms = new() { Title = "AlsoHigh", PrimaryText = "Popup/Ok" } });
    }

    /// <summary>
    /// Requests a pop-up whose answers go into the diary: "Low pressed" for the primary button,
    /// then "Low:Primary" with the way it was closed.
    /// </summary>
    private void Ask(string name, Action? onClose = null, bool stays = false, bool exits = false) => popups.ShowPopup(new()
    {
        PopupName = name,
        CloseOnPrimaryButtonClicked = !stays,
        ExitApp = exits,
        OnPrimaryButtonClicked = () => Diary.Add($"{name} pressed"),
        OnCloseWithButtonType = button => Diary.Add($"{name}:{button}"), OnClose = onClose,
    });

    private Popup? View => Canvas.Object.FindBelow<Popup>();
    /// <summary>
    /// The test titles have no translation, so the label shows them behind a notice, which is cut
    /// off here. Without a pop-up, the title is empty.
    /// </summary>
    private string Title =>
        View?.Object.Child("Panel/Words and buttons/Words")!.FindBelow<Label>()!.Text.Replace("No translation found for ", "") ?? "";
    /// <summary>
    /// Goes through a real tap at the button's place, so it also finds out whether the button can
    /// be reached. It needs a visible pop-up.
    /// </summary>
    private void Press(string button) => Hand.Tap(View!.Object.Child($"Panel/Words and buttons/{button}")!.Rect);

    [Fact]
    public void The_most_urgent_pop_up_is_shown_first_and_the_others_come_back()
    {
        // Low has priority 1, the other two have 5. High replaces Low, AlsoHigh waits because it
        // came later with the same priority, and Low returns last.
        Ask("Low");
        Ask("High");
        Ask("AlsoHigh");
        Wait();
        Assert.Equal("High", Title);
        Press("Primary");
        Press("Primary"); // the second tap of a double tap does not answer the next pop-up
        Assert.Equal("AlsoHigh", Title);
        // Gives the next pop-up time to accept presses. The tap just before came too early and was
        // ignored.
        Wait(0.3);
        Press("Primary");
        Assert.Equal("Low", Title);
        Assert.True(popups.HasActivePopup());
        Press("Secondary");
        Wait();
        Assert.Equal(
            "shown shown shown PrimaryButtonClick High pressed High:Primary "
            + "PrimaryButtonClick AlsoHigh pressed AlsoHigh:Primary SecondaryButtonClick Low:Secondary closed", Heard());
        Assert.False(popups.HasActivePopup());
        Assert.False(Rates.NeedsHighRefreshRate(HighRefreshRateType.TwoDimensional)
            && Rates.NeedsHighRefreshRate(HighRefreshRateType.TwoDimensional));
    }

    [Fact]
    public void A_product_gives_the_platforms_pop_ups_a_picture_of_its_own()
    {
        Ask("SkuFailedPopup");
        Assert.Equal(["Hill", "pond-house", "Broken"], Pictures());
        Press("Primary");
        Wait();
        // Registers a template under the name of one of the platform's pop-ups. Its own picture
        // then replaces the built-in ones.
        Templates.Add("PopupData/UpdateAppPopup",
            static () => new PopupData { Image = "DesignSystem/Popups/Update", Terms = new() { Title = "Own" } });
        Ask("UpdateAppPopup");
        Assert.Equal(["Update"], Pictures());

        // Children without a sprite are left out, so only pictures that can be seen are named.
        string[] Pictures() => [.. View!.Object.Child("Panel/Picture")!.Children.ToArray()
            .Where(static one => one.Get<Picture>()?.Sprite is not null).Select(static one => one.Name)];
    }

    [Fact]
    public void Presses_while_one_pop_up_replaces_another_answer_neither()
    {
        Ask("Low");
        Wait();
        Ask("High");
        // Throws away what was heard so far, so that the check below covers only the presses
        // during the change.
        Heard();
        // No time has passed since High was requested, so the change is still running. Taps, the
        // key and direct calls must all do nothing.
        var button = View!.Object.Child("Panel/Words and buttons/Primary")!.Rect;
        for (var i = 0; i < 3; i++) Hand.Tap(button);
        Hand.Strike((int)Key.Escape);
        popups.PrimaryAction();
        popups.ClosePopup();
        Assert.Equal("", Heard());
        Wait();
        Assert.Equal("High", Title);
        Assert.Equal(1, View.Group.Opacity);
    }

    [Fact]
    public void A_pop_up_requested_while_another_closes_is_shown_and_the_closed_one_does_not_return()
    {
        // The callback runs while Low closes. High and a new Low are accepted, since the old Low
        // no longer counts as a duplicate, and the call to close must not hit either of them.
        Ask("Low", () =>
        {
            Ask("High");
            Ask("Low");
            popups.ClosePopup();
        });
        Wait();
        Press("Primary");
        Assert.Equal("High", Title);
        Press("Primary");
        Assert.Equal("Low", Title);
        popups.ClosePopup();
        Wait();
        // The second Low was requested without a callback, so closing it starts no new round and
        // "closed" comes at the end.
        Assert.EndsWith("High:Primary Low:Close closed", Heard());
    }

    [Fact]
    public void Duplicate_pop_ups_are_dropped_and_unknown_ones_closed_at_once()
    {
        Ask("Low");
        Ask("Low");
        // No template has this name. The request is counted as shown and answered with Close at
        // once, so its caller does not wait for ever. The second Low leaves no trace.
        Ask("../../secrets");
        Assert.Equal("shown shown ../../secrets:Close", Heard());
        popups.ClosePopup();
        Assert.False(popups.HasActivePopup());
    }

    [Fact]
    public void A_pop_up_that_stays_open_reports_each_press_and_one_that_exits_the_app_is_shown_again()
    {
        Ask("Low", stays: true);
        Wait();
        Press("Primary");
        // The pop-up stays open, so the second press counts too, and no closing entry appears.
        Press("Primary");
        Assert.Equal("shown PrimaryButtonClick Low pressed PrimaryButtonClick Low pressed", Heard());
        popups.ClosePopup();
        // After the press, High must be on the screen again, since the app is still running here.
        Ask("High", exits: true);
        Wait();
        Press("Primary");
        Assert.Equal("High", Title);
    }

    [Fact]
    public void A_pop_up_shown_while_the_background_fades_out_keeps_the_background()
    {
        Ask("Low");
        Wait();
        popups.ClosePopup();
        // After 0.1 seconds the background is still fading out. The new pop-up has to stop that,
        // and "closed" may not be reported late.
        Wait(0.1);
        Ask("High");
        Wait();
        Assert.Equal(("High", true), (Title, popups.IsShowing()));
        Assert.DoesNotContain("closed", Heard());
    }

    [Fact]
    public void Disposal_closes_all_waiting_pop_ups()
    {
        // Low's callback requests High in the middle of the disposal. That one must be closed as
        // well, so that each caller gets an answer.
        Ask("Low", () => Ask("High"));
        Ask("AlsoHigh");
        Heard();
        popups.Dispose();
        Assert.Equal("AlsoHigh:Close Low:Close High:Close", Heard());
    }

    /// <summary>
    /// With a single line, the description also takes the place of the title. With three lines, the
    /// third is dropped.
    /// </summary>
    [Theory]
    [InlineData("one line", "", "one line")]
    [InlineData("title\nwords\nlost", "title", "words")]
    public void Messages_for_developers_have_their_first_line_as_title(string message, string title, string description)
    {
        // Gives the message the line breaks of the system on which the test runs.
        popups.ShowDebugPopup(message.Replace("\n", Environment.NewLine));
        // The second message waits behind the first and becomes active as soon as that one is
        // closed.
        popups.ShowDebugPopup("second");
        Assert.Equal(description, popups.GetActivePopupDescription());
        Assert.Equal(title.Length > 0 ? title : description, Title);
        popups.ClosePopup();
        Assert.Equal("second", popups.GetActivePopupDescription());
    }
}
