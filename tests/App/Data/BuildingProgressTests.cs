using App.Data;
using Engine;
using Engine.Storage;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Settings;
using ProductGlue;
using ProductGlue.Progress;

namespace App.Tests.Data;

/// <summary>Two children build the same sets on one device.</summary>
public sealed class BuildingProgressTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Each_child_finds_their_own_place_again()
    {
        SignIn("mika");
        Build("roof", 3);
        SignOut();
        SignIn("kim");
        Assert.Equal("", Places);
        Build("walls", 5);
        BuildingProgress.Reset("7");
        Build("walls", 1);
        SignIn("mika");
        Assert.Equal("roof 3", Places);
        BuildingProgress.ResetAll();
        SignIn("kim");
        Assert.Equal("walls 1", Places);
    }

    [Fact]
    public void What_is_built_while_nobody_is_signed_in_goes_once_to_the_next_user()
    {
        Build("door", 1);
        SignIn("mika");
        Build("roof", 3);
        Build("walls", 9);
        SignOut();
        Assert.Equal("door 1, roof 3, walls 9", Places); // stays on display
        Build("roof", 4);
        Build("walls", 9); // only looked at
        SignIn("kim");
        Assert.Equal("roof 4", Places);
        SignOut();
        SignIn("mika");
        Assert.Equal("door 1, roof 3, walls 9", Places);
        SignOut();
        Build("roof", 0);
        Build("roof", 1); // built once more from the beginning
        SignIn("kim");
        Assert.Equal("roof 4", Places);
    }

    /// <summary>Older apps kept all steps for nobody. They go to the account whose progress is on display.</summary>
    [Theory]
    [InlineData("mika", true, "roof 3", "")]
    [InlineData("mika", false, "roof 3", "")]
    [InlineData("", false, "roof 3", "roof 3")]
    public void Steps_that_an_older_app_has_stored_are_taken_over(string owner, bool isSignedIn, string shown, string kims)
    {
        KeepAsOlderApps();
        if (isSignedIn) SignIn(owner);
        else BuildingProgress.SignOut(owner);
        Assert.Equal(shown, Places);
        SignIn("kim");
        Assert.Equal(kims, Places);
        if (owner.Length == 0) return;
        SignIn(owner);
        Assert.Equal(shown, Places);
    }

    /// <summary>In the last case nobody has the set any more.</summary>
    [Theory]
    [InlineData("mika", "mika noor", "roof 3", "roof 3", "")]
    [InlineData("kim", "mika noor", "", "roof 3", "")]
    [InlineData("", "mika noor", "roof 3", "roof 3", "")]
    [InlineData("kim", "", "roof 3", "roof 3", "roof 3")]
    public void Steps_that_an_older_app_has_stored_for_several_accounts_go_to_all_who_have_the_set(string shown, string owners,
        string seen, string noors, string kims)
    {
        KeepAsOlderApps();
        for (var start = 0; start < 2; start++)
        {
            BuildingProgress.Divide(["mika", "noor", "kim"], shown,
                account => owners.Contains(account, StringComparison.Ordinal) ? ["7"] : []);
            Assert.Equal(seen, Places);
        }
        SignIn("kim");
        Assert.Equal(kims, Places);
        SignIn("noor");
        Assert.Equal(noors, Places);
        BuildingProgress.ResetAll();
        SignIn("mika");
        Assert.Equal("roof 3", Places);
    }

    [Fact]
    public void A_visit_during_which_its_user_is_signed_out_still_counts_for_them()
    {
        SignIn("mika");
        var visit = Open();
        SignOut();
        visit.SaveCurrentStep("House", "roof", 6, 10);
        Assert.Equal("roof 6", Places);
        SignIn("kim");
        Assert.Equal("", Places);
        SignIn("mika");
        Assert.Equal("roof 6", Places);
    }

    [Fact]
    public void A_visit_during_which_a_user_signs_in_counts_for_them()
    {
        var visit = Open();
        visit.SaveCurrentStep("House", "roof", 2, 10);
        SignIn("mika");
        visit.SaveCurrentStep("House", "roof", 6, 10);
        Assert.Equal("roof 6", Places);
        visit.SaveCurrentStep("House", "walls", 1, 10); // the next page has not asked for the place yet
        SignIn("kim");
        Assert.Equal("", Places);
        visit.SaveCurrentStep("House", "door", 3, 10);
        SignOut();
        SignIn("mika");
        Assert.Equal("roof 6, walls 1", Places);
    }

    /// <summary>On a slow network a reset takes a while, and somebody can be building when it ends.</summary>
    [Fact]
    public void A_visit_that_outlasts_a_reset_brings_no_steps_back()
    {
        SignIn("mika");
        Build("walls", 9);
        var visit = Open();
        BuildingProgress.ResetAll();
        visit.SaveCurrentStep("House", "roof", 6, 10);
        Assert.Equal("", Places);
        Build("door", 1);
        Assert.Equal("door 1", Places);
    }

    /// <summary>Whoever has the device next must not miss the films' sound.</summary>
    [Fact]
    public void A_reset_also_forgets_the_settings_of_the_instructions()
    {
        var settings = NewSettings();
        settings.DataModel.videoAudio = false;
        settings.Save();
        SignIn("mika");
        BuildingProgress.ResetAll();
        settings = NewSettings();
        settings.Load();
        Assert.True(settings.DataModel.videoAudio);

        static PlatformAppSettingsController NewSettings() => new(PersistenceFactory.CreatePrefsPersistence(), static () => new());
    }

    private static string Places => QelZorvManager.GetSkuProgress("7", BuildingProgress.UserId) is { } progress
        ? string.Join(", ", progress.GetSubModel("House")?.Paths.Where(static path => path.started).OrderBy(static path => path.pathName)
            .Select(static path => $"{path.pathName} {path.savedStepIndex}") ?? [])
        : "";

    private static void KeepAsOlderApps() =>
        SavedValues.Set("Default_SkuProgressController_00000000-0000-0000-0000-000000000000_7", """
            {"skuId":"7","submodelsProgressList":[{"submodelName":"House","pathsProgressList":[
              {"pathName":"roof","savedStepIndex":3,"totalSteps":10,"started":true},{"pathName":"walls"}]}]}
            """);

    private static void SignIn(string account) => BuildingProgress.SignIn(account);
    private static void SignOut() => BuildingProgress.SignOut("");
    private static void Build(string path, int step) => Open().SaveCurrentStep("House", path, step, 10);

    private static SkuProgressController Open()
    {
        SkuInfo set = new()
        {
            Id = "7",
            SubModels = [new() { Name = "House", Paths = [new() { Name = "roof" }, new() { Name = "walls" }, new() { Name = "door" }] }],
        };
        var catalog = new SkuProgressCatalog(BuildingProgress.UserId, PersistenceFactory.CreatePrefsPersistence());
        catalog.Load();
        var progress = catalog.GetSkuProgressController(set);
        progress.Load();
        return progress;
    }
}
