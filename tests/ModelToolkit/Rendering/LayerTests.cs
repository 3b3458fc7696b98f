using Engine.ThreeD;
using ModelToolkit.Rendering;

namespace ModelToolkit.Tests.Rendering;

public class LayerTests
{
    [Fact]
    public void Every_layer_of_the_bricks_has_a_number_and_the_engines_names_keep_theirs()
    {
        var names = RenderConstants.GetSupportedLayers();
        Assert.Equal((0, 3, 3, 29), (RenderConstants.DEFAULT_LAYER, RenderConstants.BACKGROUND_LAYER,
            RenderConstants.OPAQUE_LAYER.GetMask(), RenderConstants.DEBUG_LAYER));
        Assert.Equal(["--unused_30", "--unused_31"], names[30..]);
        Assert.Equal(33, new RenderingLayer("late").GetMask());
    }

    [Fact]
    public void Names_without_a_free_number_stay_without_one()
    {
        var layers = new RenderingLayers();
        layers.Init();
        layers.AddLayer("UI");
        for (var i = 0; i < 33; i++) layers.AddLayer($"{i / 2 * 2}");
        for (var i = 0; i < 33; i++) layers.AddLayer($"{i}");
        layers.PrepareLayers();
        Assert.Equal((Layers.Ui, 0, 16, 33), (layers.GetLayer("UI"), layers.GetLayer("0"), layers.GetLayer("32"), layers.GetLayer("31")));
    }
}
