using Engine.Objects;
using Engine.Time;
using ModelToolkit.Drafts;
using ModelToolkit.Generator;
using ModelToolkit.Model;
using ModelToolkit.Providers;

namespace ModelToolkit.Tests.Generator;

public sealed class GeneratorTests : ContentTest
{
    private readonly List<(SceneObject? Model, ModelErrorLoadCode Code)> built = [];

    [Theory]
    [InlineData(LoadMethod.WEB, ModelErrorLoadCode.None)]
    [InlineData(LoadMethod.STREAMING_ASSETS, ModelErrorLoadCode.BadBrickDownload)] // the example names a service that nobody has started
    public void A_generator_with_its_own_settings_loads_its_configuration_and_builds(LoadMethod configuration, ModelErrorLoadCode expected)
    {
        Order(Start(configuration), "110402");
        Assert.True(HandClock.AdvanceUntil(() => built.Count == 1, atMost: 100));
        Assert.Equal(expected, built[0].Code);
    }

    [Fact]
    public void A_model_that_goes_leaves_its_bricks_to_one_that_is_still_loading()
    {
        var service = Start(LoadMethod.WEB);
        // Goes a frame later each time, until the other model is complete before.
        for (var frames = 0; ; frames++)
        {
            built.Clear();
            Order(service, "110402");
            Assert.True(HandClock.AdvanceUntil(() => built.Count == 1, atMost: 100));
            Order(service, "110402", "120201");
            HandClock.Advance(frames * HandClock.FrameTime);
            var isLate = built.Count == 2;
            built[0].Model.ZEKODestroy(unloadAssets: true, destroyAll: true);
            Assert.True(HandClock.AdvanceUntil(() => built.Count == 2, atMost: 100));
            Assert.Equal((frames, ModelErrorLoadCode.None), (frames, built[1].Code));
            built[1].Model.ZEKODestroy(unloadAssets: true, destroyAll: true);
            if (isLate) return;
        }
    }

    private ModelGeneratorService Start(LoadMethod configuration)
    {
        bool? isReady = null;
        var service = ModelGeneratorService.CreateInstance(new() { BootstrapLoadMethod = configuration }, success => isReady = success);
        Assert.True(HandClock.AdvanceUntil(() => isReady is not null, atMost: 100));
        Assert.True(isReady);
        return service;
    }

    private void Order(ModelGeneratorService service, params string[] designs) => service.PlaceModelOrder(new()
    {
        Qbxf = $"""
            <QBXF versionMajor="9" versionMinor="0"><Bricks>{string.Concat(designs.Select(static design => $"""
                <Brick uuid="b{design}" designID="{design};1">
                <Part uuid="p{design}" designID="{design};1" materials="2:ShinyPlastic"><Bone uuid="o{design}" position="1,2,3"/></Part>
                </Brick>
                """))}</Bricks></QBXF>
            """,
        FinishedModelCallback = (model, code) => built.Add((model, code)),
    });
}
