/*
 * Jumps to the first step of a set that fits a condition, one condition for each kind of moment.
 * Go lands on the step directly, while Come stops one step earlier and then moves on, so that the
 * transition into the step is played as well.
 */
using InstructionsPlatform.Steps;

namespace Gallery.InstructionsPlatform;

/// <summary>The small dragon's path, which has each kind of building moment once.</summary>
public sealed class MomentsPage : StepsPage
{
    public override string Title => "Each kind of moment in one small set";
    public override double BestAfter => 14;

    private protected override IReadOnlyList<int> OpenedBags => [1, 2];

    public override IEnumerable<PageState> States =>
    [
        new("Alignment", () => Go(static step => step.HasAlignmentValidation)),
        new("Sticker", () => Come(static step => step.HasSticker)),
        new("Right and wrong", () => Go(static step => step.HasRightVsWrong)),
        new("Several copies", () => Come(static step => step.FindParentMultiBuild() is not null)),
        new("Closer look", () => Go(static step => step.AdvancedCallouts is not null)),
        new("Sub-build", () => Come(static step => step.Parent is { IsRootSubBuild: false, IsMultiBuild: false })),
        new("Click", () => Go(static step => step.HasClickIcon)),
        new("Own choice", () => Go(static step => step.HasCustomization)),
        new("End", () => Come(static step => step.IsLastInCurrentTimeline)),
        new("Next", Next),
    ];

    private protected override async Task Begin()
    {
        await Load("81304", "Meadow Dragon");
        Go(static step => step.HasAlignmentValidation);
    }

    /// <summary>Goes to the wanted step from the one before it, with all animations.</summary>
    private void Come(Predicate<QbxfStep> wanted)
    {
        // If the wanted step has index 12, this opens 11, and Next then leads to 12.
        Go(wanted, before: 1);
        Next();
    }

    /// <summary>
    /// Takes the first match from the start of the timeline, wherever the page stands now, and does
    /// nothing if no step fits or no set is loaded. The value of before must not exceed the index
    /// found.
    /// </summary>
    private void Go(Predicate<QbxfStep> wanted, int before = 0)
    {
        if (Timeline?.TimelineData.Steps is { } steps && steps.FindIndex(wanted) is >= 0 and var at)
            View!.GoToStep(steps[at - before].Name!);
    }
}
