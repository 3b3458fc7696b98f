using DeviceSdk.Messages;
using DeviceSdk.Services;
using Engine.Maths;

namespace FigureSimulator.Hubs;

/// <summary>A lamp that shines in one of eleven colours, or in any mixture of red, green and blue.</summary>
public sealed class RgbLight(byte id) : Port(id, IOType.ZEIOTypeRGBLight,
    new PortMode("COL O") { IsInput = false, IsOutput = true, Raw = (0, 10), SI = (0, 10) },
    new PortMode("RGB O", 3) { IsInput = false, IsOutput = true, Raw = (0, 255), SI = (0, 255) })
{
    public Color Color { get; private set; } = ZEKORGBLight.Color0;

    protected override void Write(int mode, byte[] data)
    {
        if (mode == 0 && data is [var index])
            Color = index < ZEKORGBLight.DefaultColorSet.Count ? ZEKORGBLight.DefaultColorSet[index] : ZEKORGBLight.Color0;
        if (mode == 1 && data is [var r, var g, var b]) Color = new(r / 255f, g / 255f, b / 255f);
        base.Write(mode, data);
    }
}
