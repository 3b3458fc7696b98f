using App;
using App.Figures.Access;
using App.Figures.Connecting;
using App.Figures.Connecting.Screens.Cards;
using App.UI.Buttons;
using App.UI.Navigation.Screens;
using Engine.Controls;
using Engine.Injection;
using Engine.Objects;
using FigureSimulator;
using Gallery.FigureSimulator;

namespace Gallery.App;

/// <summary>The figures' roster, with real connections to the toys that all gallery pages share.</summary>
public sealed class RosterPage : AppPage
{
    private static ToyBox Toys => SharedToys.Box;
    private static IEnumerable<DeviceConnectionCardView> Ready =>
        Scenes.FindAll<DeviceConnectionCardView>().Where(card => !card.IsConnected);

    public override string Title => "Figures that call, and how one is connected";
    public override double BestAfter => 8;

    private protected override IEnumerable<Installer> Installers
    {
        get
        {
            _ = Toys; // must replace the native module before the app uses it
            return [new AccessInstaller(), new ConnectionStateManagerInstaller()];
        }
    }

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("Pelto on or off", () => Toggle(Toys.Pelto)), new("Varno on or off", () => Toggle(Toys.Varno)),
        new("Lirra on or off", () => Toggle(Toys.Lirra)),
        new("Varno and Lirra are friends", () => Toys.Companions.Befriend(Toys.Varno, Toys.Lirra)),
        new("Bluetooth on or off", static () => Toys.IsBluetoothOn = !Toys.IsBluetoothOn),
        new("Tap the first", () => Ready.FirstOrDefault()?.Get<Button>()!.Click()),
        new("Tap the last", () => Ready.LastOrDefault()?.Get<Button>()!.Click()),
        new("Roster", Open), new("Need help?", static () => Scenes.FindAll<HelpButton>().First().EnableHelp()),
        new("Help", () => Controller.RequestChangeScreen(UiScreenType.DeviceRosterHelp)),
    ];

    protected override void Begin()
    {
        Toys.Pelto.SwitchOn();
        Toys.Varno.SwitchOn();
        Open();
    }

    private void Open() => Controller.RequestChangeScreen(UiScreenType.DeviceRoster,
        new ScreenParameterDevicePairing { ReturnScreenType = UiScreenType.FieldUi });

    private static void Toggle(global::FigureSimulator.Figures.Figure toy)
    {
        if (toy.IsOn) toy.SwitchOff();
        else toy.SwitchOn();
    }
}
