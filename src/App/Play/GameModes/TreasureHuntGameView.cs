using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using static App.Play.GameModes.AppGameModeTreasureHuntStateEgressValue;

namespace App.Play.GameModes;

/// <summary>The view of a chest, with the landscape in which the treasure is hidden.</summary>
internal sealed class TreasureHuntGameView : GameModeView
{
    internal const string ChestState = "cheststate", OpenTrigger = "openchest";
    private const float LandSeconds = 0.35f, Rise = 90;

    /// <summary>The numbers of the landscapes, which differ from the states that figures report.</summary>
    internal enum GameAnimationState { Default = 0, Sand = 1, Grass = 2, Water = 3 }

    internal enum ChestAnimationState { SlowShake = 0, FastShake = 1 }

    private Tween? change;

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
        change?.Kill();
        change = Hints.Index().Aggregate(new Sequence(), (all, land) => all.Insert(0, Fade(land.Item, land.Index == (int)state))).On(this);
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

    internal static void ShowLand(SceneObject land, float opacity)
    {
        land.Get<UiGroup>()!.Opacity = opacity;
        land.Active = opacity > 0;
        land.Rect.Position2 = new(0, (opacity - 1) * Rise * GameModeViewBuilding.Scale);
    }

    /// <summary>
    /// Each landscape rises as it comes. The next one comes early and the last one leaves late, so that nothing shows through both.
    /// </summary>
    private static Tween Fade(SceneObject land, bool isNext) =>
        Tween.To(() => land.Get<UiGroup>()!.Opacity, opacity => ShowLand(land, opacity), isNext ? 1 : 0, LandSeconds)
            .With(isNext ? Ease.OutCubic : Ease.InCubic);
}
