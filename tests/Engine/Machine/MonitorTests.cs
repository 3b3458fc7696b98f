using Engine.Machine;

namespace Engine.Tests.Machine;

public sealed class MonitorTests : IDisposable
{
    private readonly string connectors = Directory.CreateTempSubdirectory("monitors-").FullName;

    public void Dispose() => Directory.Delete(connectors, recursive: true);

    [Theory]
    [InlineData(2560, 1440, 597, 336, 60, 34, 597, 336)]
    [InlineData(3840, 2160, 16, 9, 62, 34, 620, 340)] // the monitor reports an aspect ratio in place of a size
    [InlineData(1920, 1080, 0, 0, 0, 0, 0, 0)] // a projector reports no size
    public void A_monitor_tells_its_size(int wide, int high, int millimetresWide, int millimetresHigh, int centimetresWide,
        int centimetresHigh, int foundWide, int foundHigh)
    {
        var found = MonitorSize.Read(Describe(wide, high, millimetresWide, millimetresHigh, centimetresWide, centimetresHigh));
        Assert.Equal(foundWide == 0 ? null : new MonitorSize(new(wide, high), new(foundWide, foundHigh)), found);
    }

    [Fact]
    public void The_monitor_with_the_current_resolution_gives_the_density()
    {
        Assert.Null(MonitorSize.DpiOf(new(2560, 1440), connectors));
        Connect("card0-DP-1", Describe(2560, 1440, 597, 336, 60, 34));
        Connect("card0-HDMI-A-1", []); // no monitor is connected to this port
        Assert.Equal(108.9f, MonitorSize.DpiOf(new(2560, 1440), connectors)!.Value, 0.1f);
        Assert.Equal(81.7f, MonitorSize.DpiOf(new(1920, 1080), connectors)!.Value, 0.1f); // a lower resolution than the monitor's own
        Connect("card0-eDP-1", Describe(1920, 1080, 309, 174, 31, 17));
        Assert.Equal(157.8f, MonitorSize.DpiOf(new(1080, 1920), connectors)!.Value, 0.1f); // a monitor used in portrait
        Assert.Null(MonitorSize.DpiOf(new(1280, 720), connectors)); // both monitors could show this resolution
        var damaged = Describe(1920, 1080, 309, 174, 31, 17);
        damaged[66]++;
        Assert.Null(MonitorSize.Read(damaged));
    }

    private void Connect(string name, byte[] description) =>
        File.WriteAllBytes(Path.Combine(Directory.CreateDirectory(Path.Combine(connectors, name)).FullName, "edid"), description);

    private static byte[] Describe(int wide, int high, int millimetresWide, int millimetresHigh, int centimetresWide, int centimetresHigh)
    {
        var text = new byte[128];
        for (var i = 1; i < 7; i++) text[i] = 255;
        (text[21], text[22], text[54]) = ((byte)centimetresWide, (byte)centimetresHigh, 1);
        text[56] = (byte)wide;
        text[58] = (byte)(wide >> 4 & 0xF0);
        text[59] = (byte)high;
        text[61] = (byte)(high >> 4 & 0xF0);
        text[66] = (byte)millimetresWide;
        text[67] = (byte)millimetresHigh;
        text[68] = (byte)(millimetresWide >> 4 & 0xF0 | millimetresHigh >> 8);
        text[127] = (byte)-text.Sum(static one => one);
        return text;
    }
}
