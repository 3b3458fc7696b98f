using App.Toys;
using App.Toys.Levels;
using Engine.Objects;

namespace App.Play.GameModes;

/// <summary>The states of a character from which the figure must hide.</summary>
internal enum HiderState { Hiding = 0, Looking = 1, Caught = 2 }

/// <summary>
/// Controls a character that hides and then looks. When it hides again without having caught the figure, the coins of that
/// round are shown; the last reported amount is used.
/// </summary>
internal abstract class HidingController<TView>(string viewAddress, SceneObject container, string player, IFigureModelManager figures,
    GameModeViewData look, GameController game)
    : GameModeController<TView>(viewAddress, container, player, figures, look, game) where TView : HidingGameView
{
    private HiderState current;
    private int newCoins;

    protected override void EnterState(int state)
    {
        var (last, next) = (current, (HiderState)state);
        if (next == last) return;
        if (!Enum.IsDefined(next))
        {
            RefuseState(state);
            return;
        }
        current = next;
        View.Show(next);
        if (next != HiderState.Hiding) return;
        if (last == HiderState.Looking && newCoins > 0) View.ShowCoins(newCoins);
        newCoins = 0;
    }

    protected override void Earn(int coins) => newCoins = coins;

    protected virtual void RefuseState(int state) { }
}

/// <summary>Controls the ghost in the bushes.</summary>
internal sealed class BewareOfVumbleController(SceneObject container, string player, IFigureModelManager figures, GameModeViewData look,
    GameController game)
    : HidingController<BewareOfVumbleGameView>("BewareOfVumbleGameView", container, player, figures, look, game);

/// <summary>Controls the sleeping guard.</summary>
internal sealed class GnarlokController(SceneObject container, string player, IFigureModelManager figures, GameModeViewData look,
    GameController game)
    : HidingController<GnarlokGameView>("GnarlokGameView", container, player, figures, look, game)
{
    protected override void RefuseState(int state) => throw new NotImplementedException($"The guard has no state {state}.");
}
