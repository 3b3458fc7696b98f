using App;
using App.Figures.Bar;
using App.Figures.Connecting;
using App.Figures.Connecting.Screens;
using App.Figures.Connecting.Screens.Cards;
using App.Settings;
using App.UI.Navigation;
using Engine.Controls;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Figures;

namespace Journeys.Walks.Figures;

/// <summary>Compares what the screens say about figures with the figures themselves.</summary>
internal sealed partial class FigureTruth(FigureWalk walk) : WalkTruth(walk)
{
    /// <summary>By figure.</summary>
    private readonly Dictionary<Figure, OwnLevel> levels = [];

    /// <summary>Since when each figure could be found.</summary>
    private readonly Dictionary<string, double> heardSince = [];

    public override void StartAgain()
    {
        base.StartAgain();
        heardSince.Clear();
        levels.Clear(); // the toys are others now
        ForgetLevels();
    }

    protected override void CheckMore()
    {
        foreach (var figure in walk.Figures)
            if (!figure.IsHeard || !walk.Toys.IsBluetoothOn) heardSince.Remove(figure.Id);
            else heardSince.TryAdd(figure.Id, Clock.Now);
        foreach (var figure in walk.AllFigures) LevelOf(figure).Follow();
        CheckLevels();
        CheckGameModes();
        if (!Journey.IsChangingScreen) CheckScreen();
        CheckLinks();
    }

    private OwnLevel LevelOf(Figure figure)
    {
        if (!levels.TryGetValue(figure, out var level)) levels[figure] = level = new(figure);
        return level;
    }

    private static bool IsNew(Figure figure) => figure.Firmware.RevisionString == "5.1.07.0000";

    private bool IsThere(Figure figure, double seconds) => heardSince.TryGetValue(figure.Id, out var start) && Clock.Now - start >= seconds;

    private void CheckScreen()
    {
        switch (Screen)
        {
            case UiScreenType.DeviceRoster: CheckRoster(); break;
            case UiScreenType.PeltoAndSettings: CheckMenu(); break;
            case UiScreenType.FieldUi or UiScreenType.PlayCenter: CheckBar(); break;
        }
        if (Scenes.FindObject(Screen.ToString()) is { } shown)
            foreach (var label in shown.AllBelow<Label>()) CheckText(label.Text);
    }

    private void CheckText(string text)
    {
        foreach (var alike in walk.Figures.GroupBy(static figure => figure.Kind.Name))
            if (text.Contains(alike.Key, StringComparison.Ordinal)) CheckText(text, [.. alike], alike.Key);
        if (text.StartsWith("Looking for your figure", StringComparison.Ordinal))
            Claim(FigureWalk.Registry.IsFigureConnected, $"{Screen}: looks for a figure although one is connected", 5);
        if (text == "Switch on the other figure" && Screen != UiScreenType.ConnectAgain)
            Claim(walk.Figures.TrueForAll(figure => IsThere(figure, 15)),
                $"{Screen}: says to switch on the other figure although all are on", 15);
    }

    /// <param name="alike">The figures that have this name; the text may mean any of them.</param>
    private void CheckText(string text, List<Figure> alike, string name)
    {
        if (text == $"Switch on {name}" && Screen != UiScreenType.ConnectAgain)
            Claim(alike.TrueForAll(figure => IsThere(figure, 15)), $"{Screen}: says to switch on a figure that is on", 15, name);
        else if (text == $"{name} is connected")
            Claim(!alike.Exists(static figure => figure.IsConnected), $"{Screen}: calls a figure connected that is not", 8, name);
        else if (text == $"{name} has lost its connection")
            Claim(alike.TrueForAll(static figure => figure.IsConnected), $"{Screen}: calls a connected figure lost", 20, name);
        else if (text == $"{name} is being updated")
            Claim(!alike.Exists(static figure => figure.IsOn), $"{Screen}: calls a figure updating that is off", 60, name);
        else if (text == $"{name} needs an update")
        {
            Claim(!alike.Exists(static figure => figure.IsConnected), $"{Screen}: wants to update a figure that is not connected", 8, name);
            Claim(alike.TrueForAll(IsNew), $"{Screen}: wants to update a figure that is up to date", 8, name);
        }
        else if (text == $"{name} is ready!")
            Claim(!alike.Exists(IsNew), $"{Screen}: calls a figure ready whose update is missing", 2, name);
    }

    private void CheckRoster()
    {
        var isAsking = Scenes.FindAny<NavigationScreenDeviceRosterView>() is { accessButton.Object.ActiveInScene: true };
        Claim(!walk.Toys.IsBluetoothOn && !isAsking, "Roster: does not say that Bluetooth is off", 5);
        Claim(walk.Toys.IsBluetoothOn && isAsking, "Roster: says that Bluetooth is off although it is on", 5);
        var cards = Scenes.FindAll<DeviceConnectionCardView>();
        foreach (var card in cards)
        {
            if (walk.Figures.Find(figure => figure.Id == card.Device.DeviceID) is not { } figure) continue;
            var name = walk.NameOf(figure);
            if (card.IsConnected) Claim(!figure.IsConnected, "Roster: calls a figure connected that is not", 5, name);
            else if (card.IsConnecting) Claim(isWrong: true, "Roster: a card connects for ever", 60, name);
            else if (!card.IsWaiting) Claim(!figure.IsHeard, "Roster: a card of a figure that is not there", 15, name);
            if (walk.Figures.Find(figure => figure.Id == FriendOn(card)) is { } friend)
                Claim(!friend.IsHeard, "Roster: a shared card shows a friend that is not there", 5, walk.NameOf(friend));
        }
        foreach (var figure in walk.Figures)
        {
            var hasCard = cards.Exists(card => card.Device.DeviceID == figure.Id || FriendOn(card) == figure.Id);
            Claim(!hasCard && IsThere(figure, 25), "Roster: no card for a figure that is on", 25, walk.NameOf(figure));
        }
    }

    private static string? FriendOn(DeviceConnectionCardView card) => (card as DeviceFriendConnectionCardView)?.Friend;

    private void CheckBar()
    {
        if (Scenes.FindAny<NavigationDrumbo>() is not { } bar) return;
        foreach (var seat in bar.DrumboFigures)
            if (seat.FigureModel is { } seated && walk.Figures.Find(figure => figure.Id == seated.DeviceID) is { } figure)
                Claim(!figure.IsConnected, "Home: a seat has a figure that is not connected", 8, walk.NameOf(figure));
        foreach (var model in FigureWalk.Registry.FigureModels)
            Claim(!bar.DrumboFigures.Any(seat => seat.FigureModel?.DeviceID == model.DeviceID), "Home: a connected figure has no seat", 8,
                model.FigureType.ToString());
        if (Scenes.FindObject("ConnectionPrompt") is not { ActiveInScene: true } prompt) return;
        foreach (var label in prompt.AllBelow<Label>())
        {
            if (label.Text == "Connect your figure")
                Claim(FigureWalk.Registry.IsFigureConnected, "Home: asks to connect a figure although one is connected", 8);
            CheckText(label.Text);
        }
    }

    private void CheckMenu()
    {
        var panels = Scenes.FindAll<PeltoPanel>();
        foreach (var figure in walk.Figures)
        {
            var name = walk.NameOf(figure);
            if (panels.Find(panel => panel.HasConnectedDevice && panel.GetDeviceId == figure.Id) is not { } panel)
            {
                Claim(FigureWalk.Registry.IsDeviceConnected(figure.Id), "Menu: a connected figure has no panel", 8, name);
                continue;
            }
            var battery = panel._percentageLabel.Text;
            Claim(!figure.IsConnected, "Menu: a panel has a figure that is not connected", 8, name);
            Claim(figure.IsConnected && !battery.StartsWith($"{figure.Battery}", StringComparison.Ordinal),
                "Menu: another battery level than the figure's", 10, $"{name} {figure.Battery} {battery}");
        }
    }

    /// <summary>A figure that keeps its link without being among the app's figures can neither play nor be found again.</summary>
    private void CheckLinks()
    {
        if (Engine.Injection.Services.Current?.Find<FriendshipManager>() is not { } friends) return;
        var state = Walk.Get<IConnectionStateManager>().CurrentState;
        var isUpdating = (Screen == UiScreenType.Popup ? Walk.Get<INavigationController>().EnteredFromScreenType : Screen)
            is UiScreenType.DeviceFlashBegin or UiScreenType.DeviceFlashing;
        foreach (var figure in walk.Figures)
            Claim(figure.IsConnected && !isUpdating && !FigureWalk.Registry.IsDeviceConnected(figure.Id)
                && friends.WaitingFigure?.DeviceID != figure.Id, "Link: a figure is connected for nothing", 45,
                $"{walk.NameOf(figure)} {state}");
        Claim(state is State.Connecting or State.ConnectingBLE or State.ConnectingServices, "Link: connects for ever", 60);
        Claim(state is State.CheckingVersions or State.EnsuringDeviceVersions or State.FlashingDevice && !isUpdating
            && Screen != UiScreenType.Popup, "Link: an update nobody sees", 45, state.ToString());
    }
}
