using Engine.Controls;
using Engine.Objects;
using FigureSimulator.Hubs;

namespace Desktop.Bench;

internal sealed class HubCard : ToyCard
{
    private Hub hub = null!;
    private Button button = null!;

    public static void Put(SceneObject parent, Hub hub) => Put<HubCard>(parent, hub, height: 104, card => card.hub = hub);

    protected override void Build()
    {
        base.Build();
        button = Object.PutSmallButton("Press button").At(180, 16, 136, 36);
        button.Clicked += hub.PressButton;
    }

    protected override void Refresh()
    {
        base.Refresh();
        button.Usable = hub.IsOn;
    }

    protected override string State() => hub is { IsOn: true, IsInFlashLoader: true, IsConnected: false } ? "Waits for repair" : base.State();
}
