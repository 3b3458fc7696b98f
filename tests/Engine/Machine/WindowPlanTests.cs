using System.Numerics;
using Engine.Machine;

namespace Engine.Tests.Machine;

public sealed class WindowPlanTests
{
    [Theory]
    [InlineData(1600, 900, 1, 424, 1280, 800)]
    [InlineData(1600, 900, 1, 0, 844, 390)]
    [InlineData(3200, 1800, 2, 424, 1280, 800)]
    [InlineData(800, 1200, 1, 424, 1280, 800)]
    public void The_device_fits_beside_the_tools_and_keeps_its_shape(float width, float height, float unit, float beside, float deviceWidth,
        float deviceHeight)
    {
        var plan = new WindowPlan(new(width, height), unit, beside, new(deviceWidth, deviceHeight));
        Assert.InRange(plan.Casing.Left, 0, plan.Casing.Right);
        Assert.True(plan.Casing.Right <= plan.Beside.Left);
        Assert.True(plan.Casing.Top >= 0 && plan.Casing.Bottom + plan.ShadowDrop <= height);
        Assert.Equal(deviceWidth / deviceHeight, plan.Device.Width / plan.Device.Height, 0.01);

        var pixels = new Vector2(deviceWidth, deviceHeight) * 2;
        Assert.Equal(new(0, pixels.Y), plan.ToDevice(new(plan.Device.Left, plan.Device.Top), pixels));
        Assert.Equal(new(pixels.X, 0), plan.ToDevice(new(plan.Device.Right, plan.Device.Bottom), pixels));
        Assert.Equal(Vector2.Zero, plan.ToBeside(new(plan.Beside.Left, height)));
    }
}
