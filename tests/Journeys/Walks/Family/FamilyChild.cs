using App;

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

    public override string Choose(Random random) => Screen == UiScreenType.Popup && random.Next(4) == 0
        ? Any(random, ["yes", "yes", "no", "back"])
        : ChooseAnything(random);

    private string ChooseAnything(Random random) => random.Next(190) switch
    {
        < 14 => "in " + Any(random, children),
        < 20 => "out",
        < 36 => $"earn {random.Next(1, 100)}",
        < 44 => "learn " + Any(random, exercises),
        < 52 => "add " + Any(random, sets),
        < 60 => "remove " + Any(random, sets),
        < 64 => $"build {Any(random, [.. FamilyWalk.Paths.Keys])} {random.Next(1, 4)}",
        < 66 => $"finish {Any(random, [.. FamilyWalk.Paths.Keys])}{Any(random, ["", " quits"])}",
        < 74 => $"photo P{++photos}",
        < 82 when walk.Truth.Titles is { Count: > 0 } titles => "share " + Any(random, titles),
        < 86 => "reset",
        < 88 => "delete",
        < 96 => "device " + Any(random, [FamilyWalk.FirstDevice, FamilyWalk.SecondDevice]),
        < 100 => random.Next(2) == 0 ? "kill" : "quit",
        < 108 => $"{Any(random, ["slow", "lose"])} {Any(random, FamilyWalk.Places)}",
        < 110 => "network off",
        < 115 => "calm",
        < 119 => "begin-in " + Any(random, children),
        < 122 => "begin-out",
        < 125 when walk.Truth.Titles is { Count: > 0 } titles => "refuse " + Any(random, titles),
        < 127 => $"{Any(random, ["forbid", "allow"])} {Any(random, children)}",
        < 130 => $"clock {Any(random, ["-4000", "-90", "-10", "10", "90", "4000"])}",
        < 136 => "ask reset",
        < 140 => "ask remove " + Any(random, sets),
        < 143 when walk.Truth.Titles is { Count: > 0 } titles => "ask discard " + Any(random, titles),
        < 145 => "ask share",
        < 146 => "ask restore",
        < 148 => "forget-in",
        < 151 => "find-page " + Any(random, children),
        < 153 => "account",
        < 155 => "link 371/81101/update",
        < 157 => "video " + Any(random, [.. FamilyWalk.Paths.Keys]),
        < 158 => "leave-reset",
        < 162 => $"post {random.Next(3)}",
        < 166 => "heart",
        < 168 => $"late {Any(random, [.. FamilyWalk.Paths.Keys])} {Any(random, children)}",
        < 170 => "report",
        < 173 => $"weeks {random.Next(1, 6)}",
        < 178 => "weak",
        < 187 => Any(random, [$"like {random.Next(3)}", $"block {random.Next(3)}", "unblock"]),
        _ => "language " + Any(random, ["en-GB", "de-DE", "fr-FR", "ja-JP"]),
    };

    public override void DoTheObvious()
    {
        walk.Take("calm");
        // What the first device has still to send, the second one hears at another visit.
        string[] again = walk.Truth.HasDoubts ? [FamilyWalk.SecondDevice] : [];
        foreach (var device in (string[])[FamilyWalk.SecondDevice, FamilyWalk.FirstDevice, .. again])
        {
            walk.Take("device " + device);
            foreach (var child in children) walk.Take("in " + child);
        }
    }
}
