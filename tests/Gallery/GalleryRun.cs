using System.Numerics;
using Engine;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;

namespace Gallery;

/// <summary>Pages on a virtual device, in a window or, by the hand-driven clock, only as pictures.</summary>
public sealed class GalleryRun : IDisposable
{
    private readonly EngineRun run;
    private SceneObject? shown;

    private GalleryRun(EngineRun run, DeviceModel device, int density, bool offscreen)
    {
        this.run = run;
        Device.Choose(device, density);
        Window.Open("Gallery", offscreen);
    }

    public static GalleryRun InWindow(DeviceModel device, int density = 1) => new(EngineRun.Start(), device, density, offscreen: false);

    public static GalleryRun Offscreen(DeviceModel device, int density = 1) => new(EngineRun.StartByHand(), device, density, offscreen: true);

    public void Show(GalleryPage page)
    {
        shown?.DestroyNow();
        var canvas = Canvas.New(page.Name);
        shown = canvas.Object;
        var root = new SceneObject("Page", shown);
        root.Rect.Pin(Vector2.Zero, Vector2.Zero, Device.Points);
        root.Place.LocalScale = new(Device.Density);
        page.Build(root);
    }

    /// <summary>The page as PNG after some seconds of its own time.</summary>
    public byte[] Shoot(GalleryPage page, double after)
    {
        Show(page);
        HandClock.Advance(after);
        return Window.DevicePicture();
    }

    public void Play() => run.Play();

    public void Dispose() => run.Dispose();
}
