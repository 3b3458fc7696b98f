using Engine.Controls;
using Engine.Maths;
using Engine.Objects;

namespace App.UI.Buttons;

/// <summary>Shows what another part of the ring leaves free, with round ends.</summary>
internal sealed class ProgressRing : Component
{
    private float shown = float.NaN;

    /// <summary>Grows from the top, counterclockwise.</summary>
    [field: Designed] public Picture Left { get; set; } = null!;

    /// <summary>Fills the rest, clockwise.</summary>
    [field: Designed] public Picture Done { get; set; } = null!;

    /// <summary>Stands at the top.</summary>
    [field: Designed] public SceneObject FirstEnd { get; set; } = null!;

    /// <summary>Turns about the middle of the ring.</summary>
    [field: Designed] public SceneObject LastEnd { get; set; } = null!;

    protected override void Late()
    {
        if (Left.Filled == shown) return;
        shown = Left.Filled;
        Done.Filled = 1 - shown;
        FirstEnd.Active = LastEnd.Active = shown is > 0 and < 1;
        LastEnd.Place.LocalRotation = Turn.FromAngles(0, 0, 360 * shown);
    }
}
