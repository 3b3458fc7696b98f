using App.Toys;
using App.Toys.Levels;
using DeviceSdk.Figures;
using Engine.Objects;
using Foundation.Logging;

namespace App.Play.GameModes;

public enum ReasonForGameModeChange { ReportedByFigure = 0, FigureDisconnected = 1, RequestedByApp = 2 }

/// <summary>Provides the current game mode of the figures.</summary>
public interface IGameModeProvider
{
    GameModeEventData CurrentGameMode { get; }
    event Action<GameModeEventData, ReasonForGameModeChange>? GameModeChanged;

    /// <summary>Ends the current game mode.</summary>
    void Reset();

    /// <summary>The id of the connected figure that plays the running level in a game mode; null in an ordinary level.</summary>
    string? LevelPlayer { get; }

    /// <summary>
    /// Creates the controller for the game mode of the <see cref="LevelPlayer"/>, with its view inside <paramref name="container"/>.
    /// Returns null in an ordinary level.
    /// </summary>
    IGameModeController? GetGameModeController(SceneObject container);
}

public sealed class GameModeProvider : IGameModeProvider
{
    private readonly IMoskLogger logger = new MoskLogger<GameModeProvider>();
    private readonly IFigureModelManager figureModelManager;
    private readonly GameModeEventDataCollection gameModes;
    private readonly GameController gameController;

    public GameModeProvider(IFigureModelManager figureModelManager, GameModeEventDataCollection gameModes, GameController gameController)
    {
        (this.figureModelManager, this.gameModes, this.gameController) = (figureModelManager, gameModes, gameController);
        CurrentGameMode = gameModes.NoGameMode!;
        figureModelManager.GameModeSubscription.Subscribe(OnGameModeChanged);
        figureModelManager.ConnectedSubscription.Subscribe(OnDeviceConnectionChange);
    }

    public event Action<GameModeEventData, ReasonForGameModeChange>? GameModeChanged;

    public GameModeEventData CurrentGameMode { get; private set; }
    public string? LevelPlayer => gameController.Players.Find(player => gameController.GameModePlayedBy(player.DeviceId!) != 0)?.DeviceId;

    public void Reset() => Reset(ReasonForGameModeChange.RequestedByApp);

    public IGameModeController? GetGameModeController(SceneObject container)
    {
        if (LevelPlayer is not { } player || ModeOf(player) is not { GameModeViewData: { } look } mode) return null;
        switch (mode.GameModeActiveHex)
        {
            case GameModeCodes.BewareOfVumble:
                return new BewareOfVumbleController(container, player, figureModelManager, look, gameController);
            case GameModeCodes.TreasureHunt:
                return new TreasureHuntController(container, player, figureModelManager, look, gameController);
            case GameModeCodes.Gnarlok: return new GnarlokController(container, player, figureModelManager, look, gameController);
            default:
                logger.Warning($"GAME MODE: {mode} has no view; its levels look like those without a game mode.");
                return null;
        }
    }

    /// <summary>Returns null for a mode that only newer figures have.</summary>
    private GameModeEventData? ModeOf(string deviceId) =>
        gameModes.GetGameModeEventDataFromRequestHex(figureModelManager.GameModeOf(deviceId));

    private void Reset(ReasonForGameModeChange reason)
    {
        logger.Info("GAME MODE: App ended game mode.");
        Set(gameModes.NoGameMode!, reason);
    }

    private void OnGameModeChanged(string deviceId, int code)
    {
        if ((ushort)code == GameModeConstants.GameModeRequestRejected)
            logger.Info("GAME MODE: Tovan REJECTED the game mode start request.");
        if (gameModes.GetGameModeEventDataFromRequestHex(code) is not { } reported) return; // a rejection, or a mode of newer figures
        logger.Info(reported.GameModeRequestHex != 0
            ? $"GAME MODE: Tovan has ACCEPTED {reported} start request."
            : "GAME MODE: Tovan is READY to receive a new game mode request.");
        FollowPlayer(ReasonForGameModeChange.ReportedByFigure);
    }

    private void OnDeviceConnectionChange(string deviceId, FigureConnectedState state)
    {
        if (!state.IsConnected) FollowPlayer(ReasonForGameModeChange.FigureDisconnected);
    }

    /// <summary>A figure that is in no game mode neither ends that of its friend nor keeps it when the friend has gone.</summary>
    private void FollowPlayer(ReasonForGameModeChange reason)
    {
        if (figureModelManager.GameModePlayer is not { } player) Reset(reason);
        else if (ModeOf(player.DeviceID) is { } played) Set(played, reason);
    }

    private void Set(GameModeEventData gameMode, ReasonForGameModeChange reason)
    {
        if (gameMode.GameModeActiveHex == CurrentGameMode.GameModeActiveHex) return;
        CurrentGameMode = gameMode;
        GameModeChanged?.Invoke(gameMode, reason);
    }
}
