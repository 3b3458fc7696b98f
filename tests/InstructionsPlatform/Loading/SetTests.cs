using Engine.Content;
using Engine.Devices;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Media;
using InstructionsPlatform.Sets;
using ModelToolkit.Materials;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;
using Newtonsoft.Json;

namespace InstructionsPlatform.Tests.Loading;

public sealed class SetTests : LoadingTest
{
    private const string Recipe = """{ "BuildingInstructions": [{ "Name": "model", "Id": "99998M", "Revision": "1" }] }""";

    [Theory]
    [MemberData(nameof(Sets))]
    public void Every_packaged_set_is_loaded_with_its_bricks(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        var (set, path) = Await(LoadSet(manager, id));
        Assert.Equal(id, set.SkuInfo.Id);
        Assert.All(set.SkuInfo.SubModels, subModel => Assert.NotNull(subModel.MiscData));
        Assert.NotEmpty(path.SubBuildDraft.BricksMap);
        Assert.All(path.SubBuildDraft.BricksMap.Values, draft => Assert.True(draft.IsComplete()));
        Assert.Equal(2, Reports.Count(progress => progress == 1));
    }

    [Fact]
    public void A_set_comes_from_the_services_and_is_there_without_them_afterwards()
    {
        StartServices();
        using (var online = Manager(LoadMethod.WEB)) Check(Await(LoadSet(online, "81202")));
        StopServices();
        Await(AssetCache.ClearCache(unloadAllDraftResources: true).ContinueWith(_ => true, TaskContinuationOptions.ExecuteSynchronously));
        DataDiskCache.CachePreferences.DataAccessMethod = DataAccessMethod.CacheOnly;
        using var offline = Manager(LoadMethod.WEB);
        Check(Await(LoadSet(offline, "81202")));

        static void Check((SkuAssetAccessor Set, SubBuildAssetsAccessor Path) loaded)
        {
            Assert.NotNull(loaded.Set.SkuInfo.SubModels[0].EnrichmentData);
            Assert.NotEmpty(loaded.Path.SubBuildDraft.BricksMap);
        }
    }

    [Fact]
    public void Each_visit_uses_the_services_table_of_special_bricks()
    {
        StartServices();
        Serve("ZEKOMaterials/SpecialBricks.json", """{ "bricks": [{ "brickId": 7, "parts": [] }] }""");
        var keys = new ZorvOstrelService(15, new LoggedIn(IssueKey()));
        for (var visit = 0; visit < 2; visit++)
        {
            using var manager = new BiLoadManager(new()
            {
                ServiceEnvironment = ServiceBackend.PROTECTED,
                WebEnvironment = WebBackend.LIVE,
                ConfigLoadMethod = LoadMethod.WEB,
                ModelLoadMethod = LoadMethod.WEB,
                ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            }, keys);
            Await(LoadSet(manager, "81202"));
            Assert.True(MaterialFactory.Instance.MaterialLibrary.GetBrickData(7) is not null, $"It is missing in visit {visit}.");
            MaterialLibraryAsset.Dispose(); // as at the end of a visit
        }
    }

    [Fact]
    public void A_story_shows_pictures_from_the_web_and_packaged_ones_and_nothing_else()
    {
        StartServices();
        var web = ContentHosts.Live.Replace("http", "HTTP") + "/files/sets/81304/";
        var own = Path.Combine(Folders.User, "own.png");
        File.Copy(Packaged.File("81304_card.png")!, own);
        (string Cover, bool IsShown)[] pictures =
        [
            ("81304_story.png", true),
            (web + "81304_card.png", true),
            (web + "81304_card.png?name=Höhle 1&width=2", true),
            (web + "none.png", false),
            (web + "none/81304_card.png", false),
            (web, false),
            ("http://", false),
            (own, false),
            ("file://" + own, false),
        ];
        Serve("sets/81304/81304.81304M.1.en-us.json", JsonConvert.SerializeObject(new
        {
            Paths = new[] { new { Story = pictures.Select(static picture => new { Type = "Image", picture.Cover }) } },
        }));
        using var manager = Manager(LoadMethod.WEB);
        var set = Await(LoadSet(manager, "81304")).Set;
        Await(set.LoadStoryPictures(default).ContinueWith(static _ => true, TaskContinuationOptions.ExecuteSynchronously));
        var covers = set.SkuInfo.SubModels[0].EnrichmentData!.Paths[0].Story.Cast<ImageMediaData>().Select(static item => item.Cover);
        Assert.Equal(pictures, pictures.Zip(covers, static (picture, cover) => (picture.Cover, CachedPicture.Load(cover) is not null)));
    }

    [Fact]
    public void Loading_can_be_cancelled_at_any_moment()
    {
        // Cancels a frame later each time, until loading has ended before.
        for (var frames = 0; ; frames++)
        {
            using var manager = Manager(LoadMethod.STREAMING_ASSETS);
            using var cancel = new CancellationTokenSource();
            var loading = LoadSet(manager, "81202", cancel.Token);
            HandClock.Advance(frames * HandClock.FrameTime);
            if (loading.IsCompletedSuccessfully)
            {
                Assert.True(frames > 3);
                return;
            }
            cancel.Cancel();
            Assert.True(HandClock.AdvanceUntil(() => loading.IsCompleted, atMost: 0.1), $"Cancelled in frame {frames}, it goes on.");
            Assert.True(loading.IsCanceled, $"{frames}: {loading.Exception}");
            Assert.True(Await(ClearCache()));
        }

        // Ends with a frame, whatever else the machine does.
        static async Task<bool> ClearCache()
        {
            await AssetCache.ClearCache(unloadAllDraftResources: true);
            return true;
        }
    }

    [Theory]
    [InlineData("{}", """<QBXF versionMajor="99" versionMinor="0"/>""", "SkuFailedPopup")] // the file contains no model
    [InlineData(Recipe, """<QBXF versionMajor="99" versionMinor="0"/>""", "UpdateAppPopup")]
    [InlineData(Recipe, "<Other/>", "SkuFailedPopup")]
    [InlineData(Recipe, """
        <QBXF versionMajor="9" versionMinor="0"><BuildingInstructions><BuildingInstruction uuid="i"/></BuildingInstructions></QBXF>
        """, "SkuFailedPopup")]
    [InlineData("""{ "Suitability": { "From": "old" }, "BuildingInstructions": [] }""", "", "SkuFailedPopup")]
    public void Each_failure_leads_to_its_own_explanation(string recipe, string instructions, string expected)
    {
        StartServices();
        Serve("99998", recipe, instructions);
        using var manager = Manager(LoadMethod.WEB);
        Assert.Equal(expected, PopupOf(LoadSet(manager, "99998")));
    }

    [Fact]
    public void An_unknown_set_and_a_missing_network_are_told_apart()
    {
        StartServices();
        using var manager = Manager(LoadMethod.WEB);
        Assert.Equal("SkuDoesNotExist", PopupOf(LoadSet(manager, "99999")));
        Device.HasNetwork = false;
        Assert.Equal("SkuFailedNoInternetPopup", PopupOf(LoadSet(manager, "81202")));
    }

    [Theory]
    [InlineData("../../etc")]
    [InlineData("/etc/passwd")]
    [InlineData("81202/../../ZORV")]
    public void Names_out_of_documents_never_lead_out_of_the_packaged_files(string id)
    {
        using var manager = Manager(LoadMethod.STREAMING_ASSETS);
        Assert.NotNull(PopupOf(LoadSet(manager, id)));
    }

    private static string? PopupOf(Task loading)
    {
        Assert.True(HandClock.AdvanceUntil(() => loading.IsCompleted, atMost: 1000));
        var popup = Await(LoadFailure.GetPopup(loading.Exception!.InnerException!));
        Assert.NotNull(Packaged.Load<PopupData>($"PopupData/{popup}"));
        return popup;
    }
}
