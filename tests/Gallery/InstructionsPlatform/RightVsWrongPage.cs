/*
 * Opens the first step that has a right and a wrong way, either directly or by way of the step
 * before it.
 */
namespace Gallery.InstructionsPlatform;

/// <summary>A step that shows the right way to build it next to a wrong one.</summary>
public sealed class RightVsWrongPage : StepsPage
{
    public override string Title => "The right way and the wrong one";
    public override double BestAfter => 10;

    public override IEnumerable<PageState> States =>
    [
        new("At once", () => Go(0)),
        new("From the step before", () =>
        {
            Go(-1);
            Next();
        }),
        new("Next", Next),
    ];

    private protected override async Task Begin()
    {
        await Load("81301");
        Go(0);
    }

    /// <summary>
    /// Adds the offset to the index of that step: if it is 7, Go(-1) opens step 6, and Next can
    /// then lead into it.
    /// </summary>
    private void Go(int from)
    {
        if (Timeline?.TimelineData.Steps is { } steps)
            View!.GoToStep(steps[steps.FindIndex(static step => step.HasRightVsWrong) + from].Name!);
    }
}
