using App;
using App.Data;
using App.Play;
using App.Play.Centre;
using App.Play.Levels;
using App.Toys;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Objects;

namespace Gallery.App;

public sealed class PlayCenterPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b");

    public override string Title => "The play centre, and the ways into a level";

    protected override IEnumerable<PageState> OwnStates =>
    [
        .. EachGameMode(Enter),
        new("No game mode", () => Enter(0)),
        new("More coins", () => Get<IGameModel>().AddToTotalCoinCount(25)),
        new("Start cue", () => Open(UiScreenType.LevelStartCue)),
        new("Race cue", () => Open(UiScreenType.RaceStartCue)),
        new("Saved", static () =>
            Scenes.FindAny<NavigationScreenPlayCenter>()!.ShowNotification(NotificationIdentifier.CreationHasBeenSaved)),
        new("Back to the play centre", () => Controller.RequestChangeScreen(UiScreenType.PlayCenter)),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Get<IGameModel>().AddToTotalCoinCount(1284 - Get<IDataManager>().GetTotalCoinCount());
        Controller.RequestChangeScreen(UiScreenType.PlayCenter);
    }

    private void Open(UiScreenType cue) => Controller.RequestChangeScreen(cue, TransitionConfigType.None, TransitionConfigType.PlayPromptIn,
        new ScreenParameterLevelStartCue { FigureToShow = FigureType.Pelto, PlayLoopContext = new(UiScreenType.PlayCenter) });

    private void Enter(int code) =>
        pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Ready, code);
}
