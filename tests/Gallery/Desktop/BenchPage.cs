using App.Utility;
using Desktop.Bench;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using DeviceSdk.Services;
using Engine.Controls;
using Engine.Machine;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;
using Gallery.FigureSimulator;
using ServiceSdk.Configuration;

namespace Gallery.Desktop;

public sealed class BenchPage : GalleryPage
{
    public override string Title => "The bench with its toys";
    public override double BestAfter => 10;

    public override void Build(SceneObject root)
    {
        var box = SharedToys.Box;
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.Silver).Own(new Language());
        var panel = new SceneObject("Bench", root);
        panel.Rect.Pin(new(0.5f), default, new(BenchPanel.Width, root.Rect.Height));
        BenchPanel.Put(panel, box).Rect.Fill();
        (box.Pelto.Battery, box.Varno.Battery, box.Lirra.Battery) = (82, 64, 91);
        (box.Pelto.Metres, box.Varno.Metres, box.Lirra.Metres) = (0.5f, 1, 2);
        foreach (var figure in (Figure[])[box.Pelto, box.Varno, box.Lirra]) figure.SwitchOn();
        Play(box.Pelto).Unawaited();
    }

    /// <summary>Returns the bench to the machine's language when the page is left.</summary>
    private sealed class Language : IDisposable
    {
        public void Dispose() => Words.Language = Host.Language;
    }

    private static async Task Play(Figure figure)
    {
        var manager = ZEKODeviceManager.Initialize();
        await Frames.Delay(0.1);
        manager.Scan();
        await Frames.Until(() => manager.FindZekoDevice(figure.Id) is not null);
        var device = manager.FindZekoDevice(figure.Id)!;
        manager.ConnectToDevice(device);
        await Frames.Until(() => device.State == DeviceState.InterrogationFinished);
        device.UpdateValueForType(ValueUpdateType.ZEDeviceRequestUpdateBatteryVoltage);
        device.Services.OfType<ZEKOMOSKGameEngine>().Single().UpdateCurrentInputFormatWithNewMode((int)ZEKOMOSKGameEngineMode.EVENTS);
        await Frames.Delay(0.5);
        figure.StartLevel();
        figure.CollectCoins(Figure.CoinTag, 5);
    }

    public override IEnumerable<PageState> States =>
    [
        .. SetupData.Load()!.SupportedLocales.Select(language => new PageState(language, () =>
        {
            Words.Language = language;
            var old = Scenes.FindAny<BenchPanel>()!;
            BenchPanel.Put(old.Object.Parent!, SharedToys.Box).Rect.Fill();
            old.Object.Destroy();
        })),
        .. ((string[])["Devices", "Updates"])
            .Select(static tab => new PageState(tab, () => Scenes.FindObject(tab + " tab")!.Get<Button>()!.Click())),
        new("Longest choices", static () =>
        {
            foreach (var choice in Scenes.FindAll<DropDown>())
                choice.SetSilently(choice.Options.Index().MaxBy(option => choice.Label!.PreferredSize(option.Item).X).Index);
        }),
        new("Coin", SharedToys.Box.Pelto.CollectCoin),
        new("Further down", static () => Scenes.FindObject("Toys")!.Get<ScrollView>()!.Position = default), new("All off", () =>
        {
            foreach (var toy in SharedToys.Box.Toys) toy.SwitchOff();
        }),
    ];
}
