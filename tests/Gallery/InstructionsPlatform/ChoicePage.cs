/*
 * Loads a set together with the first choice of its story, then goes to the end of the path, where
 * the cards for going on appear.
 */
using Engine.Controls;
using Engine.Storage;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Utilities;

namespace Gallery.InstructionsPlatform;

/// <summary>The end of a path, where the child chooses one of several others to continue with.</summary>
public sealed class ChoicePage : StepsPage
{
    public override string Title => "How to go on at the end of a path";
    public override double BestAfter => 14;

    public override IEnumerable<PageState> States =>
    [
        new("Three ways", () => _ = Open("81304", "Meadow Dragon")),
        new("Two ways", () => _ = Open("81303", "Moon Manor")),
        new("Back", () => View?.Notify(new BackButtonClickedEventArgument())),
        new("Next", Next),
        new("Choose the first", () => Root.FindBelow<ChoiceCardItem>()?.Get<Button>()!.Click()),
    ];

    private protected override Task Begin() => Open("81304", "Meadow Dragon");

    /// <summary>
    /// The choice must be read before loading, because it is passed to Load. Only then does the
    /// timeline have steps: the last one is selected by name, and Next moves on from it.
    /// </summary>
    private async Task Open(string set, string path)
    {
        var story = ContentJson.Read<EnrichmentDataModel>(
            File.ReadAllText(Path.Combine(Folders.Packaged, "sets", set, $"{set}.{set}M.1.en-us.json")))!;
        await Load(set, path, new(new EnrichmentChoiceData(story.StoryChoices[0]), null));
        View!.GoToStep(Timeline!.TimelineData.Steps[^1].Name!);
        Next();
    }
}
