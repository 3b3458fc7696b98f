using System.Numerics;
using Engine;
using Engine.Devices;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class DeviceTests
{
    [Theory]
    [InlineData(3700, 4096)]
    [InlineData(2900, 2048)]
    [InlineData(1500, 1024)]
    [InlineData(1900, 2048)]
    [InlineData(512, 512)]
    [InlineData(131072, 131072)]
    public void Memory_is_rounded_to_the_nearest_power_of_two(int megabytes, int rounded) =>
        Assert.Equal(rounded, DeviceUtils.NearestPowerOfTwo(megabytes));

    [Fact]
    public void The_chosen_device_answers_and_not_the_machine()
    {
        using var run = EngineRun.StartByHand();
        Device.Choose(DeviceModel.Phone, density: 2);
        Assert.Equal((false, false, 320f), (Utils.IsTablet(), DeviceUtils.IsLowTierDevice(), Utils.GetScreenDpi()));
        Assert.Equal(new Vector2(13.3985f, 6.19125f), DeviceUtils.GetScreenSizeInCm(DeviceUtils.GetDpi()));
        Assert.Equal((Vector2.Zero, Vector2.One), Utils.GetSafeArea(Device.SafeArea));
        Assert.Equal(new Vector2(10, 770), Utils.InputToScreen(new(10, 10)));
        Device.Choose(DeviceModel.Tablet);
        Assert.True(Utils.IsTablet());
    }
}
