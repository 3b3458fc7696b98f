using System.Security.Cryptography;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Media;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using InstructionsPlatform.TimelineView;
using LocalServices.Content;
using LocalServices.Hosting;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;
using ModelToolkit.Storage;
using ModelToolkit.Utilities;
using ProductGlue.Downloads;

namespace ProductGlue.Tests;

/// <summary>Downloads sets before they are opened.</summary>
public sealed class DownloadTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());
    private readonly List<(string Sku, DownloadResult Result)> ended = [];
    private ServiceHost? services = Task.Run(static () => ServiceHost.Start(Path.Combine(Folders.User, "services"))).Result;

    public DownloadTests()
    {
        ContentHosts.Live = ContentHosts.Production = services!.AddressOf("content");
        Utils.ConnectivityProbe = ContentHosts.Live + "/go/313/2/android";
    }

    public void Dispose()
    {
        StopServices();
        DataDiskCache.DestroyInstance();
        run.Dispose();
    }

    [Fact]
    public void Two_sets_are_fetched_in_turn_and_one_goes_without_the_other()
    {
        using (var service = NewService())
        {
            var progress = new List<float>();
            Fetch(service, "81202").Progress.ProgressChanged += progress.Add;
            Fetch(service, "81201");
            Wait(2);
            Assert.Equal([("81202", DownloadResult.Success), ("81201", DownloadResult.Success)], ended);
            Assert.Equal(1, progress[^1]);
            Assert.Contains(progress, static value => value is > 0 and < 1);
        }
        using (var tomorrow = NewService())
        {
            // The next start finds the files on disk, and nobody has set the cache's preferences yet.
            DataDiskCache.DestroyInstance();
            DataDiskCache.CachePreferences = new();
            Assert.True(tomorrow.IsSkuDownloaded("81202") && !tomorrow.HasUnfinishedDownloads());
            var size = tomorrow.GetSizeOnDisk("81202");
            Assert.True(tomorrow.GetSizeOnDisk("81201") > 10_000);
            Assert.Equal(0, tomorrow.GetSizeOnDisk("8120"));
            tomorrow.Remove("8120");
            Assert.Equal(size, tomorrow.GetSizeOnDisk("81202"));
            tomorrow.Remove("81201");
            Assert.Equal(0, tomorrow.GetSizeOnDisk("81201"));
            Assert.True(tomorrow.GetSizeOnDisk("81202") >= size); // bricks that both sets needed now count for this one alone
        }
        StopServices();
        Assert.True(CanOpen("81202"));
        Assert.False(CanOpen("81201"));
    }

    [Fact]
    public void Stopped_and_failed_downloads_are_resumed_after_a_restart()
    {
        using (var service = NewService())
        {
            Fetch(service, "81202");
            HandClock.Advance(2 * HandClock.FrameTime);
            service.StopDownloads();
            Wait(2); // cancelling is reported at once, and again when the download has really ended
            Assert.Equal([("81202", DownloadResult.Stopped), ("81202", DownloadResult.ErrorGeneric)], ended);
            Fetch(service, "99999"); // there is no such set
            Wait(3);
            Assert.Equal(DownloadResult.ErrorGeneric, ended[^1].Result);
            service.Remove("99999");
        }
        using var tomorrow = NewService();
        var download = Assert.Single(tomorrow.RestartDownloads());
        Listen(download);
        Wait(4);
        Assert.Equal(("81202", DownloadResult.Success), ended[^1]);
        string[] kept = [.. DataDiskCache.Instance.CacheEntries.Keys.Order(StringComparer.Ordinal)];
        tomorrow.RemoveAll();
        Assert.Empty(tomorrow.GetDownloads());
        Assert.Equal(0, tomorrow.GetSizeOnDisk("81202"));
        Fetch(tomorrow, "81202");
        Wait(5);
        // Also what all sets share, which is still in memory.
        Assert.Equal(kept, DataDiskCache.Instance.CacheEntries.Keys.Order(StringComparer.Ordinal));
        StopServices();
        Assert.True(CanOpen("81202"));
    }

    [Fact]
    public void A_set_that_is_opened_before_or_during_a_download_costs_it_nothing()
    {
        Visit();
        using var service = NewService();
        Fetch(service, "81202");
        HandClock.Advance(3 * HandClock.FrameTime);
        Visit();
        Wait(1);
        Assert.Equal(("81202", DownloadResult.Success), ended[0]);
        HandClock.Advance(10); // what is stored last is evicted last
        for (var i = 0; i < 20; i++) DataDiskCache.Instance.SaveRawData($"http://127.0.0.1/{i}", RandomNumberGenerator.GetBytes(100_000));
        StopServices();
        Assert.True(CanOpen("81202"));
    }

    [Fact]
    public void A_download_is_stored_even_if_a_host_has_loaded_from_the_same_services_without_storing()
    {
        using var host = new BiLoadManager(new(new(), new()), keys);
        var loading = host.GetGlobalDataAccessor(default);
        Assert.True(HandClock.AdvanceUntil(() => loading.IsCompletedSuccessfully, atMost: 60));
        using var service = NewService();
        Fetch(service, "81202");
        Wait(1);
        Assert.Equal(("81202", DownloadResult.Success), ended[0]);
        StopServices();
        Assert.True(CanOpen("81202"));
    }

    [Fact]
    public void Offline_a_story_is_there_in_the_builders_language_with_its_pictures_from_the_web()
    {
        var address = services!.AddressOf("content") + "/files/sets/81304";
        TakeStoryPicturesFrom(address);
        using var service = NewService("de-DE");
        Fetch(service, "81304");
        Wait(1);
        StopServices();
        OpenStory();
        Assert.NotNull(Scenes.FindAny<ImagePlayerPresentation>()!.Object.AllBelow<TexturePicture>().First().Texture);
        Assert.Contains(Scenes.FindAll<Label>(), static label => label.Text == "Der Drache auf der Wiese");
        Assert.All((string[])["card", "film", "choice", "choice_1", "choice_3"],
            name => Assert.Contains(DataDiskCache.Instance.CacheEntries.Keys, key => key.StartsWith($"{address}/81304_{name}.png")));
        service.Remove("81304");
        Assert.DoesNotContain(DataDiskCache.Instance.CacheEntries.Keys, key => key.StartsWith(address));
    }

    [Fact]
    public void Neither_a_story_nor_the_path_after_it_waits_for_pictures_that_never_come()
    {
        using var isOver = new ManualResetEventSlim();
        using var silent = NewSilentServer(isOver);
        TakeStoryPicturesFrom(silent.Address);
        var visit = OpenStory();
        visit.HandleDebugRequest(new DebugRequestControlSendEventArgument
        {
            Type = typeof(StepNavigationControl),
            EventArgument = new ChoiceMomentDecisionEventArgument("node-instruction-2"),
        });
        var isOpen = HandClock.AdvanceUntil(() => visit.HandleDebugRequest(new DebugRequestCurrentPath())
            is DebugRequestResponse<string> { Result: "Treasure Chest" }, atMost: 10);
        isOver.Set();
        Assert.True(isOpen);
    }

    [Fact]
    public void A_story_has_its_pictures_although_those_of_another_path_never_come()
    {
        using var isOver = new ManualResetEventSlim();
        using var silent = NewSilentServer(isOver);
        TakeStoryPicturesFrom(services!.AddressOf("content") + "/files/sets/81304",
            $$"""{"Name":"Baby Dragon","Story":[{"Type":"Image","Cover":"{{silent.Address}}/baby.png"}]},""");
        OpenStory();
        isOver.Set();
        Assert.NotNull(Scenes.FindAny<ImagePlayerPresentation>()!.Object.AllBelow<TexturePicture>().First().Texture);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(8)]
    [InlineData(14)]
    public void A_set_that_is_left_while_it_loads_does_not_end_a_download(int frames)
    {
        using var service = NewService();
        Fetch(service, "81202");
        HandClock.Advance(3 * HandClock.FrameTime);
        Visit(frames);
        Wait(1);
        Assert.Equal(("81202", DownloadResult.Success), ended[0]);
        StopServices();
        Assert.True(CanOpen("81202"));
    }

    private ZORVDownloadService NewService(string locale = "en-us") => new(ServiceBackend.PRODUCTION, keys, () => locale);

    private static TestServer NewSilentServer(ManualResetEventSlim isOver) => new(_ =>
    {
        using (RealWork.WaitForClock()) isOver.Wait();
    });

    /// <summary>Lets the services tell the German story of a set with its pictures at web addresses.</summary>
    /// <param name="before">The stories of other paths, which come first.</param>
    private void TakeStoryPicturesFrom(string address, string before = "")
    {
        const string story = "sets/81304/81304.81304M.1.de-de.json";
        var file = Path.Combine(services!.Find<ContentService>().FilesFolder, story);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, File.ReadAllText(Path.Combine(Folders.Packaged, story)).Replace("\"81304_", $"\"{address}/81304_")
            .Replace("\"Paths\": [", "\"Paths\": [" + before));
    }

    private QelZorvManager OpenStory()
    {
        var visit = new QelZorvManager(new() { SkuId = "81304", Locale = "de-DE" },
            new() { SubModel = "model", Path = "Meadow Dragon", LoadScenesAdditively = true }, keys);
        visit.StartExperienceAsync().Unawaited();
        Assert.True(HandClock.AdvanceUntil(() => visit.IsPathOpen, atMost: 10), "It is not open yet.");
        return visit;
    }

    /// <summary>Opens a set with a small cache, and leaves it again.</summary>
    /// <param name="frames">How long the set may load; if it is not set, until it is open.</param>
    private void Visit(int? frames = null)
    {
        var (isOpen, hasEnded) = (false, false);
        var visit = new QelZorvManager(
            new()
            {
                SkuId = "81201",
                ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
                ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
                ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            },
            new()
            {
                SubModel = "model",
                Path = "Pond House",
                LoadScenesAdditively = true,
                CachePreferences = new() { DataDiskCacheLimitMB = 1 },
            }, keys);
        visit.SkuLoaded += _ => isOpen = true;
        visit.ExperienceExitEndEvent += () =>
        {
            hasEnded = true;
            return Task.CompletedTask;
        };
        visit.StartExperienceAsync().Unawaited();
        if (frames is { } few) HandClock.Advance(few * HandClock.FrameTime);
        else Assert.True(HandClock.AdvanceUntil(() => isOpen, atMost: 60));
        visit.RequestExperienceExit();
        Assert.True(HandClock.AdvanceUntil(() => hasEnded, atMost: 20));
    }

    private SkuDownload Fetch(ZORVDownloadService service, string sku) => Listen(service.Download(sku));

    private SkuDownload Listen(SkuDownload download)
    {
        download.OnCompleteCallback += result => ended.Add((download.Sku, result));
        return download;
    }

    private void Wait(int ends) =>
        Assert.True(HandClock.AdvanceUntil(() => ended.Count >= ends, atMost: 300), $"Only {ended.Count} have ended.");

    private bool CanOpen(string sku)
    {
        DataDiskCache.CachePreferences.DataAccessMethod = DataAccessMethod.CacheOnly;
        using var manager = new BiLoadManager(new(new(), new() { CachePreferences = DataDiskCache.CachePreferences }), keys);
        var loading = Load();
        Assert.True(HandClock.AdvanceUntil(() => loading.IsCompleted, atMost: 100));
        return loading.IsCompletedSuccessfully;

        async Task Load()
        {
            var set = await (await manager.GetSkuLoader(new(sku), default)).Load(null, default);
            var model = set.SkuInfo.SubModels[0];
            await set.GetSubBuildLoader(model).LoadSubBuild(model.Paths[0].Name, null, default);
        }
    }

    private void StopServices()
    {
        if (services is { } running) Task.Run(async () => await running.DisposeAsync()).Wait();
        services = null;
    }
}
