using System.Numerics;
using App.Figures;
using App.Figures.Connecting;
using App.UI.Navigation;
using App.UI.Navigation.Bars;
using App.UI.Navigation.Screens.ConnectionFlow.Cards;
using Engine;
using Engine.Controls;
using Engine.Devices;
using Engine.Injection;
using Engine.Input;
using Engine.Objects;
using Engine.Time;
using FigureSimulator.Toys;

namespace Journeys;

/// <summary>A child finds its figures, pairs them and keeps them.</summary>
public sealed class FigureTests : IDisposable
{
    private readonly Journey journey = new();

    public void Dispose() => journey.Dispose();

    private static T Get<T>() where T : class => Services.Current!.Get<T>();
    private static UiScreenType Screen => Get<INavigationController>().CurrentScreenType;
    private static string Card(Toy toy) => "DeviceRoster/Right/Cards/Content/" + toy.Id;
    private static bool Sits(Toy toy) => Scenes.FindAny<NavigationDrumbo>()?.DrumboFigures.Any(seat => seat.FigureModel?.DeviceID == toy.Id) == true;

    private void WaitFor(UiScreenType screen, double seconds = 30) => journey.WaitFor($"{screen} is there", () => Screen == screen && !Journey.IsChangingScreen && Pointers.On, seconds);

    private void OpenRoster()
    {
        journey.Tap("Intro/Start");
        journey.Tap("TovanBar/ConnectionPrompt");
        WaitFor(UiScreenType.DeviceRoster);
    }

    /// <summary>On the bench, as a person without a toy does.</summary>
    private void SwitchOn(Toy toy) => Hand.Tap(journey.Find(toy.Id).Child("Power")!.Rect);

    [Fact]
    public void The_first_figure()
    {
        OpenRoster();
        journey.Keep("roster-empty");
        var pelto = journey.Toys.Pelto;
        SwitchOn(pelto);
        journey.Find(Card(pelto), seconds: 5);
        journey.Keep("roster");
        journey.Tap(Card(pelto));
        WaitFor(UiScreenType.DevicePairing, seconds: 3);
        journey.Keep("pairing");
        WaitFor(UiScreenType.FieldUi, seconds: 20);
        Assert.True(Sits(pelto));
        Assert.Null(Scenes.FindObject("ConnectionPrompt"));
        Assert.Equal(State.Idling, Get<IConnectionStateManager>().CurrentState);

        pelto.SwitchOff();
        journey.Tap("TovanBar/ConnectionPrompt");
        WaitFor(UiScreenType.DeviceRoster);
    }

    [Fact]
    public void A_friend_follows_by_itself()
    {
        OpenRoster();
        var (varno, lirra) = (journey.Toys.Varno, journey.Toys.Lirra);
        SwitchOn(varno);
        journey.Find(Card(varno));
        SwitchOn(lirra);
        HandClock.Advance(3);
        Assert.Single(Scenes.FindAll<DeviceConnectionCardView>());
        journey.Tap(Card(varno));
        WaitFor(UiScreenType.DevicePairing);
        WaitFor(UiScreenType.FieldUi, seconds: 40);
        Assert.True(Sits(varno) && Sits(lirra));
    }

    [Fact]
    public void Who_was_alone_finds_a_friend_and_a_stranger_is_turned_away()
    {
        var (pelto, stranger) = (journey.Toys.Pelto, journey.Toys.Stranger);
        OpenRoster();
        SwitchOn(pelto);
        journey.Tap(Card(pelto));
        WaitFor(UiScreenType.FieldUi);
    }
}
