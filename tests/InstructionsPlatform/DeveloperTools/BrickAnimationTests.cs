using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Chrome.Popups;
using InstructionsPlatform.DeveloperTools.BrickAnimations;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Sets;
using InstructionsPlatform.Steps;
using InstructionsPlatform.Tests.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

namespace InstructionsPlatform.Tests.DeveloperTools;

public sealed class BrickAnimationTests : LoadingTest, IMediator
{
    private readonly List<PopupArguments> popups = [];
    private readonly List<string> messages = [];

    [Fact]
    public void Saved_animations_are_used_after_a_restart()
    {
        StartServices();
        var protectedKeys = new ZorvOstrelService(15, new LoggedIn(IssueKey()));
        var (set, subModel, steps) = Open(protectedKeys, ServiceBackend.PROTECTED);
        var step = steps.Steps.First(static one => one.SceneBrickAnimationData.Count > 1);
        var animations = step.SceneBrickAnimationData;
        (animations[0], animations[1]) = (animations[1] with { AnimationDirection = BrickAnimationDirection.Back, Distance = 5 },
            animations[0]);
        var wanted = Tell(step);
        var others = steps.Steps.Where(one => one.Name != step.Name).Select(Tell).ToArray();

        new MiscDataSaver(subModel, "81201", steps, set.AssetProvider, this).SaveMiscData();
        Assert.Equal("Are you sure?", popups.Single().CustomPopupData!.Description);
        popups.Single().OnPrimaryButtonClicked!();
        Assert.True(HandClock.AdvanceUntil(() => messages.Count > 0, atMost: 30));
        Assert.Equal(["Animations saved successfully"], messages);

        var next = Open(protectedKeys, ServiceBackend.PROTECTED).Data;
        Assert.Equal(wanted, Tell(next.Steps.Find(one => one.Name == step.Name)!));
        Assert.Equal(others, next.Steps.Where(one => one.Name != step.Name).Select(Tell));
    }

    [Fact]
    public void Nothing_is_sent_to_the_production_service()
    {
        StartServices();
        var (set, subModel, steps) = Open(new ZorvOstrelService(15, new NoContentKeys()), ServiceBackend.PRODUCTION);
        new MiscDataSaver(subModel, "81201", steps, set.AssetProvider, this).SaveMiscDataConfirmed();
        Assert.Equal(["Failed to save animations"], messages);
        Assert.Empty(Directory.GetFiles(Path.Combine(Folders.User, "services"), "81201M_1.json", SearchOption.AllDirectories));
    }

    void IMediator.Notify(EventArgument argument)
    {
        if (argument is PopupEventArgument popup) popups.Add(popup.PopupArguments);
        if (argument is DebugPopupEventArgument message) messages.Add(message.Message);
    }

    private static (SkuAssetAccessor Set, SubModelInfo SubModel, TimelineData Data) Open(IZorvOstrelService keys,
        ServiceBackend environment)
    {
        var manager = new BiLoadManager(new()
        {
            ServiceEnvironment = environment,
            WebEnvironment = WebBackend.LIVE,
            ConfigLoadMethod = LoadMethod.WEB,
            ModelLoadMethod = LoadMethod.WEB,
            ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
        }, keys);
        return Await(Load());

        async Task<(SkuAssetAccessor, SubModelInfo, TimelineData)> Load()
        {
            var set = await (await manager.GetSkuLoader(new("81201"), default)).Load(null, default);
            var subModel = set.SkuInfo.SubModels[0];
            var path = await set.GetSubBuildLoader(subModel).LoadSubBuild(subModel.Paths[0].Name, null, default);
            return (set, subModel,
                TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, path))!.TimelineData);
        }
    }

    private static string Tell(QbxfStep step) =>
        $"{step.Name}: " + string.Join(", ", step.SceneBrickAnimationData.Select(
            static one => $"{one.Brick.Brick.PersistentId} {one.AnimationDirection} {one.Distance}"));
}
