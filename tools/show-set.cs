#:project ../src/InstructionsPlatform/InstructionsPlatform.csproj
#:property PublishAot=false
// Opens a set and prints its models, paths, bags and story, and the way through a path, step by step: dotnet run
// tools/show-set.cs 81501 ["North Quay"]

using System.Runtime.CompilerServices;
using Engine;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.DeveloperTools;
using InstructionsPlatform.Loading;
using InstructionsPlatform.Timeline;
using ModelToolkit.Ostrel;
using ModelToolkit.Providers;
using ModelToolkit.Settings;

if (args is not [var number, .. var rest])
{
    Console.Error.WriteLine("Which set? Its number is the name of its folder in content/sets.");
    return 2;
}
Folders.Packaged = Path.GetFullPath(Path.Combine(Path.GetDirectoryName(SourceFile())!, "..", "content"));
using var run = EngineRun.StartByHand();
using var manager = new BiLoadManager(new()
{
    ConfigLoadMethod = LoadMethod.STREAMING_ASSETS,
    ModelLoadMethod = LoadMethod.STREAMING_ASSETS,
    ResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
    WebEnvironment = WebBackend.LIVE,
}, new ZorvOstrelService(15, new NoContentKeys()));

var loading = Load();
HandClock.AdvanceUntil(() => loading.IsCompleted, atMost: 600);
if (!loading.IsCompletedSuccessfully)
{
    Console.Error.WriteLine(loading.Exception?.InnerException?.Message ?? "It takes too long.");
    return 1;
}
var set = loading.Result.SkuInfo;
foreach (var line in SetReport.Describe(set)) Console.WriteLine(line);

var subModel = set.SubModels.FirstOrDefault(one => rest is [] || one.Paths.Exists(path => path.Name == rest[0]));
if (subModel is null)
{
    Console.Error.WriteLine($"No path is called \"{rest[0]}\".");
    return 1;
}
var name = rest is [var asked, ..] ? asked : subModel.Paths[0].Name;
var path = loading.Result.GetSubBuildLoader(subModel).LoadSubBuild(name, null, default);
HandClock.AdvanceUntil(() => path.IsCompleted, atMost: 600);
if (TimelineDataBuilderDirector.CreateTimelineContext(TimelineBuilderConfiguration.For(subModel, await path)) is not { } timeline)
{
    Console.Error.WriteLine("Some of its bricks cannot be shown.");
    return 1;
}
foreach (var line in SetReport.Describe(timeline)) Console.WriteLine(line);
return 0;

async Task<SkuAssetAccessor> Load() => await (await manager.GetSkuLoader(new(number), default)).Load(null, default);

static string SourceFile([CallerFilePath] string path = "") => path;
