/*
 * Finds the film by way of the step after it: the page remembers the id of that step, goes there
 * and then sends a back click, which leads to the film. Begin must have loaded the set and stored
 * the id before ShowFilm can work.
 */
using DesignSystem.Buttons;
using Engine.Input;
using Engine.Objects;
using InstructionsPlatform.Media;
using InstructionsPlatform.Navigation;

namespace Gallery.InstructionsPlatform;

/// <summary>A set at the step that plays its film.</summary>
public sealed class FilmStepPage : StepsPage
{
    private string after = "";

    public override string Title => "A film between two steps";
    public override double BestAfter => 4;

    public override IEnumerable<PageState> States =>
    [
        new("The film", ShowFilm),
        new("Its buttons", static () => Hand.Tap(new(200, 200))),
        new("The step after it", Next),
        new("The step before it", () => View?.Notify(new BackButtonClickedEventArgument())),
        new("The picture before all steps", () => View!.GoToStep(Timeline!.TimelineData.EnrichmentData!.Paths[0].Story[0].GetTrackingId())),
        new("The picture's card", () => Scenes.FindAny<AugmentationsPresentation>()!.Object.AllBelow<ConfigurableButton>(Inactive.Include)
            .First(static button => button.Object.Name == "Center").Click()),
    ];

    private protected override async Task Begin()
    {
        await Load("81304", "Meadow Dragon");
        // The last range of steps in the first path's story begins right after the film, so its
        // first step serves as the landmark.
        after = Timeline!.TimelineData.EnrichmentData!.Paths[0].Story.OfType<global::InstructionsPlatform.Sets.StepRangesData>()
            .Last().StartStepUuid!;
        ShowFilm();
    }

    private void ShowFilm()
    {
        // Stops quietly while no set is loaded or if no named step has the id.
        if (Timeline?.TimelineData.Steps.Find(step => step.Id == after) is not { Name: { } name }) return;
        View!.GoToStep(name);
        View.Notify(new BackButtonClickedEventArgument());
    }
}
