/*
 * Opens a set at its first step with a customization and drives the choice by clicking the
 * presentation's own buttons, found by object name.
 */
using Engine.Controls;
using InstructionsPlatform.Moments;

namespace Gallery.InstructionsPlatform;

/// <summary>A step that can be built in several ways.</summary>
public sealed class CustomisePage : StepsPage
{
    public override string Title => "Choose how a step is built";
    public override double BestAfter => 8;

    public override IEnumerable<PageState> States =>
    [
        new("All ways", () => Press("Ground")),
        new("The next way", () => Press("Cycle")),
        new("The third way", () =>
        {
            // The same press as for all ways comes first, then the button of the third; these
            // names count from zero.
            Press("Ground");
            Press("View 2");
        }),
        new("Next", Next),
    ];

    private protected override async Task Begin()
    {
        await Load("81202");
        View!.GoToStep(Timeline!.TimelineData.Steps.First(static step => step.HasCustomization).Name!);
    }

    /// <summary>
    /// Does nothing if no button has the name, but the presentation itself must exist.
    /// </summary>
    private void Press(string button) =>
        Root.FindBelow<BasicCustomizationPresentation>()!.Object.AllBelow<Button>().Find(one => one.Object.Name == button)?.Click();
}
