using Engine.Motion;
using Engine.Objects;

namespace App.Play.GameModes;

/// <summary>The view of a ghost that hides in the bushes.</summary>
internal sealed class BewareOfVumbleGameView : HidingGameView
{
    internal const string State = "vumblestate";

    [field: Designed] public StateAnimator Game { get; set; } = null!;

    public override void Show(HiderState state)
    {
        Switch(state);
        Game.SetNumber(State, (int)state);
    }

    public override void Rest()
    {
        Show(HiderState.Hiding);
        base.Rest();
    }
}
