using Engine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using ModelToolkit.Generator;
using ModelToolkit.Model;
using ModelToolkit.Providers;

namespace ModelToolkit.Tests.Model;

/// <summary>A hand-driven engine with the packaged contents, and a service that builds models of them.</summary>
public abstract class ModelTest : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    protected ModelTest() => Service = ModelGeneratorService.CreateInstance(new()
    {
        BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
        ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
    }, null);

    protected ModelGeneratorService Service { get; }

    public virtual void Dispose()
    {
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    protected (SceneObject? Model, ModelErrorLoadCode Code, ModelDraft Draft) Build(int set)
    {
        (SceneObject?, ModelErrorLoadCode)? result = null;
        ModelDraft? draft = null;
        Service.PlaceModelOrder(new()
        {
            Url = Path.Combine(Folders.Packaged, "sets", $"{set}", $"{set}_model.xml"),
            Method = LoadMethod.STREAMING_ASSETS,
            SkuId = $"{set}",
            VxId = $"{set}M",
            FinishedModelCallback = (model, code) => result = (model, code),
            FinishedDraftCallback = made => draft = made,
        });
        Assert.True(HandClock.AdvanceUntil(() => result is not null, atMost: 100));
        return (result!.Value.Item1, result.Value.Item2, draft!);
    }
}
