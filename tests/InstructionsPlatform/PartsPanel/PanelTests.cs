/*
 * Tests the panel that lists the parts of a step, from its states (hidden, collapsed, open,
 * fullscreen) down to its cards and bag badges. The constructor creates one panel for each test
 * with settings that live in a field here, and counts how often the panel reports that the parts
 * have been seen. Tests hand it small steps made by Step, move the clock and look at the
 * presentation found under the canvas. Some call the widgets inside the panel directly to stop an
 * animation at a known point.
 */
using System.Numerics;
using Engine.Devices;
using Engine.Input;
using Engine.Time;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Chrome;
using InstructionsPlatform.Tests.Timeline;
using InstructionsPlatform.Utilities;
using ModelToolkit.Model;
using ModelToolkit.Queries;

namespace InstructionsPlatform.Tests.PartsPanel;

public sealed class PanelTests : ChromeTest
{
    private readonly IElementOverviewControl panel;
    /// <summary>
    /// Plays the part of the stored preference. The panel changes it through the settings, and a
    /// test may set it directly to begin with another choice.
    /// </summary>
    private ElementOverviewState chosen = ElementOverviewState.Open;
    private int previews;

    public PanelTests()
    {
        // Calls are told apart by name. Reading the preference returns the field as it is at that
        // moment, saving leaves a line in the Diary, and the other methods return null.
        var settings = StandIn.For<IPlatformAppSettingsController>((name, arguments) =>
        {
            if (name == nameof(IPlatformAppSettingsController.Save)) Diary.Add($"kept {chosen}");
            if (name == nameof(IPlatformAppSettingsController.SetElementOverviewPreferredState))
                chosen = (ElementOverviewState)arguments[0]!;
            return name == nameof(IPlatformAppSettingsController.GetElementOverviewPreferredState) ? chosen : null;
        });
        panel = Children.Create<IElementOverviewControl, CreateElementOverviewOptions>(new(settings, null, null, null, true), new(),
            Canvas.Rect);
        panel.OnElementPreviewComplete = () => previews++;
    }

    /// <summary>
    /// The places are shares of the screen's width, and a missing second place means a tap. A tap
    /// moves a collapsed panel to open and an open one to fullscreen. At fullscreen it returns to
    /// open only at the edge, 0.98, and does nothing in the middle.
    /// </summary>
    [Theory]
    [InlineData(ElementOverviewState.Open, 0.1, 0.02, ElementOverviewState.Collapsed)]
    [InlineData(ElementOverviewState.Open, 0.1, 0.12, ElementOverviewState.Open)] // its edge does not leap to the finger
    [InlineData(ElementOverviewState.Open, 0.1, 0.107, ElementOverviewState.Fullscreen)] // a tap that slips
    [InlineData(ElementOverviewState.Open, 0.1, 0.3, ElementOverviewState.Open)]
    [InlineData(ElementOverviewState.Collapsed, 0.01, 0.5, ElementOverviewState.Fullscreen)]
    [InlineData(ElementOverviewState.Fullscreen, 0.98, 0.5, ElementOverviewState.Open)]
    [InlineData(ElementOverviewState.Fullscreen, 0.98, 0.92, ElementOverviewState.Fullscreen)]
    [InlineData(ElementOverviewState.Fullscreen, 0.5, 0.1, ElementOverviewState.Fullscreen)]
    [InlineData(ElementOverviewState.Open, 0.1, null, ElementOverviewState.Fullscreen)]
    [InlineData(ElementOverviewState.Collapsed, 0.01, null, ElementOverviewState.Open)]
    [InlineData(ElementOverviewState.Fullscreen, 0.98, null, ElementOverviewState.Open)]
    [InlineData(ElementOverviewState.Fullscreen, 0.5, null, ElementOverviewState.Fullscreen)]
    public void Fingers_choose_where_it_stands_and_later_steps_keep_to_it(ElementOverviewState from, double at, double? to,
        ElementOverviewState expected)
    {
        chosen = from;
        panel.SetStepInfo(Step(1), seamless: false);
        Wait(2);
        Assert.Equal(from, panel.State);
        Touch();
        Wait(2);
        Assert.Equal(expected, panel.State);
        panel.Hide();
        Wait();
        var (low, size) = Canvas.Object.FindBelow<ElementOverviewPresentation>()!.Handle.Rect.GetScreenCoordinates();
        // The handle reaches beyond the panel, so its right edge is what shows whether everything
        // has left the screen.
        Assert.True(low.X + size.X <= 0, "It sticks out.");
        panel.SetStepInfo(Step(2), seamless: false);
        // The next step takes up the state that the finger chose, not the one the test began with.
        Assert.Equal(expected, panel.State);

        // With input disabled the same touch must leave the state alone, while calls from code
        // still move the panel.
        panel.DisableInput();
        panel.ShowImmediate(from);
        Wait(2);
        Touch();
        Assert.Equal(from, panel.State);

        void Touch()
        {
            Vector2 At(double part) => new((float)part * Device.Pixels.X, Device.Pixels.Y / 2);
            if (to is { } end) Hand.Drag(At(at), At(end));
            else Hand.Tap(At(at));
        }
    }

    [Fact]
    public void The_step_goes_on_once_its_parts_have_been_seen()
    {
        panel.SetStepInfo(Step(1), seamless: false);
        Assert.Equal(1, previews);

        chosen = ElementOverviewState.Fullscreen;
        panel.SetStepInfo(Step(2), seamless: false);
        Wait(2);
        // At fullscreen the parts cover the step, so the report is held back until the panel goes
        // to open.
        Assert.Equal(1, previews);
        panel.Show(ElementOverviewState.Open);
        Assert.Equal(2, previews);

        panel.SetStepInfo(Step(1), seamless: true); // the slider goes on without showing all parts first
        Assert.Equal((ElementOverviewState.Open, 3), (panel.State, previews));

        panel.Show(ElementOverviewState.Fullscreen);
        Wait(2);
        panel.SetStepInfo(Step(0), seamless: false); // a step without new parts
        // With no parts to look at, the panel hides and reports at once, or the step would wait
        // forever.
        Assert.Equal((ElementOverviewState.Hidden, 4), (panel.State, previews));
    }

    [Fact]
    public void The_last_parts_do_not_flash_up_in_a_panel_that_comes_back_to_fill_the_screen()
    {
        panel.SetStepInfo(Step(1), seamless: false);
        Wait(2);
        panel.Hide();
        Wait(2);
        chosen = ElementOverviewState.Fullscreen;
        panel.SetStepInfo(Step(3), seamless: false);
        var shown = Canvas.Object.FindBelow<ElementOverviewPresentation>()!;
        // Goes frame by frame until the panel is wide. The parts must be invisible in each frame
        // before that, and the limit of 60 frames keeps a stuck panel from hanging the test.
        for (var frames = 0; !shown.IsWide; frames++)
        {
            Assert.True(frames < 60);
            Assert.Equal(0, shown.Bricks.Opacity);
            Wait(HandClock.FrameTime);
        }
        Assert.Equal((1, 2), (shown.Bricks.Opacity, Cards().Count()));
    }

    [Fact]
    public void The_last_parts_stay_in_their_places_while_the_panel_leaves()
    {
        var step = Step(1);
        step.Bags = [4];
        // Gives the parts and the step the same bag, number 4, so that a badge appears above the
        // parts and takes some of their room.
        foreach (var brick in step.Bricks = [.. step.EopBricks]) brick.Bag = new(null, Bag.BagCategory.numbered, 4, null);
        panel.SetStepInfo(step, seamless: false);
        Wait(2);
        var shown = Canvas.Object.FindBelow<ElementOverviewPresentation>()!;
        var (badges, parts) = (Canvas.Object.FindBelow<BadgesWidgetPresentation>()!, shown.Bricks.Rect);
        var (top, size) = (parts.OffsetHigh.Y, parts.Size);
        Assert.False(badges.IsEmpty());
        panel.SetStepInfo(Step(0), seamless: false);
        for (var frames = 0; panel.InStateTransition(); frames++)
        {
            Assert.True(frames < 60);
            // The new step has neither parts nor a bag, but its layout must wait until the panel
            // is out of sight. An early change would make the old parts jump.
            Assert.Equal((false, top, size), (badges.IsEmpty(), parts.OffsetHigh.Y, parts.Size));
            Wait(HandClock.FrameTime);
        }
        panel.SetStepInfo(Step(1), seamless: false); // of no bag
        Assert.True(badges.IsEmpty());
        // Without a badge the parts reach higher up, which shows that the new layout did come in
        // the end.
        Assert.True(parts.OffsetHigh.Y > top);
    }

    [Fact]
    public void A_step_lists_each_kind_of_brick_once_and_stickers_alone_leave_no_old_parts()
    {
        var step = Step(3);
        panel.SetStepInfo(step, seamless: false);
        // Three bricks of two kinds: one card for the first, and one with "2x" for the second and
        // third.
        Assert.Equal(["1x", "2x"], Cards());
        step.HasSticker = true;
        // Disabling all of the step's bricks leaves the sticker as its only content. The panel
        // still opens, and the cards of the previous call must be gone.
        step.DisabledBricks.UnionWith(step.EopBricks);
        panel.SetStepInfo(step, seamless: false);
        Assert.Equal(ElementOverviewState.Open, panel.State);
        Assert.Empty(Cards());
    }

    [Fact]
    public void What_is_built_in_passing_is_shown_in_the_view_that_the_step_has_for_it()
    {
        var (step, inside) = (Step(3), SubBuildInfo.Root(
            SmallModel.Read("""<Step uuid="s" name="S"><In brickRef="b1"/></Step>""").BuildingInstructions[0].RootSubBuild, default));
        // Step and sub-build share this view, so a choice made by the sub-build would give the
        // shared view and not the special one that the test expects.
        inside.LastBiStep!.CurrentView = step.CurrentView; // the sub-build is mounted in this step
        step.SubBuilds.Add(inside);
        var special = new CustomViewInfo(step.EopBricks);
        (step.IsMiniBuild, step.HasSpecialEop, step.ExtraViews) = (true, true, [special]);
        Assert.Equal(special, PartsOfStep.Of(step, countsBricks: true).View);
    }

    [Fact]
    public void Parts_come_in_one_after_another_while_the_panel_widens()
    {
        panel.SetStepInfo(Step(3), seamless: false);
        Wait(2);
        // Stops the panel partway. The first card is then further along than the second, and the
        // second has begun but its count is still below full size.
        Canvas.Object.FindBelow<ElementOverviewPresentation>()!.SlidePanelTo(0.8f);
        var cards = Canvas.Object.AllBelow<EopElement>();
        Assert.True(cards[0].Group.Opacity > cards[1].Group.Opacity && cards[1].Group.Opacity > 0);
        Assert.InRange(cards[1].CountText.Place.LocalScale.X, 0.75f, 0.95f);
        // Both directions must finish with the cards at full size and opacity, or a partly faded
        // card could remain.
        foreach (var state in (ReadOnlySpan<ElementOverviewState>)[ElementOverviewState.Fullscreen, ElementOverviewState.Open])
        {
            panel.Show(state);
            Wait(2);
            Assert.All(cards, static card => Assert.Equal((1, Vector3.One, Vector3.One),
                (card.Group.Opacity, card.Place.LocalScale, card.CountText.Place.LocalScale)));
        }
    }

    [Fact]
    public void Turned_parts_turn_back_before_a_card_about_them_opens()
    {
        panel.SetStepInfo(Step(3), seamless: false);
        var (widget, opened) = (Canvas.Object.FindBelow<BricksWidgetPresentation>()!, 0);
        widget.TurnBack(() => opened++);
        Assert.Equal(1, opened); // at rest they need no time

        var turned = Canvas.Object.AllBelow<EopElement>()[1];
        // 370 degrees is a full turn and 10 more. The way back covers only those 10, which is why
        // the angle lies between 1 and 9 after 0.15 s and not somewhere in the hundreds.
        turned.Turn(new(20, 370));
        widget.TurnBack(() => opened++);
        Wait(0.15);
        turned.Turn(new(50, 0)); // a finger that is still there changes nothing
        Assert.InRange(turned.Data.Rotation.Y, 1, 9);
        Assert.Equal(1, opened);
        Wait(0.3);
        // The second callback has run exactly once, and only after the part had come to rest.
        Assert.Equal((2, Vector2.Zero), (opened, turned.Data.Rotation));
    }

    [Fact]
    public void A_row_of_bags_grows_when_it_comes_and_shrinks_when_it_goes()
    {
        var badges = Canvas.Object.FindBelow<BadgesWidgetPresentation>()!;
        var row = badges.Content.Place;
        badges.ShowBadges([], false, animate: false); // a set without bags
        Assert.False(badges.Content.Object.Active);
        badges.ShowBadges([3, 4], false, animate: true);
        Assert.Equal(0, row.LocalScale.X);
        Wait(0.25);
        // The row grows past its final size and then settles at 1.
        Assert.InRange(row.LocalScale.X, 1.2f, 1.5f);
        Wait();
        Assert.Equal(1, row.LocalScale.X);

        badges.ShowBadges([], false, animate: true);
        // The row counts as empty as soon as it is told to go, although it is still shrinking on
        // the screen.
        Assert.True(badges.IsEmpty());
        Wait(0.1);
        Assert.InRange(row.LocalScale.X, 0.1f, 0.9f);
        badges.ShowBadges([5], false, animate: false); // the next step comes before the row is gone
        Wait();
        // The new row replaces the one that was leaving. One badge is left, and the end of the old
        // animation must not switch the row off.
        Assert.Equal((1, 1, true), (row.LocalScale.X, badges.Container.Object.ChildCount, badges.Content.Object.Active));
    }

    /// <summary>
    /// A run needs at least three bags to share a badge: "1 2 3" becomes "1-3", while "1 2" stays
    /// as it is.
    /// </summary>
    [Theory]
    [InlineData("1 2 3 5", "1-3 5")]
    [InlineData("1 2", "1 2")]
    [InlineData("7 8 9", "7-9")]
    [InlineData("4 6 8", "4 6 8")]
    [InlineData("", "")]
    public void Bags_that_follow_each_other_share_a_badge(string bags, string labels) =>
        Assert.Equal(labels, string.Join(' ',
            BadgesWidgetPresentation.GetBagLabels([.. bags.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(int.Parse)])));

    /// <summary>
    /// Sorted, so the tests do not depend on the order of the cards in the panel.
    /// </summary>
    private IEnumerable<string> Cards() => Canvas.Object.AllBelow<EopElement>().Select(card => card.CountText.Text).Order();

    /// <summary>A step that needs <paramref name="count"/> bricks; the third is of the same kind as the second.</summary>
    private static BiStep Step(int count)
    {
        var file = SmallModel.Read(
            """<Step uuid="s" name="S"><In brickRef="b1"/><In brickRef="b2"/></Step>""").BuildingInstructions[0].RootSubBuild.GetBricks();
        // Puts the second brick into the scene a second time, which gives a separate brick of the
        // same kind. The array has three entries, so count can go from 0 to 3.
        SceneBrick[] scene = [.. SmallModel.PutIntoScene(file).Values, .. SmallModel.PutIntoScene([file[1]]).Values];
        return new SampleStep([.. scene.Take(count)]);
    }

    /// <summary>
    /// A step whose new parts are given directly, with views made from the same bricks.
    /// </summary>
    private sealed class SampleStep : BiStep
    {
        public SampleStep(IReadOnlyList<SceneBrick> bricks)
        {
            EopBricks = bricks;
            CurrentView = new CustomViewInfo(bricks);
            MainView = new CustomViewInfo(bricks);
        }

        public override IReadOnlyList<SceneBrick> EopBricks { get; }
    }
}
