using Desktop.Bench;
using DeviceSdk.Devices;
using DeviceSdk.Manager;
using DeviceSdk.Services;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Hubs;
using Gallery.FigureSimulator;

namespace Gallery.DeviceSdk;

/// <summary>The device manager at work: what it finds, what a connected device has to offer, and what it can be told.</summary>
public sealed class DevicesPage : GalleryPage
{
    public override string Title => "Hubs and figures: found, asked and driven";
    public override double BestAfter => 9;

    public override void Build(SceneObject root)
    {
        var box = SharedToys.Box;
        var manager = ZEKODeviceManager.Initialize();
        root.Add<Shape>(ground => ground.Tint = Look.PaleBlue);
        var bench = BenchPanel.Put(root, box);
        bench.Rect.Pin(new(1, 0.5f), default, new(BenchPanel.Width, root.Rect.Height));
        Lifecycle.Build(() =>
        {
            var list = new SceneObject("Devices", root);
            list.Rect.Fill(24, 24, BenchPanel.Width + 24, 24);
            return list.Add<DeviceList>(all => all.Manager = manager);
        });
        (box.Hub.Metres, box.Pelto.Metres, box.Varno.Metres) = (0.5f, 1, 3);
        foreach (var toy in (HubToy[])[box.Hub, box.Pelto, box.Varno]) toy.SwitchOn();
        Begin(manager, box.Hub.Id).Unawaited();
    }

    private static async Task Begin(IZEKODeviceManager manager, string first)
    {
        await Frames.Delay(0.1);
        manager.Scan();
        await Frames.Until(() => manager.FindZekoDevice(first) is not null);
        manager.ConnectToDevice(manager.FindZekoDevice(first)!);
    }

    /// <summary>One card for each device, the nearest first.</summary>
    private sealed class DeviceList : Component
    {
        private readonly Dictionary<string, DeviceCard> cards = [];
        private SceneObject content = null!;

        public IZEKODeviceManager Manager { get; set; } = null!;

        protected override void Created()
        {
            var scroll = Object.PutScrollView("List");
            scroll.Rect.Fill();
            content = scroll.Content!;
            content.Get<Column>()!.Spacing = 16;
        }

        protected override void EachFrame()
        {
            var devices = Manager.Devices.OrderByDescending(device => device.RSSIValue).ToArray();
            foreach (var gone in cards.Keys.Except(devices.Select(device => device.DeviceID)).ToArray())
            {
                cards[gone].Object.Destroy();
                cards.Remove(gone);
            }
            foreach (var device in devices)
                if (!cards.TryGetValue(device.DeviceID, out var card) || card.Device != device)
                {
                    card?.Object.Destroy();
                    cards[device.DeviceID] = DeviceCard.Put(content, Manager, device);
                }
            foreach (var (place, device) in devices.Index()) cards[device.DeviceID].Object.ChildIndex = place;
        }
    }

    private sealed class DeviceCard : Component
    {
        private TextInput newName = null!;
        private readonly Dictionary<int, Label> ports = [];
        private IZEKODeviceManager manager = null!;
        private Label heading = null!, state = null!;
        private Button connect = null!;
        private SceneObject services = null!;

        public IZEKODevice Device { get; private set; } = null!;

        public static DeviceCard Put(SceneObject parent, IZEKODeviceManager manager, IZEKODevice device) => Lifecycle.Build(() =>
        {
            var card = parent.Put<Shape>(device.DeviceID, shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
            card.Add<Column>(column => (column.Padding, column.Spacing, column.StretchesWidth) = (20, 8, true));
            return card.Add<DeviceCard>(made => (made.manager, made.Device) = (manager, device));
        });

        protected override void Created()
        {
            var top = Object.Put<Row>("Top", row => (row.Spacing, row.Align) = (16, Align.Left)).Object;
            heading = top.PutLabel("Name", "", 28, 700);
            state = top.PutLabel("State", "", 18);
            state.Object.Add<SizeHints>(hints => (hints.Width, hints.FlexibleWidth) = (200, 1));
            connect = top.PutButton("Connect", "Connect");
            connect.Clicked += () =>
            {
                if (Device.State == DeviceState.DisconnectedAdvertising) manager.ConnectToDevice(Device);
                else manager.DisconnectDevice(Device);
            };
            newName = Object.PutTextInput("New name", "New name");
            newName.Limit = 14;
            newName.Deselected += text =>
            {
                if (text.Length > 0) Device.UpdateDeviceName(text);
            };
            services = Object.Put<Column>("Services", column => (column.Spacing, column.StretchesWidth) = (4, true)).Object;
        }

        protected override void EachFrame()
        {
            heading.Text = Device.DeviceName ?? "?";
            var isReady = Device.State == DeviceState.InterrogationFinished;
            state.Text = $"{Device.RSSIValue} dBm, " + Device.State switch
            {
                DeviceState.Connecting => "connecting",
                DeviceState.Interrogating => "answers questions",
                DeviceState.InterrogationFinished => $"connected, battery {Device.BatteryLevel}%",
                DeviceState.InterrogationFailed => "does not answer",
                _ => "calls",
            };
            newName.Object.Active = isReady && !Device.IsBootLoader;
            foreach (var label in connect.Object.AllBelow<Label>()) label.Text = Device.State == DeviceState.DisconnectedAdvertising ? "Connect" : "Disconnect";

            foreach (var gone in ports.Keys.Except(Device.Services.Select(service => service.ConnectInfo.PortID)).ToArray())
            {
                ports[gone].Object.Parent!.Destroy();
                ports.Remove(gone);
            }
            foreach (var service in Device.Services)
            {
                if (!ports.TryGetValue(service.ConnectInfo.PortID, out var value)) ports.Add(service.ConnectInfo.PortID, value = PutService(service));
                var mode = service.InputFormat?.Mode;
                value.Text = mode is { } now ? $"{service.modeInformationForModeNo(now)?.Name}: {service.ValueForMode(now)?.RawValuesToString()}" : "";
            }
        }

        private Label PutService(IZEKOService service)
        {
            var line = services.Put<Row>($"Port {service.ConnectInfo.PortID}", row => (row.Spacing, row.Align) = (12, Align.Left)).Object;
            line.PutLabel("Name", $"{service.ConnectInfo.PortID}  {service.ServiceName}", 18).Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (330, 32));
            if (service is IZEKOMotorBase motor) Drive(line, -100, power => motor.SendCommand(motor.SetPowerCommand(power)));
            if (service is ZEKOSingleColorLight) Drive(line, 0, percent => service.SendCommand(new ZEKOSingleColorLight.SetPercentCommand { Percentage = percent }));
            if (service is ZEKORGBLight) Drive(line, 0, color => service.SendCommand(new ZEKORGBLight.SetColorIndexCommand { ColorIndex = color / 10 }));
            service.UpdateInputFormat(service.DefaultInputFormat);
            var value = line.PutLabel("Value", "", 18, 700);
            value.Object.Add<SizeHints>(hints => hints.FlexibleWidth = 1);
            return value;
        }

        private static void Drive(SceneObject line, int low, Action<int> drive)
        {
            var slider = line.PutSlider("Drive", low, 100);
            slider.WholeSteps = true;
            slider.Object.Get<SizeHints>()!.Width = 200;
            slider.Object.Get<SizeHints>()!.Height = 32;
            slider.Knob!.Rect.ExtraSize = new(24);
            slider.Changed += value => drive((int)value);
        }
    }
}
