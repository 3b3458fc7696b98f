using System.Net;
using System.Net.Sockets;
using Engine;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.ThreeD;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.LoadingScreen;
using InstructionsPlatform.Experience;
using InstructionsPlatform.Experience.Testing;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Utilities;
using RenderingCore;

namespace ProductGlue.Tests;

public sealed class VisitTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ZorvOstrelService keys = new(15, new NoContentKeys());
    private readonly List<string> diary = [];
    private bool hasNewPipeline = true, hasListenerInTrouble;

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData("81301", "No such model", "modularPath")]
    [InlineData("1", "No such set", "modularPath")]
    [InlineData("", "", "")]
    public void A_path_that_cannot_be_built_is_explained_and_closed(string set, string model, string path)
    {
        var visit = Begin(set, model, path);
        Until(() => Answer<bool>(visit, new DebugRequestHasActivePopup()));
        Assert.Contains("SkuFailed", Answer<string>(visit, new DebugRequestActivePopupDescription()));
        Assert.Equal(set.Length == 0, LoggedErrors.Take() is [{ Text: "No SKU ID given" }]);
        Assert.DoesNotContain("begin", diary);
        visit.HandleDebugRequest(new DebugRequestClosePopup());
        Until(() => diary.Contains("end"));
        AssertHandedBack();
    }

    [Fact]
    public void Loading_can_be_left_at_every_moment()
    {
        hasListenerInTrouble = true;
        for (var frames = 0; frames < 40; frames += 3)
        {
            diary.Clear();
            var visit = Begin("81301", "No such model", "modularPath");
            HandClock.Advance(frames * HandClock.FrameTime);
            if (Scenes.FindAny<LoadingScreenPresentation>() is not null) Hand.Strike((int)Key.Escape);
            else visit.RequestExperienceExit();
            visit.RequestExperienceExit(); // a second request to leave at the same time
            Until(() => diary.Contains("end"));
            Assert.Equal(["begin", "end"], diary.Where(static word => word != "scene"));
            Assert.Contains("a listener in trouble", Assert.Single(LoggedErrors.Take()).Text);
            AssertHandedBack();
        }
    }

    [Fact]
    public void A_missing_shared_file_is_explained_behind_the_loading_screen()
    {
        var (packaged, partial) = (Folders.Packaged, Directory.CreateTempSubdirectory("companion-"));
        try
        {
            foreach (var entry in new DirectoryInfo(packaged).EnumerateFileSystemInfos())
                if (entry.Name != "Text") File.CreateSymbolicLink(Path.Combine(partial.FullName, entry.Name), entry.FullName);
            Folders.Packaged = partial.FullName;
            var visit = Begin("81201", "model", "Pond House");
            Until(() => Answer<bool>(visit, new DebugRequestHasActivePopup()));
            Assert.NotNull(Scenes.FindAny<LoadingScreenPresentation>());
            Assert.Contains("SkuFailedPopup", Answer<string>(visit, new DebugRequestActivePopupDescription()));
            visit.HandleDebugRequest(new DebugRequestClosePopup());
            Until(() => diary.Contains("end"));
            AssertHandedBack();
        }
        finally
        {
            Folders.Packaged = packaged;
            partial.Delete(recursive: true);
        }
    }

    /// <summary>The delivered configuration names no content service, so there is nothing to ask the network for.</summary>
    [Fact]
    public void A_set_opens_at_once_with_a_network_that_never_answers()
    {
        using var silent = new TcpListener(IPAddress.Loopback, 0);
        silent.Start();
        Utils.ConnectivityProbe = $"http://{silent.LocalEndpoint}/";
        var visit = Begin("81201", "model", "Pond House");
        Until(() => Scenes.FindAny<LoadingScreenPresentation>() is not null, atMost: 0.1);
        Until(() => Answer<string>(visit, new DebugRequestCurrentPath()) is not null, atMost: 3);
        Assert.False(silent.Pending());
    }

    [Fact]
    public void A_visit_continues_with_what_was_loaded_ahead_and_an_exit_releases_it()
    {
        var unused = New("81201", "model", "Pond House");
        unused.LoadAhead();
        HandClock.Advance(0.1);
        unused.RequestExperienceExit();
        var visit = New("81201", "model", "Pond House");
        visit.LoadAhead();
        HandClock.Advance(3);
        Assert.Equal(["begin", "end"], diary);
        Assert.False(Scenes.IsLoaded(BaseZorvManager.ExperienceScene));
        visit.StartExperienceAsync().Unawaited();
        HandClock.Advance(2 * HandClock.FrameTime);
        Assert.NotNull(Answer<string>(visit, new DebugRequestCurrentPath()));
    }

    [Fact]
    public void A_host_with_a_fitting_pipeline_can_keep_it()
    {
        hasNewPipeline = false;
        using var pipeline = new ZekoRenderPipelineAsset().CreatePipeline();
        foreach (var host in new Pipeline?[] { null, pipeline })
        {
            diary.Clear();
            Pipeline.Current = host;
            var visit = Begin("81301", "model", "modularPath");
            Until(() => diary.Contains("scene"));
            Assert.Equal(host is not null, Pipeline.Current == host);
            visit.RequestExperienceExit();
            Until(() => diary.Contains("end"));
            Assert.Equal(host, Pipeline.Current);
        }
        Pipeline.Current = null;
    }

    private QelZorvManager Begin(string set, string model, string path)
    {
        var visit = New(set, model, path);
        visit.StartExperienceAsync().Unawaited();
        return visit;
    }

    private QelZorvManager New(string set, string model, string path)
    {
        (Window.SleepsAfter, Loop.FrameRate) = (TimeSpan.FromMinutes(1), 60);
        var visit = new QelZorvManager(
            new()
            {
                SkuId = set,
                ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
                ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
                ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
            },
            new() { SubModel = model, Path = path, LoadScenesAdditively = true, SetDefaultRenderPipelineAsset = hasNewPipeline }, keys);
        visit.ZORVSceneLoaded += () => diary.Add("scene");
        if (hasListenerInTrouble) visit.ExperienceExitBeginEvent += () => throw new InvalidOperationException("a listener in trouble");
        visit.ExperienceExitBeginEvent += () => Write("begin");
        visit.ExperienceExitEndEvent += () => Write("end");
        return visit;
    }

    private Task Write(string word)
    {
        diary.Add(word);
        return Task.CompletedTask;
    }

    private static void AssertHandedBack()
    {
        Assert.False(Scenes.IsLoaded(BaseZorvManager.ExperienceScene));
        Assert.Equal((TimeSpan.FromMinutes(1), 60), (Window.SleepsAfter, Loop.FrameRate));
    }

    private static T? Answer<T>(QelZorvManager visit, DebugRequest request) =>
        visit.HandleDebugRequest(request) is DebugRequestResponse<T> answer ? answer.Result : default;

    private static void Until(Func<bool> condition, double atMost = 20) =>
        Assert.True(HandClock.AdvanceUntil(condition, atMost), "It takes too long.");
}
