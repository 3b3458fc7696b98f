/*
 * Runs through the list of sets in the complete timeline view. Begin chooses the first set and
 * LoadNext the one after it, both through the inherited Load. LoadNext is called by a state, or by
 * Notify when a path is completed or the timeline is left.
 */
using Engine.Objects;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.TimelineView;

namespace Gallery.InstructionsPlatform;

/// <summary>A whole set to build, from the first step to the last.</summary>
public sealed class TimelineViewPage : StepsPage
{
    private int set;

    public override string Title => "Build a set, step by step";
    public override double BestAfter => 6;

    public override IEnumerable<PageState> States =>
    [
        new("Next", Next),
        new("Step 10", () => View?.GoToStep("10")),
        new("Step 30", () => View?.GoToStep("30")),
        new("Last step", () => View?.Notify(new SliderDragEventArgument { SliderIndex = int.MaxValue })),
        new("Finish", () =>
        {
            View?.Notify(new SliderDragEventArgument { SliderIndex = int.MaxValue });
            View?.Notify(new BackButtonClickedEventArgument());
            View?.Notify(new NextButtonClickedEventArgument());
        }),
        new("How to turn it", () => Scenes.FindAny<ZoomPanRotateTutorialPresentation>()?.Show()),
        new("Next set", () => _ = LoadNext()),
    ];

    public override void Notify(EventArgument argument)
    {
        // These two events end here; everything else must reach the base class, which creates the
        // requested controls.
        if (argument is PathCompleteEventArgument or ExitTimelineEventArgument) _ = LoadNext();
        else base.Notify(argument);
    }

    private protected override Task Begin()
    {
        set = SetTimeline.Sets.ToList().IndexOf("81201");
        return Load(SetTimeline.Sets[set]);
    }

    private Task LoadNext()
    {
        // The remainder leads from the last set back to the first: with 5 sets, index 4 is
        // followed by 0.
        set = (set + 1) % SetTimeline.Sets.Count;
        return Load(SetTimeline.Sets[set]);
    }
}
