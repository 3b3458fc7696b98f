using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace App.Play.GameModes;

/// <summary>The view of a ghost that hides in the bushes.</summary>
internal sealed class BewareOfVumbleGameView : HidingGameView
{
    internal const string State = "vumblestate";
    internal const float GlideSeconds = 0.3f;

    /// <summary>Where the last state has left the ghost.</summary>
    private Vector2 from;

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

    /// <summary>Lets the ghost glide to the place that its state gives it, and then follow it.</summary>
    internal void GlideTo(Vector2 place) =>
        Game.Rect.Position2 = from + (place - from) * Ease.OutBack.At(MathF.Min(Game.ClipTime / GlideSeconds, 1));

    protected override void Created()
    {
        from = Game.Rect.Position2;
        Game.Left += _ => from = Game.Rect.Position2;
    }
}
