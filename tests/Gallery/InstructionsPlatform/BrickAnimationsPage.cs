using Engine.Controls;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Testing.BrickAnimations;
using InstructionsPlatform.TimelineView;
using ProductGlue;

namespace Gallery.InstructionsPlatform;

/// <summary>From where the bricks of a step fly in, to be changed by hand.</summary>
public sealed class BrickAnimationsPage : StepsPage
{
    private DeveloperTools? tools;

    public override string Title => "Editor of how bricks fly in";
    public override double BestAfter => 6;

    public override IEnumerable<PageState> States =>
    [
        new("Next", Next),
        new("Choose a direction", () => Root.FindBelow<BrickAnimationsEditorPresentation>()!.OpenDirectionSelector(1)),
        new("Play", () => tools?.Hear(new RefreshButtonTappedEvent())),
        new("Away and back", () => tools?.Editor?.Toggle()),
    ];

    public override void Notify(EventArgument argument)
    {
        base.Notify(argument);
        tools?.Hear(argument);
    }

    private protected override async Task Begin()
    {
        await Load("81201");
        tools = new(new(this, this), Root.Rect, View!);
        View!.GoToStep("4");
        tools.Editor!.Show();
    }
}
