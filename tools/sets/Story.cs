using System.Text.Json;

namespace Sets;

/// <summary>What the instructions tell between the steps: a picture at the beginning, and each bag as it is opened.</summary>
internal static class Story
{
    public static string PictureOf(SetFolder folder) => $"{folder.Number}_story.png";

    public static void Write(SetFolder folder, BuildingSet set)
    {
        var id = Recipe.IdOf(folder);
        folder.Write($"{folder.Number}.{id}.{Recipe.Revision}.en-us.json", JsonSerializer.Serialize(new
        {
            ProductNumber = folder.Number,
            BuildingInstructionId = id,
            Recipe.Revision,
            Paths = set.Instructions.Select(made => new { made.Name, Uuid = made.Id, Story = Tell(folder, made.Root) }),
        }, Recipe.Readable) + "\n");
    }

    private static List<object> Tell(SetFolder folder, SubBuild root)
    {
        List<object> story = [new { Type = "Image", LinkType = "Before", Cover = PictureOf(folder) }];
        var steps = root.StepsInOrder.Where(step => step.Id != "step-0").ToList();
        for (var first = 0; first < steps.Count;)
        {
            var last = first;
            while (last + 1 < steps.Count && steps[last + 1].Bag == steps[first].Bag) last++;
            if (steps[first].Bag > 0) story.Add(new { Type = "BagOpening", BagNumber = $"{steps[first].Bag}" });
            story.Add(new { Type = "StepRange", StartStepUuid = steps[first].Id, EndStepUuid = steps[last].Id });
            first = last + 1;
        }
        return story;
    }
}
