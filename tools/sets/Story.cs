using System.Text.Json;
using Sets.Pictures;

namespace Sets;

/// <summary>
/// Writes what the instructions show between the steps: a picture at the beginning, each bag as it is opened, and the set's film;
/// also the choices at the end.
/// </summary>
internal static class Story
{
    public static string PictureOf(SetFolder folder) => $"{folder.Number}_story.png";

    public static string FilmOf(SetFolder folder) => $"{folder.Number}_film.webm";
    public static bool HasFilm(BuildingSet set) => set.Instructions.Any(static made => HasFilm(made.Root));

    public static void Write(SetFolder folder, BuildingSet set)
    {
        var id = Recipe.IdOf(folder);
        folder.Write($"{folder.Number}.{id}.{Recipe.Revision}.en-us.json", JsonSerializer.Serialize(new
        {
            ProductNumber = folder.Number,
            BuildingInstructionId = id,
            Recipe.Revision,
            Paths = set.Instructions.Where(made => set.IsStory || HasFilm(made.Root))
                .Select(made => new { made.Name, Uuid = made.Id, Story = Tell(folder, made.Root, set.IsStory) }),
            StoryChoices = set.Options.Count == 0 ? null : new
            {
                ChoiceNodeUuid = BuildingSet.ChoiceNode,
                BackgroundImageUrl = ChoicePictures.BackgroundOf(folder),
                Choices = set.Options.Select((option, i) =>
                    new { ImageUrl = ChoicePictures.NameOf(folder, i), BiNodeUuid = BuildingSet.NodeOf(option) }),
            },
        }, Recipe.Readable) + "\n");
    }

    private static bool HasFilm(SubBuild root) => root.StepsInOrder.Any(static step => step.HasFilm);

    private static List<object> Tell(SetFolder folder, SubBuild root, bool withBags)
    {
        List<object> story = [new { Type = "Image", LinkType = "Before", Cover = PictureOf(folder) }];
        var steps = root.StepsInOrder.Where(step => step.Id != "step-0").ToList();
        for (var first = 0; first < steps.Count;)
        {
            var last = first;
            while (last + 1 < steps.Count && !steps[last + 1].HasFilm && (!withBags || steps[last + 1].Bag == steps[first].Bag)) last++;
            if (steps[first].HasFilm)
                story.Add(new
                {
                    Type = "Video",
                    LinkType = "Between",
                    Url = $"sets/{folder.Number}/{FilmOf(folder)}",
                    Cover = PictureOf(folder),
                    TrackingName = folder.Number,
                    VideoCanBePaused = true,
                    ShowMuteButton = true,
                });
            if (withBags && steps[first].Bag > 0 && (first == 0 || steps[first - 1].Bag != steps[first].Bag))
                story.Add(new { Type = "BagOpening", BagNumber = $"{steps[first].Bag}" });
            story.Add(new { Type = "StepRange", StartStepUuid = steps[first].Id, EndStepUuid = steps[last].Id });
            first = last + 1;
        }
        return story;
    }
}
