/*
 * Opens a bag by taps, swipes and direct signals, and checks when it reports this and what is left
 * after it is put away. The constructor creates the control, and Show passes it a callback that
 * counts into the field opened, which the tests compare with the expected number. Time passes only
 * through Wait, so a test can act in the middle of the opening. The last test needs no bag on
 * screen and checks the choice of bricks alone.
 */
using System.Numerics;
using Engine.Input;
using Engine.Objects;
using InstructionsPlatform.Moments.Bags;
using InstructionsPlatform.Tests.Chrome;
using ModelToolkit.Drafts;

namespace InstructionsPlatform.Tests.Moments;

public sealed class BagTests : ChromeTest
{
    private readonly IBagVisualizerControl bag;
    private int opened;

    public BagTests() => bag = Children.Create<IBagVisualizerControl, CreateBagVisualizerOptions>(new(null), new(), Canvas.Rect);

    /// <summary>
    /// Without loose parts one tap opens the bag. With two of them the first tap goes to the loose
    /// parts, and the second opens the bag.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(2, 2)]
    public void A_bag_opens_after_a_tap_and_first_shows_its_loose_parts(int looseParts, int taps)
    {
        Show(looseParts);
        Assert.Equal("shakeClip SetRenderingPipelineDataEventArgument SetCameraDataEventArgument", Heard());
        Wait(5);
        for (var tap = 1; tap <= taps; tap++)
        {
            Assert.Equal(0, opened);
            Hand.Tap(Canvas.Rect);
            if (tap < taps) Wait(3); // the bag does not open by itself
        }
        Hand.Tap(Canvas.Rect); // this tap comes too late to change anything
        Wait(3);
        Assert.Equal((1, false), (opened, bag.IsShowingBag()));
        Assert.EndsWith("SetCameraDataEventArgument BagOpenedEventArgument", Heard());
        Assert.Empty(Rates.GetAllHighRefreshRatePresentations());
    }

    [Fact]
    public void A_bag_that_is_put_away_does_not_open_any_more()
    {
        Show(0);
        bag.SignalContinueInput();
        Wait(1);
        var bricks = Scenes.FindAny<BagBricks>()!;
        bag.Hide();
        // Checked without any Wait after Hide, so the bricks must be gone at once and not at the
        // end of the frame.
        Assert.True(bricks.IsGone, "The step's camera, which is placed in this frame, would see them again.");
        Wait(3);
        bag.SignalContinueInput();
        Assert.Equal((0, false), (opened, bag.IsShowingBag()));
        Show(0);
        bag.SignalContinueInput();
        Wait(3);
        Assert.Equal(1, opened);
    }

    [Fact]
    public void A_swipe_opens_a_bag_unless_another_window_breaks_into_it()
    {
        Show(0);
        Wait(1);
        Vector2 from = new(600, 400), to = new(700, 400);
        Hand.Press(from);
        Hand.Move(to);
        // A cancelled press has moved just as far as the drag below, yet it must leave the bag
        // closed and showing.
        Hand.Cancel(to);
        Wait(3);
        Assert.Equal((0, true), (opened, bag.IsShowingBag()));
        Hand.Drag(from, to);
        Wait(3);
        Assert.Equal(1, opened);
    }

    [Fact]
    public void A_closed_bag_does_not_fade_with_the_torn_one_before()
    {
        Show(0);
        bag.SignalContinueInput();
        Wait(1);
        bag.Hide();
        // Shown again right after Hide, one second into the opening, when a fade of the torn bag
        // could still be running.
        Show(0);
        Wait(3);
        Assert.Equal(1, ((BagVisualizerControl)bag).Presentation.Bag.Opacity);
    }

    [Fact]
    public void Of_a_full_bag_the_rare_colours_are_among_those_shown()
    {
        var (red, green) = (Brick(21), Brick(28));
        // There are more bricks than are shown, and the single green one comes last. Taking them
        // in order could leave it out, so it must move to the front.
        var chosen = BagBricks.Choose([.. Enumerable.Repeat(red, 150), green]).ToArray();
        Assert.Equal((BagBricks.Most, green), (chosen.Length, chosen[0]));

        static BrickInfo Brick(int color) => new(new() { Parts = [new() { Surfaces = [new() { ColorId = color }] }] }, null!);
    }

    private void Show(int looseParts) =>
        bag.Show(3, true, [], [.. Enumerable.Range(0, looseParts).Select(_ => new LooseElementViewInfo(null, "1x", 1))], null,
            () => opened++);
}
