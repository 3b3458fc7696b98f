using App.Toys;
using App.Toys.Levels;
using DeviceSdk.Figures;
using Engine.Objects;
using Foundation.Logging;

namespace App.Play.GameModes;

/// <summary>The common base of all game modes. It creates the view and forwards the player's states and coins to it.</summary>
internal abstract class GameModeController<TView> : IGameModeController where TView : GameModeView
{
    private readonly IMoskLogger logger = new MoskLogger<IGameModeController>();
    private readonly IFigureModelManager figures;
    private readonly GameController game;

    protected GameModeController(string viewAddress, SceneObject container, string player, IFigureModelManager figures,
        GameModeViewData look, GameController game)
    {
        (Player, this.figures, this.game) = (player, figures, game);
        View = Templates.Find(viewAddress)!.Copy<TView>(container);
        View.Fill(look);
        game.NewCoinEvent += OnNewCoinEvent;
        figures.GameModeEvent += OnGameModeEvent;
    }

    public string Player { get; }
    protected TView View { get; }

    public void HandleCommand(FigureEgressEventWrapper happened)
    {
        if (happened.SystemType == EventSystemType.AppGameModeSpecifics) EnterState(happened.Value);
    }

    public void Destroy()
    {
        game.NewCoinEvent -= OnNewCoinEvent;
        figures.GameModeEvent -= OnGameModeEvent;
        View.Object.Destroy();
    }

    public void Finish() => View.Rest();

    /// <summary>Called with the state's number as defined by the figure.</summary>
    protected abstract void EnterState(int state);
    protected abstract void Earn(int coins);

    private void OnGameModeEvent(string deviceId, FigureEgressEventWrapper happened)
    {
        if (deviceId == Player) HandleCommand(happened);
    }

    private void OnNewCoinEvent(string deviceId, GameEvent gameEvent, int newCoins)
    {
        if (deviceId != Player || gameEvent != GameEvent.AppGameModeCoins) return;
        logger.Debug($"New Coins for AppGameModeCoins:  {newCoins}");
        Earn(newCoins);
    }
}
