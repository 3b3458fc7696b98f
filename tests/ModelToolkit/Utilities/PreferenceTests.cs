using System.Numerics;
using Engine;
using Engine.Storage;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class PreferenceTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    public sealed class Settings
    {
        public string? Name { get; set; }
        public DayOfWeek Day;
        public int[] Sizes = [];
    }

    [Fact]
    public void Objects_survive_and_a_damaged_one_costs_only_itself()
    {
        PrefsSerializer.Save("good", new Settings { Day = DayOfWeek.Friday, Sizes = [1, 2] });
        Assert.Equal("""{"Day":5,"Sizes":[1,2],"Name":null}""", SavedValues.Text("good"));
        SavedValues.Set("bad", "{ not json");
        SavedValues.Set("other", """["a list"]""");

        Assert.Null(PrefsSerializer.Load<Settings>("bad"));
        Assert.False(PrefsSerializer.PopulateObject("other", new Settings()));
        Assert.Null(PrefsSerializer.Load<Settings>("never saved"));
        Assert.Equal((true, false, false), (SavedValues.Has("good"), SavedValues.Has("bad"), SavedValues.Has("other")));
        Assert.Equal(DayOfWeek.Friday, PrefsSerializer.Load<Settings>("good")!.Day);

        SavedValues.Set("part", """{"Name":"new"}""");
        var filled = new Settings { Name = "old", Day = DayOfWeek.Monday };
        Assert.True(PrefsSerializer.PopulateObject("part", filled));
        Assert.Equal(("new", DayOfWeek.Monday), (filled.Name, filled.Day));
    }

    [Fact]
    public void An_object_with_a_damaged_name_is_taken_from_the_files_copy()
    {
        PrefsSerializer.Save("steps", new Settings { Sizes = [1, 2] });
        var file = Path.Combine(Folders.User, "preferences.json");
        File.WriteAllText(file, File.ReadAllText(file).Replace("Sizes", "Sixes"));
        Folders.User = Folders.User; // reads the file anew
        Assert.Equal([1, 2], PrefsSerializer.Load<Settings>("steps")!.Sizes);
    }

    [Fact]
    public void Objects_in_files_keep_what_they_share()
    {
        var file = Path.Combine(Folders.Data, "shared.json");
        var one = new Settings { Name = "one" };
        FileSerializer.Save(file, new List<Settings> { one, one, new() });
        FileSerializer.Save(file, new List<Settings> { one, one });
        var read = FileSerializer.Load<List<Settings>>(file)!;
        Assert.Equal((2, "one", true), (read.Count, read[0].Name, ReferenceEquals(read[0], read[1])));

        File.WriteAllBytes(file, [1, 2, 3]);
        Assert.Null(FileSerializer.Load<List<Settings>>(file));
        Assert.Null(FileSerializer.Load<List<Settings>>(file + ".missing"));
    }

    [Fact]
    public void Xml_settings_are_read_below_the_root()
    {
        var settings = new Preferences(
            "<?xml version='1.0'?><Prefs><Version>1.2</Version><Size>3</Size><At>1,2.5,3</At><List>a,,b</List></Prefs>");
        Assert.Equal(("1.2", 1.2f, 3, 0),
            (settings.GetPrefAsString("Version"), settings.GetPrefAsFloat("Version"), settings.GetPrefAsInt("Size"),
                settings.GetPrefAsInt("Missing")));
        Assert.Equal(new Vector3(1, 2.5f, 3), settings.GetPrefAsVector3("At"));
        Assert.Equal(["a", "", "b"], settings.GetPrefAsStringArr("List")!);
        Assert.Null(settings.GetPrefAsStringArr("Missing"));
    }
}
