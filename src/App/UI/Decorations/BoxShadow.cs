using System.Numerics;
using Engine.Controls;
using Engine.Objects;

namespace App.UI.Decorations;

internal static class BoxShadow
{
    /// <summary>Creates the picture of a shadow below a box that fills the same frame.</summary>
    internal static Picture PutBoxShadow(this SceneObject frame)
    {
        var shadow = frame.Put<Picture>("Shadow", picture => picture.CatchesTouches = false);
        // The shadow is drawn for a box of 220 × 168 and extends beyond it to the right and below.
        (shadow.Rect.AnchorLow, shadow.Rect.AnchorHigh, shadow.Rect.ExtraSize) = (new(0, -8 / 168f), new(232 / 220f, 1), Vector2.Zero);
        shadow.Rect.Position2 = Vector2.Zero;
        return shadow;
    }
}
