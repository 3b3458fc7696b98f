/*
 * Opens the editor for the flight of bricks on step 4 of a set and offers its direction selector,
 * replay and toggle as page states.
 */
using InstructionsPlatform.DeveloperTools.BrickAnimations;

namespace Gallery.InstructionsPlatform;

/// <summary>The developers' tool that changes from where the bricks of a step fly in.</summary>
public sealed class BrickAnimationsPage : DeveloperToolsPage
{
    public override string Title => "Editor of how bricks fly in";
    public override double BestAfter => 6;

    public override IEnumerable<PageState> States =>
    [
        new("Next", Next),
        new("Choose a direction", () => Root.FindBelow<BrickAnimationsEditorPresentation>()!.OpenDirectionSelector(1)),
        new("Play", () => Tools?.Hear(new RefreshButtonTappedEvent())),
        new("Away and back", () => Tools?.Editor?.Toggle()),
    ];

    private protected override async Task Begin()
    {
        // Has to finish before the lines below, which use the loaded view and editor; the step is
        // chosen before the editor appears.
        var tools = await LoadWithTools("81201");
        View!.GoToStep("4");
        tools.Editor!.Show();
    }
}
