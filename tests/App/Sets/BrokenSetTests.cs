using App.Sets;
using Engine;
using Engine.Storage;

namespace App.Tests.Sets;

public sealed class BrokenSetTests : IDisposable
{
    private const string Broken = "81201", Whole = "81301";

    private readonly string before = Folders.Packaged;
    private readonly EngineRun run;

    public BrokenSetTests()
    {
        Folders.Packaged = Directory.CreateTempSubdirectory("companion-sets-").FullName;
        run = EngineRun.StartByHand();
    }

    public void Dispose()
    {
        run.Dispose();
        Directory.Delete(Folders.Packaged, recursive: true);
        Folders.Packaged = before;
    }

    [Theory]
    [InlineData("\"skuNumber\": 81201,", "")]
    [InlineData("81201,", "8120,")]
    [InlineData("81201,", "-8120,")]
    [InlineData("\"exercises\": [", "\"exercises\": [null,")]
    [InlineData("\"lessons\": [", "\"lessons\": [null,")]
    [InlineData("\"lessons\"", "\"lesson\"")]
    [InlineData("\"Grass\"", "\"Gras\"")]
    [InlineData("\"Grass\"", "99")]
    [InlineData("03/02/2026", "in spring")]
    [InlineData("{", "")]
    public void A_broken_set_costs_only_itself_and_the_log_names_its_file(string text, string instead)
    {
        foreach (var set in (string[])[Broken, Whole])
        {
            var document = File.ReadAllText(Path.Combine(before, "sets", set, "set.json"));
            var folder = Directory.CreateDirectory(Path.Combine(Folders.Packaged, "sets", set)).FullName;
            File.WriteAllText(Path.Combine(folder, "set.json"), set == Broken ? document.Replace(text, instead) : document);
        }
        Assert.Equal([Whole], new ContentIndex().All.Values.Select(static set => set.ContentIdentifier));
        Assert.Contains($"sets/{Broken}/set.json", Assert.Single(LoggedErrors.Take()).Text);
    }
}
