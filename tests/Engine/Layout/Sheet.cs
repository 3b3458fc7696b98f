using Engine.Devices;
using Engine.Layout;
using SkiaSharp;

namespace Engine.Tests.Layout;

/// <summary>Draws canvases on a small screen without a window, so that tests can read its pixels.</summary>
internal sealed class Sheet : IDisposable
{
    private readonly SKSurface surface;
    private readonly (DeviceModel Model, int Density) before = (Device.Model, Device.Density);
    private readonly int height;

    public Sheet(int width, int height)
    {
        Device.Choose(new("sheet", new(width, height), IsTablet: true));
        surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        this.height = height;
    }

    public SKCanvas Canvas => surface.Canvas;

    public void Draw()
    {
        Canvas.Clear(SKColors.Transparent);
        Canvases.DrawAll(Canvas);
    }

    /// <summary>A pixel as RRGGBBAA, counted from the bottom left.</summary>
    public string this[int x, int y]
    {
        get
        {
            using var pixels = surface.PeekPixels();
            var colour = pixels.GetPixelColor(x, height - 1 - y);
            return $"{colour.Red:X2}{colour.Green:X2}{colour.Blue:X2}{colour.Alpha:X2}";
        }
    }

    public void Dispose()
    {
        surface.Dispose();
        Device.Choose(before.Model, before.Density);
    }
}
