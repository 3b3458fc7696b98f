using Engine.Controls;
using Engine.Devices;
using Engine.Objects;
using ServiceSdk;

namespace Desktop.Bench;

/// <summary>The device's way to the services, and what they tell the app.</summary>
internal sealed class NetworkCard : Component
{
    private Toggle network = null!;

    public static NetworkCard Put(SceneObject parent) => Lifecycle.Build(() =>
    {
        var card = parent.PutCard("Network", height: 52).Object.Add<NetworkCard>();
        card.Build();
        return card;
    });

    protected override void Late() => network.SetSilently(Device.HasNetwork);

    private void Build()
    {
        Object.PutText("Network", weight: 700, size: 18).At(12, 14, 90, 24);
        network = Object.PutSmallToggle("Network").At(328, 12, 52, 28);
        network.Changed += static isOn => Device.HasNetwork = isOn;
        Object.PutSmallButton("App versions").At(180, 8, 136, 36).Clicked += static () => Host.Browse(ServiceHosts.Configuration + "/");
    }
}
