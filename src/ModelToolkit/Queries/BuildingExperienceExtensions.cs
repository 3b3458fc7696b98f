using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace ModelToolkit.Queries;

/// <summary>Which brick comes out of which bag.</summary>
public static class BuildingExperienceExtensions
{
    public static List<Bag> GetBags(this BuildingExperience experience) => experience.Bags.Numbered;

    public static Bag? GetBagForBrick(this BuildingExperience experience, Brick brick) =>
        experience.GetBags().Find(bag => bag.Bricks.Contains(brick));

    public static Bag? GetBagById(this BuildingExperience experience, uint number) =>
        experience.GetBags().Find(bag => bag.Number == number);

    /// <exception cref="InvalidOperationException">There is no bag of that number.</exception>
    public static List<Brick> GetBricksForBag(this BuildingExperience experience, uint number) =>
        experience.GetBags().First(bag => bag.Number == number).Bricks;

    public static List<Bag> GetBagsForSubBuild(this BuildingExperience experience, SubBuild subBuild) =>
        [.. subBuild.GetBricks().SelectMany(brick => experience.GetBags().Where(bag => bag.Bricks.Contains(brick))).Distinct()];

    /// <summary>The first bag of each brick, or null.</summary>
    public static Dictionary<Brick, Bag?> GetBrickBagMapping(this BuildingExperience experience, IEnumerable<Brick> bricks)
    {
        var bagOf = new Dictionary<Brick, Bag>();
        foreach (var bag in experience.GetBags())
            foreach (var brick in bag.Bricks) bagOf.TryAdd(brick, bag);
        return bricks.Distinct().ToDictionary(brick => brick, bagOf.GetValueOrDefault);
    }

    /// <summary>
    /// Gives the loose bricks to the bags by number: each to the bag that is being built from when the brick's turn comes.
    /// </summary>
    /// <exception cref="ArgumentException">A brick lies in two numbered bags.</exception>
    public static Dictionary<uint, List<Brick>> GetLooseBrickBagMapping(this BuildingExperience experience, SubBuild subBuild)
    {
        var loose = experience.Bags.Loose.Bricks.ToList();
        // In older files, several bags can have the same number.
        var given = experience.GetBags().Select(static bag => bag.Number).Distinct().ToDictionary(number => number, _ => new List<Brick>());
        var bagOf = new Dictionary<string, uint>();
        foreach (var bag in experience.GetBags())
            foreach (var brick in bag.Bricks) bagOf.Add(brick.PersistentId ?? "", bag.Number);

        uint current = 0;
        foreach (var step in subBuild.ChronologicalSteps)
        {
            foreach (var brick in step.GetBricksFromInBricks())
                if (bagOf.TryGetValue(brick.PersistentId ?? "", out var number)) current = number;
            if (current == 0) continue;
            foreach (var brick in step.GetBricksFromInBricks().Concat(step.GetBricksFromMultibuilds()))
            {
                var at = loose.FindIndex(one => one.PersistentId == brick.PersistentId);
                if (at < 0) continue;
                given[current].Add(loose[at]);
                loose.RemoveAt(at);
            }
            if (loose.Count == 0) break;
        }
        return given;
    }
}
