using System.Globalization;

namespace Journeys;

/// <summary>
/// Whichever figures come and go, no screen holds a child, every figure can be connected again, and every coin counts once.
/// </summary>
public sealed class ThreeFiguresTests
{
    private const int EveningsOfARun = 250;

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Three_figures_come_and_go_at_random(int seed) => PlayEvenings(seed, 4);

    /// <summary>Each of the three figures comes once and goes once: 90 orders. Run it with -explicit only.</summary>
    [Theory(Explicit = true)]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void Three_figures_come_and_go_in_every_order(int friends)
    {
        using var journey = new Journey();
        var figures = new ThreeFigures(journey, friends);
        foreach (var order in Orders([])) figures.PlayFromOff(order);
    }

    /// <summary>
    /// Takes about half an hour. Run it with -explicit only -method Journeys.ThreeFiguresTests.Ten_thousand_evenings.
    /// COMPANION_TEST_RUNS=0-9 plays only the first 10 of its 40 runs.
    /// </summary>
    [Fact(Explicit = true)]
    public void Ten_thousand_evenings()
    {
        var range = (Environment.GetEnvironmentVariable("COMPANION_TEST_RUNS") ?? "0-39").Split('-');
        var failures = new List<string>();
        for (var run = Number(range[0]); run <= Number(range[1]); run++)
        {
            try { PlayEvenings(run, EveningsOfARun); }
            catch (Exception error) { failures.Add($"Run {run}: {error.Message}"); }
            Console.WriteLine($"Run {run}: {failures.Count} failures so far. {(failures.Count > 0 ? failures[^1] : "")}");
        }
        Assert.Empty(failures);

        static int Number(string text) => int.Parse(text, CultureInfo.InvariantCulture);
    }

    private static void PlayEvenings(int seed, int count)
    {
        using var journey = new Journey();
        var figures = new ThreeFigures(journey, seed);
        for (var evening = 0; evening < count; evening++) figures.PlayAnyOrder();
    }

    /// <summary>All orders in which each of the numbers 0 to 2 occurs twice.</summary>
    private static IEnumerable<int[]> Orders(int[] begun) => begun.Length == 6 ? [begun]
        : Enumerable.Range(0, 3).Where(next => begun.Count(each => each == next) < 2).SelectMany(next => Orders([.. begun, next]));
}
