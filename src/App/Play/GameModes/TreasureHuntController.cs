using App.Toys;
using App.Toys.Levels;
using Engine.Objects;

namespace App.Play.GameModes;

public enum AppGameModeTreasureHuntStateEgressValue
{
    TreasureNotFound = 0, TreasureHintGrass = 1, TreasureHintWater = 2,
    TreasureHintSand = 3, TreasureFoundReward = 4
}

/// <summary>Shows hints that lead to a chest. When the chest has been found, coins open it, and the search starts again.</summary>
internal sealed class TreasureHuntController(SceneObject container, string player, IFigureModelManager figures, GameModeViewData look,
    GameController game)
    : GameModeController<TreasureHuntGameView>("TreasureHuntGameView", container, player, figures, look, game)
{
    private AppGameModeTreasureHuntStateEgressValue current;
    private bool hasBeenFound;

    protected override void EnterState(int state)
    {
        var next = (AppGameModeTreasureHuntStateEgressValue)state;
        if (next == current || !Enum.IsDefined(next)) return;
        current = next;
        if (next == AppGameModeTreasureHuntStateEgressValue.TreasureFoundReward) hasBeenFound = true;
        else View.ShowHint(next);
    }

    protected override void Earn(int coins)
    {
        if (!hasBeenFound) return;
        View.OpenChest(coins);
        EnterState((int)AppGameModeTreasureHuntStateEgressValue.TreasureNotFound);
    }
}
