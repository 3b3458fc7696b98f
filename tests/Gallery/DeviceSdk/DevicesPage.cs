using App.Utility;
using Desktop.Bench;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Hubs;
using Gallery.FigureSimulator;

namespace Gallery.DeviceSdk;

/// <summary>The device manager as the bench shows it: the devices it finds, their functions, and the commands they accept.</summary>
public sealed class DevicesPage : GalleryPage
{
    public override string Title => "Hubs and figures: found, asked and driven";
    public override double BestAfter => 9;

    public override void Build(SceneObject root)
    {
        var box = SharedToys.Box;
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.Silver);
        BenchPanel.Put(root, box).Rect.Pin(new(0.5f), default, new(BenchPanel.Width, root.Rect.Height));
        (box.Hub.Metres, box.Pelto.Metres, box.Varno.Metres) = (0.5f, 1, 3);
        foreach (var toy in (HubToy[])[box.Hub, box.Pelto, box.Varno]) toy.SwitchOn();
        Begin(box.Hub).Unawaited();
    }

    private static async Task Begin(Hub hub)
    {
        await Frames.Delay(0.1);
        Scenes.FindObject("Devices tab")?.Get<Button>()?.Click();
        var manager = ZEKODeviceManager.Initialize();
        manager.Scan();
        await Frames.Until(() => manager.DevicesInState(DeviceState.DisconnectedAdvertising, false)
            .Any(device => device.DeviceID == hub.Id));
        manager.ConnectToDevice(manager.FindZekoDevice(hub.Id)!);
    }

    public override IEnumerable<PageState> States =>
    [
        new("Cut the link", SharedToys.Box.Hub.Vanish), new("All off", () =>
        {
            foreach (var toy in SharedToys.Box.Toys) toy.SwitchOff();
        }),
    ];
}
