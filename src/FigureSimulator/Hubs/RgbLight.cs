using DeviceSdk.Devices;
using DeviceSdk.Services;

namespace FigureSimulator.Hubs;

/// <summary>A lamp that shines in one of eleven colours, or in any mixture of red, green and blue.</summary>
public sealed class RgbLight(byte id) : Port(id, IOType.ZEIOTypeRGBLight,
    new PortMode("COL O") { IsInput = false, IsOutput = true, Raw = (0, 10), SI = (0, 10) },
    new PortMode("RGB O", 3) { IsInput = false, IsOutput = true, Raw = (0, 255), SI = (0, 255) })
{
    public (byte R, byte G, byte B) Color { get; private set; }

    protected override void Write(int mode, byte[] data)
    {
        if (mode == 0 && data is [var index]) Color = index < ZEKORGBLight.DefaultColorSet.Count ? ZEKORGBLight.DefaultColorSet[index] : default;
        if (mode == 1 && data is [var r, var g, var b]) Color = (r, g, b);
        base.Write(mode, data);
    }
}
