/*
 * Runs 1,000 random upgrade trials one after the other, prints a table with a row for each pair of
 * image and fault, and checks the totals. The trials all finish before the table starts, and both
 * the rows and the totals are counted from the same array of outcomes.
 */
using System.Diagnostics;
using FigureSimulator.Tests;

namespace Benchmarks.DeviceSdk;

/// <summary>
/// The results of 1,000 upgrades with random faults. Wanted: each ended as reported, no toy runs a wrong byte, and each can
/// be upgraded again.
/// </summary>
internal sealed class ThousandUpgrades : IBenchmark
{
    private const int Upgrades = 1000;

    public void Run()
    {
        var watch = Stopwatch.StartNew();
        // The seed changes from run to run, and so do the faults.
        using var trials = new UpgradeTrials(seed: Environment.TickCount);
        // ToArray runs each trial once; a lazy sequence would repeat the upgrades at every count
        // below.
        var outcomes = Enumerable.Range(0, Upgrades).Select(_ => trials.RunRandom()).ToArray();
        Console.WriteLine($"  {"Image",-15} {"Fault",-18} {"Upgrades",8} {"As stated",10} {"Wrong bytes",12} {"Toys lost",10}  Ended");
        foreach (var group in outcomes.GroupBy(outcome => (outcome.Target, outcome.Fault)).OrderBy(group => group.Key))
        {
            // Lists each different ending once; an empty one would be invisible in the table.
            var endings = string.Join("; ",
                group.Select(outcome => outcome.Ended).Distinct().Select(ended => ended == "" ? "in silence" : ended));
            Console.WriteLine(
                $"  {group.Key.Target,-15} {group.Key.Fault,-18} {group.Count(),8} {group.Count(outcome => outcome.IsAsStated),10} " +
                    $"{group.Count(outcome => outcome.IsWrongAccepted),12} {group.Count(outcome => outcome.IsLost),10}  {endings}");
        }
        var asStated = outcomes.Count(outcome => outcome.IsAsStated);
        var wrong = outcomes.Count(outcome => outcome.IsWrongAccepted);
        var lost = outcomes.Count(outcome => outcome.IsLost);
        // A single deviating outcome breaks the limit. The width 34 spans the two columns above:
        // 15 + 1 + 18.
        Limits.Check((asStated, wrong, lost) == (Upgrades, 0, 0),
            $"  {"All",-34} {Upgrades,8} {asStated,10} {wrong,12} {lost,10}  in {watch.Elapsed.TotalSeconds:N0} s");
    }
}
