using App;
using App.Play.Centre;
using App.Toys;
using App.Toys.Levels;
using App.UI.Navigation;
using DeviceSdk.Figures;

namespace Gallery.App;

public sealed class GameModesPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b");
    private int coins;

    private static NavigationScreenGameModeDetails Details =>
        (NavigationScreenGameModeDetails)Get<NavigationView>().GetScreenFromType(UiScreenType.GameModeDetails);

    public override string Title => "Game modes, from their page to a level";

    protected override IEnumerable<PageState> OwnStates =>
    [
        .. EachGameMode(Open),
        new("Press play", () => Details.ActivateAndPlayButton.Click()),
        new("No figure", () => Figures.Remove(pelto.Device.DeviceID)),
        new("Saved", () => Details.ShowNotification(NotificationIdentifier.CreationHasBeenSaved)),
        new("Level", () =>
        {
            Tell(GamePlayStateValue.FreePlay);
            Tell(GamePlayStateValue.LevelPlay);
        }),
        .. Enumerable.Range(0, 5)
            .Select(state => new PageState($"State {state}", () => pelto.Tell(EventSystemType.AppGameModeSpecifics, 1, state))),
        new("Coins", () => pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Coins, coins += 10)),
        new("Finish", () => Tell(GamePlayStateValue.LevelPlayFinish)),
        new("Free play", () => Tell(GamePlayStateValue.FreePlay)),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Open(GameModeCodes.Gnarlok);
    }

    private void Open(int code)
    {
        var parameters = new ScreenParameterGameModeDetails(Get<GameModeEventDataCollection>().GetGameModeEventDataFromActiveHex(code)!);
        if (Controller.CurrentScreenType == UiScreenType.GameModeDetails) Details.SetParameters(parameters);
        else Controller.RequestChangeScreen(UiScreenType.GameModeDetails, parameters);
    }

    private void Tell(GamePlayStateValue state) => pelto.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)state);
}
