using System.Diagnostics;
using System.Globalization;
using System.Runtime.CompilerServices;

namespace Journeys.Walks;

/// <summary>
/// Whatever a child does, in any order, it always finds a way on and is never told what is not so; afterwards the obvious leads to where it
/// wants to be. tests/Journeys/README.md tells how to take many walks.
/// </summary>
public sealed class WalkTests
{
    /// <summary>The short walks, by kind and name.</summary>
    public static IEnumerable<TheoryDataRow<string, string>> ShortWalks =>
        from file in Directory.GetFiles(Here(), "*.walk", SearchOption.AllDirectories).Order()
        let name = Path.GetFileNameWithoutExtension(file)
        select new TheoryDataRow<string, string>(KindOf(file), name) { Explicit = WalkScript.IsOnDemand(file) };

    [Theory]
    [InlineData("Figures", 1)]
    [InlineData("Field", 2)]
    [InlineData("Building", 43)]
    [InlineData("Family", 1)]
    public void A_child_never_gets_lost(string kind, int seed) => AssertFine(WalkCourse.Take(WalkKind.Named(kind), seed));

    [Theory]
    [MemberData(nameof(ShortWalks))]
    public void Mended_faults_stay_away(string kind, string name) =>
        AssertFine(WalkCourse.Take(WalkScript.Read(WalkKind.Named(kind), Path.Combine(Here(), kind, name + ".walk"))));

    /// <summary>Takes the seeds COMPANION_TEST_RUNS of a kind. Each new fault leaves a short walk in the folder COMPANION_WALKS.</summary>
    [Fact(Explicit = true)]
    public void Many_walks()
    {
        var kind = WalkKind.Named(Setting("COMPANION_WALK_KIND", "Figures"));
        var folder = Directory.CreateDirectory(Path.Combine(Setting("COMPANION_WALKS", AppContext.BaseDirectory), kind.Name)).FullName;
        var seeds = Array.ConvertAll(Setting("COMPANION_TEST_RUNS", "1-100").Split('-'), int.Parse);
        var minutes = double.Parse(Setting("COMPANION_TEST_MINUTES", "1000"), CultureInfo.InvariantCulture);
        var clock = Stopwatch.StartNew();
        Dictionary<string, int> faults = [];
        for (var seed = seeds[0]; seed <= seeds[^1] && clock.Elapsed.TotalMinutes < minutes; seed++)
        {
            var course = WalkCourse.Take(kind, seed);
            var found = string.Join("; ", course.Found.Keys);
            Console.WriteLine($"{clock.Elapsed:hh\\:mm\\:ss} walk {seed}: {course.Script.Steps.Count} steps {found}");
            foreach (var fault in course.Found.Keys)
            {
                faults[fault] = faults.GetValueOrDefault(fault) + 1;
                var file = Path.Combine(folder, string.Concat(fault.Split(Path.GetInvalidFileNameChars())).Replace(' ', '-') + ".walk");
                if (File.Exists(file)) continue;
                course.Script.Write(file, fault); // at once, so that other processes shorten other faults
                course.Script.Shorten(fault).Write(file, fault);
            }
        }
        Tell("How often each page was opened (→), and each fault looked for:", WalkTruth.Looks);
        Tell($"Faults that were found: {faults.Count}", faults);
        Assert.Empty(faults);

        static void Tell(string title, Dictionary<string, int> counts)
        {
            Console.WriteLine(title);
            foreach (var (what, count) in counts.OrderBy(static one => one.Value)) Console.WriteLine($"{count,9} × {what}");
        }
    }

    /// <summary>Takes the walk in the file COMPANION_WALK, and prints its course.</summary>
    [Fact(Explicit = true)]
    public void One_walk()
    {
        var course = WalkCourse.Take(ReadOne(out _));
        Console.WriteLine(course.Text);
        AssertFine(course);
    }

    /// <summary>Drops all steps from the file COMPANION_WALK that its first fault does not need.</summary>
    [Fact(Explicit = true)]
    public void Shorten_one_walk()
    {
        var script = ReadOne(out var file);
        var fault = WalkCourse.Take(script).Found.Keys.First();
        script.Shorten(fault).Write(file, fault);
    }

    private static string Setting(string name, string otherwise) => Environment.GetEnvironmentVariable(name) ?? otherwise;

    /// <summary>The kind is that of the file's folder, or COMPANION_WALK_KIND.</summary>
    private static WalkScript ReadOne(out string file)
    {
        file = Setting("COMPANION_WALK", "");
        return WalkScript.Read(WalkKind.Named(Setting("COMPANION_WALK_KIND", KindOf(file))), file);
    }

    private static void AssertFine(WalkCourse course) => Assert.True(course.Found.Count == 0, course.ToString());
    private static string KindOf(string file) => Path.GetFileName(Path.GetDirectoryName(file))!;
    private static string Here([CallerFilePath] string file = "") => Path.GetDirectoryName(file)!;
}
