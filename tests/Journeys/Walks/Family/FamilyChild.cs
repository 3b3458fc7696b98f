namespace Journeys.Walks.Family;

/// <summary>
/// Earns, builds, makes and shares, and hands the device on. Afterwards everybody looks at what they have, on both devices.
/// </summary>
internal sealed class FamilyChild(FamilyWalk walk) : WalkChild(walk)
{
    private static readonly string[] children = ["Mika", "Noor"], sets = ["81201", "81301", "81302"], exercises = ["901", "902", "903"];

    private int photos;

    public override double LongestPause => 2;

    public static IEnumerable<string> MakeSetting(Random random)
    {
        yield return random.Next(4) == 0 ? "phone" : "tablet";
    }

    public override string Choose(Random random) => random.Next(100) switch
    {
        < 14 => "in " + Any(random, children),
        < 20 => "out",
        < 34 => $"earn {random.Next(1, 100)}",
        < 40 => "learn " + Any(random, exercises),
        < 48 => "add " + Any(random, sets),
        < 54 => "remove " + Any(random, sets),
        < 62 => $"build {Any(random, [.. FamilyWalk.Paths.Keys])} {random.Next(1, 4)}",
        < 66 => $"finish {Any(random, [.. FamilyWalk.Paths.Keys])}{Any(random, ["", " quits"])}",
        < 74 => $"photo P{++photos}",
        < 82 when walk.Truth.Titles is { Count: > 0 } titles => "share " + Any(random, titles),
        < 86 => "reset",
        < 88 => "delete",
        < 96 => "device " + Any(random, [FamilyWalk.FirstDevice, FamilyWalk.SecondDevice]),
        _ => random.Next(2) == 0 ? "kill" : "quit",
    };

    public override void DoTheObvious()
    {
        foreach (var device in (string[])[FamilyWalk.SecondDevice, FamilyWalk.FirstDevice])
        {
            walk.Take("device " + device);
            foreach (var child in children) walk.Take("in " + child);
        }
    }
}
