/*
 * Walks through the steps of a set that have easily mistaken parts, and clicks the buttons on
 * those parts to open their cards. Go moves from one such step to the next and remembers its place
 * in a field, independent of where the Next button leads.
 */
using Engine.Controls;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Steps;

namespace Gallery.InstructionsPlatform;

/// <summary>A step with parts that are easily mistaken; the button on such a part opens the card.</summary>
public sealed class LookAlikesPage : StepsPage
{
    /// <summary>
    /// Index of the step that Go found last, or −1 before the first search.
    /// </summary>
    private int at;

    public override string Title => "Which parts look like this one";
    public override double BestAfter => 8;

    public override IEnumerable<PageState> States =>
    [
        new("Ask", () => Root.FindBelow<ConflictingElementsButton>()?.Get<Button>()?.Click()),
        new("Ask for the last", () => Root.AllBelow<ConflictingElementsButton>().LastOrDefault()?.Get<Button>()?.Click()),
        new("Next", Next),
        new("Next step with such parts", Go),
        new("Step with a measured part",
            () => View?.GoToStep(Timeline!.TimelineData.Steps.First(static step => step.AlignmentConflicts.Count > 0).Name!)),
        new("In real size",
            () => Root.AllBelow<Button>()
                .Find(static one => one.Object.Name.StartsWith("AlignmentElementButton", StringComparison.Ordinal))?.Click()),
    ];

    private protected override async Task Begin()
    {
        at = -1;
        await Load("81201");
        Go();
    }

    private void Go()
    {
        // Searches only after the last find, so from −1 it starts at index 0. When no further step
        // matches, FindIndex gives −1 and the page stays where it is; it does not start over.
        if (Timeline?.TimelineData.Steps is not { } steps
            || steps.FindIndex(at + 1, static step => step.HasConflictingBricks()) is not (>= 0 and var next)) return;
        at = next;
        View!.GoToStep(steps[at].Name!);
    }
}
