using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Materials;
using ModelToolkit.Rendering;

namespace RenderingCore.Tests;

public sealed class PrintTests : Scene
{
    [Theory]
    [InlineData(ExtrusionMode.None, false, false)]
    [InlineData(ExtrusionMode.AlongNormals, true, true)]
    [InlineData(ExtrusionMode.AlongView, true, false)]
    public void Prints_are_lifted_off_their_parts(ExtrusionMode mode, bool isInFront, bool isWider)
    {
        DecorationExtrusionUtils.ExtrusionMode = mode;
        DecorationExtrusionUtils.ExtrusionFactor = 0.2f;
        var print = Put(new(1, 0, 0), RenderConstants.STICKER_OPAQUE_LAYER);
        print.Material = new(Shader.Find("Custom/ZRP_Decoration")!);
        using var red = new Texture(1, 1);
        red.SetPixels([new(255, 0, 0)]);
        print.Material.Set("_BaseMap", red);
        print.Object.Place.LocalAngles = new(0, 45, 0);
        Put(new(0, 1, 0), away: 4.95f, size: 0.8f); // 0.05 in front of the print, at pixel 22
        var (middle, beside) = (See(x: 22), See(x: 7)); // the print begins at 9
        Assert.Equal((isInFront, isWider), (middle.R > middle.G, beside.R > beside.B));
    }
}
