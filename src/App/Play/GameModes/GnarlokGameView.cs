using App.Toys.Levels;
using App.UI.Texts;
using App.Utility;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.GameModes;

/// <summary>The view of a guard that sleeps, jumps up to look, and laughs when it has seen a movement.</summary>
internal sealed class GnarlokGameView : HidingGameView
{
    internal const string State = "gnarlokstate", AttackJump = "AttackJump";
    private const float Asleep = 0.8f, Awake = 1;
    private const int LooksText = 0, CaughtText = 1;

    private HiderState shown;
    private GameModeViewData? look;

    [field: Designed] public StateAnimator Game { get; set; } = null!;
    [field: Designed] public Label ActionText { get; set; } = null!;
    [field: Designed] public SceneObject Prompt { get; set; } = null!;

    /// <summary>Plays the guard's animations.</summary>
    [field: Designed] public StopMotionController Studio { get; set; } = null!;

    public override void Fill(GameModeViewData look)
    {
        base.Fill(look);
        this.look = look;
    }

    public override void Show(HiderState state)
    {
        shown = state;
        Game.SetNumber(State, (int)state);
        switch (state)
        {
            case HiderState.Hiding: Change(state, isStudioVisible: true, Asleep); break;
            case HiderState.Looking: SetText(LooksText); break; // the guard jumps up first
            case HiderState.Caught:
                SetText(CaughtText);
                Change(state, isStudioVisible: false, Awake);
                break;
        }
    }

    public override void Rest()
    {
        Show(HiderState.Hiding);
        base.Rest();
    }

    protected override void Created() => Game.Left += OnStateLeft;

    private void OnStateLeft(string state)
    {
        if (state == AttackJump && shown == HiderState.Looking) Change(HiderState.Looking, isStudioVisible: true, Awake);
    }

    private void Change(HiderState state, bool isStudioVisible, float speed)
    {
        Studio.ResetTimer(speed);
        Studio.Object.Active = isStudioVisible;
        Prompt.Active = state != HiderState.Hiding;
        Switch(state);
    }

    private void SetText(int term)
    {
        if (look?.LevelPlayTextTerms is { } terms && term < terms.Count) ActionText.ShowComposed(() => terms[term].Localize());
    }
}
