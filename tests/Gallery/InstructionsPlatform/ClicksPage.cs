/*
 * Loads one of two sets and goes to its first step that has a click icon. Both sets must contain
 * such a step, since First throws when nothing matches.
 */
namespace Gallery.InstructionsPlatform;

/// <summary>Two parts that click together, with a sign that stays beside them.</summary>
public sealed class ClicksPage : StepsPage
{
    public override string Title => "Where bricks click together";
    public override double BestAfter => 14;

    public override IEnumerable<PageState> States =>
        [new("Dragon", () => _ = Open("81304")), new("Mill", () => _ = Open("81301")), new("Next", Next)];

    private protected override Task Begin() => Open("81304");

    private async Task Open(string set)
    {
        await Load(set, set == "81304" ? "Meadow Dragon" : "Hill Mill");
        View!.GoToStep(Timeline!.TimelineData.Steps.First(static step => step.HasClickIcon).Name!);
    }
}
