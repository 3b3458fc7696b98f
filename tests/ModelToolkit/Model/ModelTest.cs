using Engine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using ModelToolkit.Drafts;
using ModelToolkit.Generator;
using ModelToolkit.Providers;

namespace ModelToolkit.Tests.Model;

/// <summary>Runs the engine by hand with the packaged content, and builds models.</summary>
public abstract class ModelTest : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly ModelGeneratorService service;

    protected ModelTest() => service = ModelGeneratorService.CreateInstance(new()
    {
        BootstrapLoadMethod = LoadMethod.STREAMING_ASSETS,
        ModelResourcesLoadMethod = LoadMethod.STREAMING_ASSETS,
    }, null);

    public virtual void Dispose()
    {
        run.Dispose();
        GC.SuppressFinalize(this);
    }

    protected (SceneObject? Model, ModelErrorLoadCode Code, ModelDraft Draft) Build(int set) => Build(new ModelGeneratorService.ModelOrder
    {
        Url = Path.Combine(Folders.Packaged, "sets", $"{set}", $"{set}_model.xml"),
        Method = LoadMethod.STREAMING_ASSETS,
        SkuId = $"{set}",
        VxId = $"{set}M",
    });

    /// <summary>Builds a model from these bricks, written as in an instruction file.</summary>
    protected (SceneObject? Model, ModelErrorLoadCode Code, ModelDraft Draft) Build(string bricks, int version = 9) =>
        Build(new ModelGeneratorService.ModelOrder
        {
            Qbxf =
            $"""<QBXF versionMajor="{version}" versionMinor="0"><Bricks>{bricks}</Bricks></QBXF>"""
        });

    private (SceneObject? Model, ModelErrorLoadCode Code, ModelDraft Draft) Build(ModelGeneratorService.ModelOrder order)
    {
        (SceneObject?, ModelErrorLoadCode)? result = null;
        ModelDraft? draft = null;
        order.FinishedModelCallback = (model, code) => result = (model, code);
        order.FinishedDraftCallback = made => draft = made;
        service.PlaceModelOrder(order);
        Assert.True(HandClock.AdvanceUntil(() => result is not null, atMost: 100));
        return (result!.Value.Item1, result.Value.Item2, draft!);
    }
}
