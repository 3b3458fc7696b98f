using Engine;
using Engine.Storage;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using ProductGlue.Progress;

namespace ProductGlue.Tests;

public sealed class ProgressTests : IDisposable
{
    private const string User = "00000000-0000-0000-0000-000000000000", Stored = "Default_SkuProgressController_" + User + "_7";

    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void A_set_goes_on_where_it_stood_until_it_is_reset()
    {
        Open(Set("House", "walls", "roof")).SaveCurrentStep("House", "roof", 3, 10);
        var again = Open(Set("House", "walls", "roof"));
        Assert.Equal((3, 10, true), (again.DataModel.GetPath("House", "roof").savedStepIndex,
            again.DataModel.GetPath("House", "roof").totalSteps, again.DataModel.GetPath("House", "roof").started));
        Assert.Equal(1 / 3f, again.DataModel.GetPathProgress("House", "roof"), 5);
        Assert.Equal(1 / 6f, QelZorvManager.GetSubModelProgress(Set("House", "walls", "roof"), "House", User), 5);

        QelZorvManager.DeleteSkuProgress("7", User);
        Assert.True(SavedValues.Has(Stored)); // the old entry stays until a set is built again
        Assert.Equal(0, Open(Set("House", "walls", "roof")).DataModel.GetPath("House", "roof").savedStepIndex);
    }

    [Fact]
    public void A_set_that_has_changed_keeps_what_it_still_has()
    {
        var progress = Open(Set("House", "walls", "roof"));
        progress.SaveCurrentStep("House", "roof", 9, 10);
        progress.DataModel.OpenBag(2);
        progress.Save();
        var now = Open(Set("House", "roof", "garden")).DataModel;
        Assert.Equal(["roof", "garden"], now.GetSubModel("House")!.Paths.Select(static path => path.pathName));
        Assert.True(now.GetPath("House", "roof").IsCompleted());
        Assert.True(now.IsBagOpened("House", 2));
        Assert.Throws<KeyNotFoundException>(() => now.GetPath("House", "walls"));
    }

    [Fact]
    public void A_model_that_is_built_as_a_whole_goes_to_the_next_user_and_is_reset_like_its_paths()
    {
        const string whole = SubmodelProgressSettings.MODULAR_PATH_NAME;
        Open(Set("House", "roof")).SaveCurrentStep("House", whole, 3, 10);
        SkuProgressUsers.Give("mika", withAll: false);
        Assert.Equal(3, QelZorvManager.GetSkuProgress("7", "mika")!.GetPath("House", whole).savedStepIndex);
        QelZorvManager.DeleteSubModelProgress(Set("House", "roof"), "House", "mika");
        Assert.Equal(0, QelZorvManager.GetSkuProgress("7", "mika")!.GetPath("House", whole).savedStepIndex);
    }

    [Theory]
    [InlineData("nonsense")]
    [InlineData("null")]
    [InlineData("""
        {"skuId":"7","submodelsProgressList":[null,
          {"submodelName":"House","pathsProgressList":[null,{"pathName":"roof","savedStepIndex":4,"totalSteps":5}]}]}
        """)]
    public void Damage_costs_no_more_than_it_touches(string damaged)
    {
        Open(Set("House", "roof"));
        SavedValues.Set(Stored, damaged);
        var record = Open(Set("House", "roof")).DataModel.GetPath("House", "roof");
        Assert.Equal(damaged.Length > 20 ? 4 : 0, record.savedStepIndex);
    }

    [Theory]
    [InlineData("nonsense")]
    [InlineData("{}")]
    [InlineData("""{"SkuProgressKeys":null}""")]
    [InlineData(null)]
    public void A_damaged_list_of_sets_costs_no_progress_and_a_removed_set_does_not_come_back(string? damaged)
    {
        Open(Set("House", "roof")).SaveCurrentStep("House", "roof", 3, 10);
        foreach (var list in (string[])["Keys", "Default_DavazadUserSettings_" + User])
            if (damaged is null) SavedValues.Delete(list);
            else SavedValues.Set(list, damaged);
        Assert.Equal(3, Open(Set("House", "roof")).DataModel.GetPath("House", "roof").savedStepIndex);

        QelZorvManager.DeleteSkuProgress("7", User);
        Assert.Equal(0, Open(Set("House", "roof")).DataModel.GetPath("House", "roof").savedStepIndex);
    }

    [Fact]
    public void Stored_texts_stay_readable_for_older_programs()
    {
        var settings = new PlatformAppSettingsController(PersistenceFactory.CreatePrefsPersistence(), static () => new());
        settings.Save();
        Assert.Equal(
            """{"music":true,"sfx":true,"videoAudio":true,"brickPreview":true,"elementOverviewPreferredState":2,"videoSubtitles":true}""",
            SavedValues.Text("Default_PlatformUserSettings"));
        Assert.Equal("""[{"Environment":"Default","Identifier":"PlatformUserSettings"}]""", SavedValues.Text("Keys"));
        Open(Set("House", "roof"));
        Assert.Equal("""{"SkuProgressKeys":["7"]}""", SavedValues.Text("Default_DavazadUserSettings_" + User));
        Assert.StartsWith(
            """{"skuId":"7","submodelsProgressList":[{"submodelName":"House","playedCompletedAnimation":false,"pathsProgressList":"""
            + """[{"pathName":"roof","savedStepIndex":0,"totalSteps":1,"started":false,""", SavedValues.Text(Stored));
    }

    [Fact]
    public void A_reset_of_everything_leaves_what_belongs_to_others()
    {
        PersistenceFactory.CreatePrefsPersistence().Save<object>("OtherSettings", new { kept = true });
        Open(Set("House", "roof"));
        QelZorvManager.DeleteAllProgress(User);
        Assert.Contains("Default_OtherSettings", PersistenceFactory.CreatePrefsPersistence().GetKeys());
        Assert.Equal((false, false), (SavedValues.Has(Stored), new SkuProgressHelper(User).HasProgress("7")));
    }

    [Fact]
    public void A_host_can_keep_its_objects_apart()
    {
        PersistenceFactory.CreatePrefsPersistence().Save("Settings", "ours");
        PrefsPersistence.SetDefaultEnvironment("Host");
        var theirs = PersistenceFactory.CreatePrefsPersistence();
        Assert.Null(theirs.Load<string>("Settings"));
        theirs.Save("Settings", "theirs");
        Assert.Equal("theirs", PersistenceFactory.CreatePrefsPersistence().Load<string>("Settings"));
        PrefsPersistence.SetDefaultEnvironment("Default");
        Assert.Equal("ours", PersistenceFactory.CreatePrefsPersistence().Load<string>("Settings"));
    }

    private static SkuInfo Set(string model, params string[] paths) =>
        new() { Id = "7", SubModels = [new() { Name = model, Paths = [.. paths.Select(static path => new PathData { Name = path })] }] };

    private static SkuProgressController Open(SkuInfo set)
    {
        var catalog = new SkuProgressCatalog(User, PersistenceFactory.CreatePrefsPersistence());
        catalog.Load();
        var progress = catalog.GetSkuProgressController(set);
        progress.Load();
        return progress;
    }
}
