using System.Diagnostics;

namespace Journeys.Walks;

/// <summary>
/// A walk as it is written down: what is given, a line "begin", and the steps, one a line. A first line with "#" says why it is only
/// taken on demand: "# waits for: " names faults that nobody has mended yet.
/// </summary>
internal sealed record WalkScript(WalkKind Kind, IReadOnlyList<string> Setting, IReadOnlyList<string> Steps)
{
    private const string Begin = "begin";

    /// <summary>The minutes after which a fault is described by the shortest walk found until then.</summary>
    private const double LongestShortening = 4;

    public static bool IsOnDemand(string file) => File.ReadLines(file).First().StartsWith('#');

    public static WalkScript Read(WalkKind kind, string file)
    {
        string[] lines = [.. File.ReadLines(file).Where(static line => line.Length > 0 && line[0] != '#')];
        var begin = Array.IndexOf(lines, Begin);
        return new(kind, lines[..begin], lines[(begin + 1)..]);
    }

    public void Write(string file, string fault) => File.WriteAllLines(file, ["# waits for: " + fault, .. Setting, Begin, .. Steps]);

    /// <summary>Drops steps as long as the fault still appears.</summary>
    public WalkScript Shorten(string fault)
    {
        var (best, clock) = (WalkCourse.Take(this, fault), Stopwatch.StartNew());
        if (!best.Found.ContainsKey(fault)) return this; // it depends on more than the steps
        for (var size = best.Script.Steps.Count / 2; size > 0; size /= 2)
        {
            for (var at = 0; at < best.Script.Steps.Count && clock.Elapsed.TotalMinutes < LongestShortening;)
            {
                var steps = best.Script.Steps;
                var shorter = WalkCourse.Take(this with { Steps = [.. steps.Take(at), .. steps.Skip(at + size)] }, fault);
                if (shorter.Found.ContainsKey(fault)) best = shorter;
                else at += size;
            }
        }
        return best.Script;
    }
}
