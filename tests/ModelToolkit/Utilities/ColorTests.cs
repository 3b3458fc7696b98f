using Engine.Maths;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class ColorTests
{
    [Theory]
    [InlineData("FF0000", 0.5f)]
    [InlineData("3366CC", 0.1f)]
    [InlineData("3366CC", 0.9f)]
    [InlineData("808080", 0.3f)]
    [InlineData("00FF00", 0)]
    [InlineData("00FF00", 1)]
    public void A_colour_takes_on_the_wanted_brightness(string hex, float absorbance)
    {
        var adjusted = Utils.AdjustForAbsorbance(Color.Hex(hex), absorbance);
        Assert.Equal(absorbance, Utils.GreyScale(adjusted.R, adjusted.G, adjusted.B), 2e-5f);
    }
}
