using Engine.Objects;
using Engine.Time;
using ModelToolkit.Drafts;
using ModelToolkit.Generator;
using ModelToolkit.Providers;

namespace ModelToolkit.Tests.Generator;

public sealed class GeneratorTests : ContentTest
{
    [Theory]
    [InlineData(LoadMethod.WEB, ModelErrorLoadCode.None)]
    [InlineData(LoadMethod.STREAMING_ASSETS, ModelErrorLoadCode.BadBrickDownload)] // the example names a service that nobody has started
    public void A_generator_with_its_own_settings_loads_its_configuration_and_builds(LoadMethod configuration, ModelErrorLoadCode expected)
    {
        bool? isReady = null;
        var service = ModelGeneratorService.CreateInstance(new() { BootstrapLoadMethod = configuration }, success => isReady = success);
        Assert.True(HandClock.AdvanceUntil(() => isReady is not null, atMost: 100));
        Assert.True(isReady);

        (SceneObject? Model, ModelErrorLoadCode Code)? built = null;
        service.PlaceModelOrder(new()
        {
            Qbxf = """
                <QBXF versionMajor="9" versionMinor="0"><Bricks><Brick uuid="b" designID="110402;1">
                <Part uuid="p" designID="110402;1" materials="2:ShinyPlastic"><Bone uuid="o" position="1,2,3"/></Part>
                </Brick></Bricks></QBXF>
                """,
            FinishedModelCallback = (model, code) => built = (model, code),
        });
        Assert.True(HandClock.AdvanceUntil(() => built is not null, atMost: 100));
        Assert.Equal(expected, built!.Value.Code);
    }
}
