using App;
using App.Data;
using App.Field.Home;
using App.Play;
using App.Play.Centre;
using App.Play.Levels;
using App.UI.Navigation;
using DeviceSdk.Figures;
using Engine.Injection;
using Engine.Objects;
using FigureSimulator.Figures;

namespace Journeys.Walks.Figures;

/// <summary>Compares what the screens say about game modes with the figures that are in them.</summary>
internal sealed partial class FigureTruth
{
    /// <summary>The seconds after which a game mode's view must follow its figure, which tells of its game every four seconds.</summary>
    private const double NextMove = 5;

    private IEnumerable<Figure> InGameModes =>
        walk.AllFigures.Where(static figure => figure.GameMode != 0 && FigureWalk.Registry.IsDeviceConnected(figure.Id));

    private void CheckGameModes()
    {
        if (Services.Current?.Find<INavigationModel>()?.CurrentParameters is not { } parameters || Journey.IsChangingScreen) return;
        var modes = InGameModes.Select(static figure => figure.GameMode).ToArray();
        switch (Screen, parameters)
        {
            case (UiScreenType.LevelPlayScreen, _): CheckView(); break;
            case (UiScreenType.LevelPlayRecap, ScreenParameterLevelRecap recap) when level is not null:
                CheckContextOfRecap(recap.PlayLoopContext);
                break;
            case (UiScreenType.GameModeDetails, ScreenParameterGameModeDetails { GameModeEventData.GameModeActiveHex: var code }):
                var isOn = Scenes.FindAny<NavigationScreenGameModeDetails>()!.EndGameModeButton.Object.Active;
                Claim(isOn && !modes.Contains(code), "Game mode: can be stopped although no figure is in it", Soon, $"{code:X}");
                Claim(!isOn && modes.Length > 0 && Array.TrueForAll(modes, mode => mode == code),
                    "Game mode: cannot be stopped although a figure is in it", Soon, $"{code:X}");
                break;
            case (UiScreenType.LevelStartCue, ScreenParameterLevelStartCue cue): CheckCue(cue, modes.Length > 0); break;
        }
        if (Scenes.FindAny<NavigationBarHub>() is { PlayCenterActiveGameMode.Active: var isMarked })
            Claim(isMarked != modes.Length > 0, "Tabs: the mark of a game mode is wrong", Soon, isMarked ? "is there" : "is missing");
    }

    private void CheckCue(ScreenParameterLevelStartCue parameters, bool isInGameMode)
    {
        var cue = Scenes.FindAny<NavigationScreenLevelStartCue>()!;
        Claim(cue.Background.Tint != cue.DefaultBackgroundColor != isInGameMode, "Cue: has not the colours of what the figures play", Soon);
        if (parameters.PlayLoopContext.PostGameLoopTargetScreen == UiScreenType.GameModeDetails)
            Claim(!InGameModes.Any(figure => (int)parameters.FigureToShow == figure.Type.SystemDeviceNumber),
                "Cue: asks for a figure that is in no game mode", Soon, $"{parameters.FigureToShow}");
    }

    private void CheckView()
    {
        if (Walk.Get<IGameController>() is not { IsInLevelPlay: true } || IsShown("EndText")
            || Scenes.FindAny<CountDownLevelPlay>() is { Object.ActiveInScene: true }) return;
        // After a lost connection the app only hears in which mode a figure is now, not in which its level began.
        var playing = players.Values.Where(static player => player is { HasBegun: true, IsConnected: true, Own.IsRunning: true }).ToArray();
        var view = Scenes.FindAny<NavigationScreenLevelPlay>()!.GameModeContainer.Object.Children is [.., var last] ? last.Name : null;
        var shown = view?.Replace("(Clone)", "", StringComparison.Ordinal) switch
        {
            null => 0,
            "GnarlokGameView" => GameModeCodes.Gnarlok,
            "BewareOfVumbleGameView" => GameModeCodes.BewareOfVumble,
            "TreasureHuntGameView" => GameModeCodes.TreasureHunt,
            _ => throw new InvalidOperationException($"Nobody knows the view {view}."),
        };
        Claim(shown != 0 && !Array.Exists(playing, player => shown == (player.IsHeard ? player.Own.GameMode : player.Own.Figure.GameMode)),
            "Level: a game mode's view without a figure that plays in it", NextMove, $"{shown:X}");
        Claim(shown == 0 && Array.Exists(playing, player => player is { IsHeard: true, Own.GameMode: not 0 }
            && level?.GetFigureEventCollection(player.Own.Figure.Id) is { HasBegun: true }), // a friend's race may have replaced its level
            "Level: no view of the game mode in which a figure plays", NextMove);
    }

    private void CheckContextOfRecap(PlayLoopContext context)
    {
        if (context.RecapOrigin != RecapOrigin.LevelPlay) return;
        var creation = Walk.Get<IDataManager>().GetUserCreation(context.CreationUid);
        Claim(creation?.CoinCount != level!.TotalCoins, "Recap: its creation has not the level's coins", 1,
            $"{creation?.CoinCount} {level.TotalCoins}");
        var begun = players.Values.Where(static player => player.HasBegun).ToArray();
        var code = context.GameModeActiveHex;
        Claim(code != 0 && !players.Values.Any(player => player.GameMode == code),
            "Recap: of a game mode in which no figure has played", 1, $"{code:X}");
        // A figure may have left its mode before its level was shown.
        Claim(code == 0 && Array.Exists(begun, player => player is { IsHeard: true, Own: { IsRunning: false, FirstGameMode: not 0 } }
            && player.Own.Began > levelSince - 1), "Recap: not of the game mode in which a figure has played", 1);
    }
}
