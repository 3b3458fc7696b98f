using App;
using App.Counts;
using App.Play;
using App.Play.Levels;
using App.Play.Recap;
using App.Toys;
using App.Toys.Levels;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Objects;

namespace Gallery.App;

public sealed class LevelPlayPage : AppPage
{
    private readonly SampleFigure pelto = new(FigureType.Pelto, "Pelto Ab3x_a_b", OutfitValue.PolarOutfit);
    private readonly SampleFigure varno = new(FigureType.Varno, "Varno Cd4y_c_r");

    public override string Title => "A level, as the figures tell it";

    protected override IEnumerable<PageState> OwnStates =>
    [
        new("With Varno", () =>
        {
            Services.Current!.Get<IGameController>().EndLevelPlay();
            Figures.Add(varno);
            Play();
        }),
        new("Hurry up", () => Tell(GamePlayStateValue.LevelPlayHurryUp)),
        new("Varno leads", () => varno.Tell(EventSystemType.RaceModeEgress, (int)RaceModeEgressDescriptor.OnCrownChange, 1)),
        new("Finish", () => Tell(GamePlayStateValue.LevelPlayFinish)),
        new("Time is up", () => Tell(GamePlayStateValue.LevelPlayTimedOut)),
        new("Play again", Play),
        new("Recap", () => Recap(new(UiScreenType.FieldUi))),
        new("Recap of one card", () => RecapOf(GameEvent.PlatformCloudSpinner)),
        new("Recap of two cards", () => RecapOf(GameEvent.PlatformCloudSpinner, GameEvent.EnemyCrab)),
        new("Long recap", () =>
        {
            foreach (var (i, kind) in Get<GamePlayEventDataCollection>().AllGamePlayEvents.Take(14).Index())
                pelto.Tell(EventSystemType.ConnectedCoinCollection, kind.CoinEventHex, 1 + i % 5);
            Recap(new(UiScreenType.FieldUi));
        }),
        new("Scroll", static () => Scenes.FindAny<NavigationScreenLevelRecap>()!.SummaryView.Position = new(0, 0.4f)),
        new("Recap of friends", () =>
        {
            foreach (var (kind, coins) in ((GameEvent, int)[])[(GameEvent.GestureFriendshipMoment, 4), (GameEvent.PortalSecret, 5),
                (GameEvent.GestureFriendshipMoment, 8), (GameEvent.ItemsCustomizableBlock1, 3), (GameEvent.ItemsCustomizableBlock2, 2)])
                pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)kind, coins);
            Recap(new(UiScreenType.FieldUi));
        }),
        new("Recap of a game mode", () =>
        {
            pelto.Tell(EventSystemType.AppGameModeCommonEgress, (int)AppGameModeCommonEgressDescriptors.Coins, 12);
            Recap(new(UiScreenType.FieldUi, GameModeActiveHex: GameModeCodes.Gnarlok, PlayPortalType: PlayPortalType.YellowPortal));
        }),
        new("Recap of a race", () =>
        {
            foreach (var (figure, coins) in ((SampleFigure, int[])[])[(pelto, [15, 12, 6, 5, 3, 2]), (varno, [14, 18, 12, 6, 4])])
                foreach (var (i, kind) in ((GameEvent[])[GameEvent.RaceBoost, GameEvent.RaceLap, GameEvent.RaceObstacle,
                    GameEvent.RaceItemBox, GameEvent.RaceFinish, GameEvent.RaceStart]).Take(coins.Length).Index())
                    figure.Tell(EventSystemType.ConnectedCoinCollection, (int)kind, coins[i]);
            Recap(new(UiScreenType.FieldUi, IsRace: true));
        }),
    ];

    protected override void Begin()
    {
        Figures.Add(pelto);
        Play();
    }

    private void Play()
    {
        BeginLevel();
        pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.PlatformCloudSpinner, 18);
        pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.EnemyCrab, 14);
        pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.HiddenGemPurple, 10);
        varno.Tell(EventSystemType.ConnectedCoinCollection, (int)GameEvent.PlatformRotateKey, 8);
    }

    private void BeginLevel()
    {
        Services.Current!.Get<IPlayLauncher>().Activate();
        Tell(GamePlayStateValue.FreePlay);
        Tell(GamePlayStateValue.LevelPlay);
    }

    private void RecapOf(params GameEvent[] kinds)
    {
        Services.Current!.Get<IGameController>().EndLevelPlay();
        BeginLevel();
        foreach (var kind in kinds) pelto.Tell(EventSystemType.ConnectedCoinCollection, (int)kind, 18);
        Recap(new(UiScreenType.FieldUi));
    }

    private void Recap(PlayLoopContext context) => Controller.RequestChangeScreen(UiScreenType.LevelPlayRecap,
        new ScreenParameterLevelRecap(context, LevelPlayCompletionType.Finished));

    private void Tell(GamePlayStateValue state) => pelto.Tell(EventSystemType.States, (int)StateDescriptor.GamePlayState, (int)state);
}
