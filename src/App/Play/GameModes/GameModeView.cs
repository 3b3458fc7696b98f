using System.Globalization;
using App.Play.Levels;
using App.Toys.Levels;
using App.UI.Decorations;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.GameModes;

/// <summary>The part of the level-play screen that belongs to the current game mode.</summary>
internal abstract class GameModeView : Component
{
    internal const string ShowTrigger = "showTrigger";

    private Tween? leaving;

    [field: Designed] public Shape Background { get; set; } = null!;
    [field: Designed] public Swirl Swirl { get; set; } = null!;
    [field: Designed] public Label CoinScore { get; set; } = null!;
    [field: Designed] public StateAnimator CoinPopup { get; set; } = null!;

    /// <summary>Holds the character or chest, whatever its state.</summary>
    [field: Designed] public UiGroup Character { get; set; } = null!;

    public virtual void Fill(GameModeViewData look)
    {
        Background.Tint = look.BackgroundColor;
        Swirl.SetColors(look.SwirlArmsColor);
        Swirl.SetActiveAnimation(animationOn: true);
    }

    public void ShowCoins(int coins)
    {
        CoinScore.Text = coins.ToString(CultureInfo.InvariantCulture);
        CoinPopup.SetTrigger(ShowTrigger);
    }

    /// <summary>Called when the level is over, perhaps more than once. The character leaves as the figures of other levels do.</summary>
    public virtual void Rest() => leaving ??= LevelPlayFigureCircle.MoveDownOutOfScreen(Character)
        .WhenCompleted(() => Character.Object.Active = false).On(this);
}

/// <summary>The view of a character that hides, looks and catches. Each state has its own object.</summary>
internal abstract class HidingGameView : GameModeView
{
    [field: Designed] public SceneObject NotLooking { get; set; } = null!;
    [field: Designed] public SceneObject Looking { get; set; } = null!;
    [field: Designed] public SceneObject Caught { get; set; } = null!;

    public abstract void Show(HiderState state);

    protected void Switch(HiderState state) => (NotLooking.Active, Looking.Active, Caught.Active) =
        (state == HiderState.Hiding, state == HiderState.Looking, state == HiderState.Caught);
}
