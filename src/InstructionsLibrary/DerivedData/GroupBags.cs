using System.Globalization;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace InstructionsLibrary.DerivedData;

/// <summary>Up to version 6 of the format, the bags are written as a system of brick groups.</summary>
internal static class GroupBags
{
    public static void Take(BuildingExperience experience)
    {
        var at = experience.BrickGroupsSystems.FindIndex(system => system.Name == "BOMBags");
        if (at < 0) return;
        var groups = experience.BrickGroupsSystems[at].Groups;
        experience.BrickGroupsSystems.RemoveAt(at);

        var numbered = experience.Bags.Numbered;
        var namesAreNumbers = groups is [var first, ..] && ParseNumber(first.Name) is not null;
        var count = 0u;
        foreach (var group in groups)
        {
            // A group keeps an empty place for a brick that the file does not have. A bag holds real bricks only.
            var bricks = group.Bricks.OfType<Brick>();
            if (group.Name == "Loose bricks")
            {
                experience.Bags.Loose.Bricks.AddRange(bricks);
                continue;
            }
            var number = namesAreNumbers ? ParseNumber(group.Name) ?? 1 : ++count;
            numbered.Add(new("", Bag.BagCategory.numbered, number, group.Name) { Bricks = [.. bricks] });
        }
        if (namesAreNumbers) experience.Bags.Numbered = [.. numbered.OrderBy(bag => bag.Number)];
    }

    private static uint? ParseNumber(string? text) =>
        uint.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : null;
}
