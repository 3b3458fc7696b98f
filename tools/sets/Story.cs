/*
 * Writes the JSON that tells the instructions what to show around and between the building steps.
 * The public Write makes one file per language, and Tell turns the steps of each instruction into
 * a list of pictures, films, bag openings and step ranges. The pictures and the film themselves
 * are made by the main program, which takes their names from the methods here, so that references
 * and files agree.
 */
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

    /// <summary>The film's own first picture, which is shown until the film has been opened.</summary>
    public static string CoverOf(SetFolder folder) => $"{folder.Number}_film.png";
    public static bool HasFilm(BuildingSet set) => set.Instructions.Any(static made => HasFilm(made.Root));

    public static string CardOf(SetFolder folder) => $"{folder.Number}_card.png";
    /// <summary>
    /// The first language, which is en-GB if present, decides for the whole set. First throws if
    /// the set has no texts at all.
    /// </summary>
    public static bool HasCard(SetFolder folder) => folder.Texts().First().Words.ContainsKey("STORY/CARD");

    /// <summary>Writes the story in English, and in each other language if it has texts.</summary>
    public static void Write(SetFolder folder, BuildingSet set)
    {
        // Without a card the story contains no words, so one language is enough. Other codes are
        // only put in lower case: de-DE becomes de-de.
        foreach (var (language, words) in HasCard(folder) ? folder.Texts() : folder.Texts().Take(1))
            Write(folder, set, language == "en-GB" ? "en-us" : language.ToLowerInvariant(), words);
    }

    private static void Write(SetFolder folder, BuildingSet set, string language, Dictionary<string, string> words)
    {
        var id = Recipe.IdOf(folder);
        // Set 12345 outside a bundle gets 12345.12345M.1.en-us.json. Unless the whole set is a
        // story, only instructions with a film are listed. Null values, such as missing choices,
        // are left out of the file by Recipe.Readable.
        folder.Write($"{folder.Number}.{id}.{Recipe.Revision}.{language}.json", JsonSerializer.Serialize(new
        {
            ProductNumber = folder.Number,
            BuildingInstructionId = id,
            Recipe.Revision,
            Paths = set.Instructions.Where(made => set.IsStory || HasFilm(made.Root))
                .Select(made => new { made.Name, Uuid = made.Id, Story = Tell(folder, made.Root, set.IsStory, words) }),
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

    private static List<object> Tell(SetFolder folder, SubBuild root, bool withBags, Dictionary<string, string> words)
    {
        // Asked again for each language: one without this key gets no headline and no subtitle
        // button. One that has it must also have STORY/HEADLINE and STORY/SUBTITLE, or the lookup
        // throws.
        var texts = words.ContainsKey("STORY/CARD");
        List<object> story =
        [
            new { Type = "Image", LinkType = "Before", Cover = PictureOf(folder), Augmentations = texts ? Around(folder, words) : null },
        ];
        // Taken out first, so that it can neither begin nor end a range.
        var steps = root.StepsInOrder.Where(step => step.Id != "step-0").ToList();
        // Each round handles one range and moves first behind it, so every remaining step falls
        // into exactly one range.
        for (var first = 0; first < steps.Count;)
        {
            // A range ends before a step with a film and, with bags, before a change of bag. Take
            // steps A and B in bag 1, C with a film in bag 1, and D in bag 2: the ranges are A to
            // B, C, and D; without bags, A to B and C to D.
            var last = first;
            while (last + 1 < steps.Count && !steps[last + 1].HasFilm && (!withBags || steps[last + 1].Bag == steps[first].Bag)) last++;
            // The film is added before its range, so it comes ahead of the step that carries it.
            if (steps[first].HasFilm)
                story.Add(new
                {
                    Type = "Video",
                    LinkType = "Between",
                    Url = $"sets/{folder.Number}/{FilmOf(folder)}",
                    Cover = CoverOf(folder),
                    TrackingName = folder.Number,
                    VideoCanBePaused = true,
                    ShowMuteButton = true,
                    ShowSubtitleButton = texts ? true : (bool?)null,
                });
            // Comparing with the step before keeps a film in the middle of a bag from opening that
            // bag twice: in the example above, C adds no opening, but D does. Steps with bag 0
            // have none.
            if (withBags && steps[first].Bag > 0 && (first == 0 || steps[first - 1].Bag != steps[first].Bag))
                story.Add(new { Type = "BagOpening", BagNumber = $"{steps[first].Bag}" });
            // For a single step, both ends are the same.
            story.Add(new { Type = "StepRange", StartStepUuid = steps[first].Id, EndStepUuid = steps[last].Id });
            first = last + 1;
        }
        return story;
    }

    /// <summary>The headline above the first picture, and the button that opens a card.</summary>
    private static object[] Around(SetFolder folder, Dictionary<string, string> words) =>
    [
        new { Type = "Headline", Text = Text(words["STORY/HEADLINE"]), Subtitle = Text(words["STORY/SUBTITLE"]) },
        new
        {
            Type = "Popups",
            CenterTriggerButton = new
            {
                Headline = Text(words["STORY/CARD"]),
                BackgroundImageReference = new { Url = CardOf(folder) },
            },
        },
    ];

    private static object Text(string text) => new { Text = text };
}
