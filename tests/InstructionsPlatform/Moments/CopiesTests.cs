/*
 * Drives the bar that shows progress through several copies of one sub-build, together with the
 * grid where finished copies stand. Open loads a set from the streaming assets and wires a
 * MultiBuildPreviewControl to an OpenView, so that button clicks, slider events and step jumps on
 * the view reach the bar. The tests then move the hand clock, settle the view and compare the
 * bar's state, entries and width with what the current step implies. Tests that open a view
 * dispose of it before they clean up its context. Two theories check the arithmetic of
 * MultiBuildsGrid without a view.
 */
using System.Numerics;
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Moments.Copies;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Snapshots;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Tests.TimelineView;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using ModelToolkit.Providers;

namespace InstructionsPlatform.Tests.Moments;

public sealed class CopiesTests : LoadingTest
{
    /// <summary>
    /// First walks to the overview and back with the return click at different moments, then walks
    /// at random. The bar must depend on the current step alone, so it is compared with a text
    /// worked out from that step, however the builder got there.
    /// </summary>
    [Fact]
    public void The_bar_shows_the_current_copy_whichever_way_the_builder_has_come()
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (view, shown, context) = Open(manager, "81304", "Meadow Dragon");
        var first = context.TimelineData.Steps.First(static step => step.FindParentMultiBuild() is { Multiplier: 3 });
        view.View.GoToStep(first.Name!);
        view.Settle();
        Assert.Equal("Working, Waiting, Waiting | 0", Bar());

        // Goes back from the last picture before that picture has stopped moving.
        for (var steps = 0; view.Step is not MultiBuildOverviewStep; steps++)
        {
            Assert.InRange(steps, 0, 20);
            // No time passes after the click, so the next assertion sees the very first picture of
            // the new step. The grid must be active on the overview and on none of the steps
            // before it.
            GoOn(0);
            Assert.Equal(view.Step is MultiBuildOverviewStep, shown.Grid.Object.Active); // no empty ground before the copies
            view.Settle();
        }
        // Each turn starts and ends on the overview. It steps back, goes forward again for the
        // given time, and turns round while the last animation may still be running. At 0.1 s the
        // animation is cut off early, while the later turns let more of it play.
        for (var seconds = 0.1; seconds < 1.3; seconds += 0.2)
        {
            view.Bar.PreviousButton.Click();
            view.Settle();
            GoOn(seconds);
            view.Bar.PreviousButton.Click();
            view.Settle();
            // On the third of three copies two are done, hence 2 / 3 = 0.67. The bar has its full
            // width again, which is the three entries plus one more widget.
            Assert.Equal(("Done, Done, Working | 0.67", MultiBuildPreviewPresentation.WidgetSize * 4), (Bar(), shown.Bar.Rect.Width));
            GoOn(0);
            view.Settle();
        }
        view.View.GoToStep(first.Name!);
        view.Settle();

        // The fixed seed makes a failing walk repeatable.
        var random = new Random(5);
        var seen = new HashSet<string>();
        for (var round = 0; round < 60; round++)
        {
            // One to three presses follow each other without settling, so a press can land in the
            // middle of an earlier animation. Next is favoured three to two over previous, which
            // moves the walk forwards on the whole. The tick is tried about once in eight presses
            // and only counts when it is usable; otherwise a bar button is clicked instead.
            for (var presses = random.Next(1, 4); presses > 0; presses--)
            {
                if (random.Next(8) == 0 && shown.Tick.Button.IsUsable) shown.Tick.Button.Click();
                else (random.Next(5) < 3 ? view.Bar.NextButton : view.Bar.PreviousButton).Click();
                HandClock.Advance(random.NextDouble());
                if (random.Next(2) == 0) view.AnswerAll();
            }
            view.Settle();
            if (view.Transition is not { IsCompleted: true }) continue; // a bag waits for the builder's tap
            // MultibuildIndex counts from zero and equals the number of finished copies. With
            // index 1 the text is "Done, Working, Waiting | 0.33". The range of three fits because
            // the walk stays near a build with a multiplier of 3.
            var expected = view.Step switch
            {
                MultiBuildOverviewStep => "all | 1, 3 beside each other",
                QbxfStep step when step.FindParentMultiBuild() is { } copy =>
                    string.Join(", ", Enumerable.Range(0, 3)
                        .Select(i => i < copy.MultibuildIndex ? "Done" : i == copy.MultibuildIndex ? "Working" : "Waiting"))
                        + $" | {copy.MultibuildIndex / 3f:0.##}",
                _ => "nothing",
            };
            Assert.Equal(expected, Bar());
            // Once settled, nothing may go on asking for a high refresh rate.
            Assert.Equal(HighRefreshRateType.None, shown.GetHighRefreshRateType());
            seen.Add(expected);
            // Brings the walk back when it is more than five steps past the start, so that the 60
            // rounds keep visiting the copies and their overview.
            if (view.Step.IndexInCurrentTimeline > first.IndexInCurrentTimeline + 5) view.View.GoToStep(first.Name!);
        }
        // The five texts are the three copies in progress, the overview with all copies, and
        // "nothing". A walk that missed one of them would have proved less than it seems to.
        Assert.Equal(5, seen.Count);
        view.View.Dispose();
        context.Cleanup();

        // Leaves the view unsettled on purpose, so that the caller can look at or interrupt the
        // animation after exactly this time.
        void GoOn(double seconds)
        {
            view.Bar.NextButton.Click();
            HandClock.Advance(seconds);
        }

        // Turns what is visible into one line of text. The grid is appended in each state, so a
        // grid left active beside a hidden bar would give "nothing, 3 beside each other" and fail
        // the comparison.
        string Bar()
        {
            var grid = shown.Grid.Object.Active ? $", {shown.Grid.Object.ChildCount} beside each other" : "";
            return shown.State switch
            {
                MultiBuildPreviewState.Hidden => "nothing",
                MultiBuildPreviewState.Complete => $"all | {shown.Tick.Done.Filled:0.##}",
                _ => string.Join(", ", shown.Entries.Select(static entry => entry.Progress switch
                {
                    MultiBuildProgress.Done => "Done",
                    MultiBuildProgress.InProgress => "Working",
                    _ => "Waiting",
                })) + $" | {shown.Tick.Done.Filled:0.##}",
            } + grid;
        }
    }

    [Fact]
    public void The_copies_leave_the_bar_before_it_closes()
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (view, shown, context) = Open(manager, "81304", "Meadow Dragon");
        view.View.GoToStep(context.TimelineData.Steps.First(static step => step.FindParentMultiBuild() is { Multiplier: 3 }).Name!);
        view.Settle();
        // The entries are copied because the bar's own list is empty later, while the scales of
        // these same objects are checked during the animation.
        var (side, copies) = (MultiBuildPreviewPresentation.WidgetSize, shown.Entries.ToArray());
        shown.Complete(0.4f, null);
        HandClock.Advance(0.1);
        // After 0.1 s the copies shrink while the bar keeps its full width. After 0.3 s the
        // entries are gone and the bar is between its full and its single width.
        Assert.Equal(side * 4, shown.Bar.Rect.Width);
        Assert.All(copies, static copy => Assert.InRange(copy.Rect.LocalScale.X, 0.2f, 0.95f));
        HandClock.Advance(0.2);
        Assert.Empty(shown.Entries);
        Assert.InRange(shown.Bar.Rect.Width, side * 1.1f, side * 3.9f);

        // The builder may go back before it has closed.
        shown.ShowImmediate();
        shown.Complete(0.4f, null);
        HandClock.Advance(0.1);
        shown.ShowImmediate();
        // Waits longer than the closing took above, so that a leftover of the interrupted
        // animation would show up as missing entries, a narrower bar or a scale other than 1.
        HandClock.Advance(1);
        Assert.Equal((3, side * 4), (shown.Entries.Count, shown.Bar.Rect.Width));
        Assert.All(shown.Entries, static copy => Assert.Equal(1, copy.Rect.LocalScale.X));
        view.View.Dispose();
        context.Cleanup();
    }

    [Fact]
    public void From_copies_of_one_thing_to_those_of_another_the_bar_counts_anew()
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (view, shown, context) = Open(manager, "81301", "Hill Mill");
        var counts = new HashSet<int>();
        // Runs from the last step to the first and looks at the bar right after each jump, without
        // settling. Entries left over from a group with another multiplier would make the count
        // wrong at once.
        foreach (var step in Enumerable.Reverse(context.TimelineData.Steps))
        {
            if (step.FindParentMultiBuild() is not { } copy) continue;
            view.View.Notify(new SliderDragEventArgument { SliderIndex = step.IndexInCurrentTimeline });
            Assert.Equal(copy.Multiplier, shown.Entries.Count);
            counts.Add(copy.Multiplier);
        }
        // Three different multipliers must have come up, or the bar would not have had to change
        // its number of entries often enough.
        Assert.Equal(3, counts.Count);
        view.View.Dispose();
        context.Cleanup();
    }

    [Fact]
    public void Pictures_and_films_to_which_the_builder_jumps_hide_the_bar()
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (view, shown, context) = Open(manager, "81304", "Meadow Dragon");
        var copies = context.TimelineData.Steps.Last(static step => step.FindParentMultiBuild() is { Multiplier: 3 });
        var media = 0;
        for (var i = 0; i < copies.IndexInCurrentTimeline + 20; i++)
        {
            view.View.Notify(new SliderDragEventArgument { SliderIndex = i });
            if (view.Step is not MediaStep) continue;
            media++;
            view.View.Notify(new SliderDragEventArgument { SliderIndex = copies.IndexInCurrentTimeline });
            // Makes sure that the bar was really there, since otherwise finding it hidden after
            // the next jump would prove nothing.
            Assert.NotEqual(MultiBuildPreviewState.Hidden, shown.State);
            view.View.Notify(new SliderDragEventArgument { SliderIndex = i });
            Assert.Equal(MultiBuildPreviewState.Hidden, shown.State);
        }
        Assert.NotEqual(0, media);
        view.View.Dispose();
        context.Cleanup();
    }

    /// <summary>
    /// The grid fills 1200 by 600 row by row from the top left, with y going down into the
    /// negative. For five copies a cell is 400 by 200, so index 4 is in the second column of the
    /// second row: x = 400 + 200 = 600 and y = -(200 + 100) = -300. The 0.05 is taken off the cell,
    /// which leaves an item of 380 by 190.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 600, 300, 300, -300)]
    [InlineData(2, 1, 600, 300, 900, -300)]
    [InlineData(3, 2, 600, 150, 300, -450)]
    [InlineData(5, 4, 400, 100, 600, -300)]
    [InlineData(10, 9, 300, 75, 450, -375)]
    public void Copies_stand_in_rows(int count, int index, float cellWidth, float halfHeight, float x, float y)
    {
        var grid = new MultiBuildsGrid(count, new(1200, 600), 0.05f);
        Assert.Equal(new Vector2(cellWidth, halfHeight * 2) * 0.95f, grid.GetGridItemSize());
        Assert.Equal(new Vector2(x, y), grid.GetPositionInGrid(index));
        // Indices end at count - 1, so the count itself is already out of range.
        Assert.Throws<IndexOutOfRangeException>(() => grid.GetPositionInGrid(count));
    }

    /// <summary>
    /// Here a row that is not full is centred, and so are the rows together. Five copies take two
    /// rows of 200, which leaves 100 above and below: the rows lie at -200 and -400, and the two
    /// copies of the second row at 400 and 800 instead of 200 and 600.
    /// </summary>
    [Theory]
    [InlineData(1, "600:-300")]
    [InlineData(2, "300:-300 900:-300")]
    [InlineData(3, "300:-150 900:-150 600:-450")]
    [InlineData(4, "300:-150 900:-150 300:-450 900:-450")]
    [InlineData(5, "200:-200 600:-200 1000:-200 400:-400 800:-400")]
    public void Copies_stand_in_the_middle(int count, string places)
    {
        var grid = new MultiBuildsGrid(count, new(1200, 600), 0.05f);
        Assert.Equal(places, string.Join(' ', Enumerable.Range(0, count).Select(grid.GetCentredPosition).Select(at => $"{at.X}:{at.Y}")));
    }

    private (OpenView View, MultiBuildPreviewPresentation Shown, TimelineContext Context) Open(BiLoadManager manager, string id,
        string name)
    {
        var camera = OpenEye();
        var set = Await(LoadSet(manager, id)).Set;
        var path = Await(set.GetSubBuildLoader(set.SkuInfo.SubModels[0]).LoadSubBuild(name, null, default));
        var context = TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(set.SkuInfo.SubModels[0], path))!;
        var shown = MultiBuildPreviewTemplate.Make();
        shown.Object.MoveUnder(Canvas.New("Copies").Object);
        // The control needs its mediator before the view exists, and the view needs the control.
        // Parent breaks this circle: it is handed over empty and gets the view at the end of Open.
        var parent = new Parent();
        var control = new MultiBuildPreviewControl(shown, parent,
            new(new ImageService(camera, context.ExplosionsManager), FranchiseData.Default()));
        var view = new OpenView(context, set, name, null, control);
        parent.View = view.View;
        return (view, shown, context);
    }

    /// <summary>Passes events on to the view, such as those of the tick.</summary>
    private sealed class Parent : IMediator
    {
        public IControl? View { get; set; }
        /// <summary>
        /// Events that come before the view is set are dropped.
        /// </summary>
        public void Notify(EventArgument argument) => View?.Notify(argument);
    }
}
