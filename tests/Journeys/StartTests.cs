using Engine.Devices;
using SkiaSharp;

namespace Journeys;

public sealed class StartTests
{
    [Theory]
    [InlineData("tablet")]
    [InlineData("phone")]
    public void The_program_starts_on_either_device_and_shows_its_figures(string device)
    {
        using var journey = new Journey(DeviceModel.ByName(device));
        journey.Find("Splash/pelto");
        using var seen = journey.Look();
        Assert.True(seen.Pixels.Distinct().Skip(1000).Any());
        journey.Keep("start-" + device);
    }
}
