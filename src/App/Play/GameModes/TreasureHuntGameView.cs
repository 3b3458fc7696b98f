using Engine.Motion;
using Engine.Objects;
using static App.Play.GameModes.AppGameModeTreasureHuntStateEgressValue;

namespace App.Play.GameModes;

/// <summary>The view of a chest, with the landscape in which the treasure is hidden.</summary>
internal sealed class TreasureHuntGameView : GameModeView
{
    internal const string GameState = "gamestate", ChestState = "cheststate", OpenTrigger = "openchest";

    /// <summary>The numbers of the animations, which differ from the states that figures report.</summary>
    internal enum GameAnimationState { Default = 0, Sand = 1, Grass = 2, Water = 3 }

    internal enum ChestAnimationState { SlowShake = 0, FastShake = 1 }

    [field: Designed] public StateAnimator Game { get; set; } = null!;
    [field: Designed] public StateAnimator Chest { get; set; } = null!;

    /// <summary>One hint for each <see cref="GameAnimationState"/>, in the same order.</summary>
    [field: Designed] public List<SceneObject> Hints { get; set; } = [];

    public void ShowHint(AppGameModeTreasureHuntStateEgressValue hint)
    {
        var state = hint switch
        {
            TreasureHintGrass => GameAnimationState.Grass,
            TreasureHintWater => GameAnimationState.Water,
            TreasureHintSand => GameAnimationState.Sand,
            _ => GameAnimationState.Default,
        };
        foreach (var (i, shown) in Hints.Index()) shown.Active = i == (int)state;
        Game.SetNumber(GameState, (int)state);
        Chest.SetNumber(ChestState,
            (int)(state == GameAnimationState.Default ? ChestAnimationState.SlowShake : ChestAnimationState.FastShake));
    }

    public void OpenChest(int coins)
    {
        ShowCoins(coins);
        Chest.SetTrigger(OpenTrigger);
    }

    public override void Rest()
    {
        ShowHint(TreasureNotFound);
        base.Rest();
    }
}
