using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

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

internal static class ProgressRingBuilding
{
    /// <summary>A ring in the middle of its parent; what is answered is the part that is left.</summary>
    /// <param name="sprite">The whole ring in white.</param>
    /// <param name="width">Of its line.</param>
    public static Picture PutProgressRing(this SceneObject parent, string sprite, float size, float width) => Lifecycle.Build(() =>
    {
        var ring = new SceneObject("Ring", parent);
        ring.Rect.Pin(new(0.5f), Vector2.Zero, new(size));
        var (left, done) = (PutRing("Left", ColorLibrary.Silver, FillFrom.RingCounterclockwise), PutRing("Done", ColorLibrary.Progress, FillFrom.RingClockwise));
        ring.Add<ProgressRing>(progress => (progress.Left, progress.Done, progress.FirstEnd, progress.LastEnd) = (left, done, PutEnd("First"), PutEnd("Last")));
        return left;

        Picture PutRing(string name, Color color, FillFrom from)
        {
            var picture = ring.Put<Picture>(name, picture => (picture.Sprite, picture.Tint, picture.Style, picture.FillFrom) =
                (Packaged.Load<Sprite>(sprite), color, PictureStyle.Filled, from));
            picture.Rect.Fill();
            return picture;
        }

        SceneObject PutEnd(string name)
        {
            var arm = new SceneObject(name, ring);
            arm.Rect.Pin(new(0.5f), Vector2.Zero, new(width, size));
            arm.Put<Shape>("End", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.Progress)).Rect.Pin(new(0.5f, 1), Vector2.Zero, new(width));
            return arm;
        }
    });
}
