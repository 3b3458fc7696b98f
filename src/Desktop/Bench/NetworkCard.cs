using App.Utility.Texts;
using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using ServiceSdk.Configuration;
using ServiceSdk.Native;

namespace Desktop.Bench;

/// <summary>The device's way to the services, what they tell the app, and the device's battery.</summary>
internal sealed class NetworkCard : Component
{
    private Toggle network = null!;
    private Slider battery = null!;
    private Label percent = null!;

    public static NetworkCard Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var card = parent.PutCard("Network", height: 88).Object.Add<NetworkCard>();
        card.Build();
        return card;
    });

    protected override void Late()
    {
        network.SetSilently(Device.HasNetwork);
        battery.SetSilently(Device.BatteryLevel);
        percent.Text = Words.Percent((int)MathF.Round(100 * Device.BatteryLevel));
    }

    private void Build()
    {
        Object.PutText("Network", weight: 700, size: 18).At(12, 14, 90, 24);
        network = Object.PutSmallToggle("Network").At(328, 12, 52, 28);
        network.Changed += static isOn => Device.HasNetwork = isOn;
        Object.PutSmallButton("App versions").At(180, 8, 136, 36).Clicked +=
            static () => WebBrowser.Open(ServiceHosts.Configuration + "/", LocalizationManagerFacade.CurrentLocale);
        Object.PutText("Battery of this device").At(12, 54, 190, 20);
        battery = Object.PutSmallSlider("DeviceBattery", 0, 1).At(212, 52, 120, 24);
        battery.Changed += static part => Device.BatteryLevel = part;
        percent = Object.PutText("", weight: 700, align: TextAlign.Right).At(336, 54, 44, 20);
    }
}
