using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;

namespace App.UI.Buttons;

/// <summary>Draws the done part of a ring that <see cref="Left"/> does not cover, with round ends.</summary>
internal sealed class ProgressRing : Component
{
    private float shown = float.NaN;

    /// <summary>The part that is left. It grows from the top, counterclockwise.</summary>
    [field: Designed] public Picture Left { get; set; } = null!;

    /// <summary>The done part. It fills the rest, clockwise.</summary>
    [field: Designed] public Picture Done { get; set; } = null!;

    /// <summary>The round end at the top.</summary>
    [field: Designed] public SceneObject FirstEnd { get; set; } = null!;

    /// <summary>The round end that turns about the middle of the ring.</summary>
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
    /// <summary>Puts a ring into the middle of its parent and returns the part that is left to do.</summary>
    /// <param name="sprite">A full white ring.</param>
    /// <param name="width">Width of the ring's line.</param>
    public static Picture PutProgressRing(this SceneObject parent, string sprite, float size, float width) => Lifecycle.Build(() =>
    {
        var ring = new SceneObject("Ring", parent);
        ring.Rect.Pin(new(0.5f), Vector2.Zero, new(size));
        var left = PutRing("Left", ColorLibrary.Silver, FillFrom.RingCounterclockwise);
        var done = PutRing("Done", ColorLibrary.Progress, FillFrom.RingClockwise);
        ring.Add<ProgressRing>(progress =>
        {
            progress.Left = left;
            progress.Done = done;
            progress.FirstEnd = PutEnd("First");
            progress.LastEnd = PutEnd("Last");
        });
        return left;

        Picture PutRing(string name, Color color, FillFrom from)
        {
            var picture = ring.Put<Picture>(name, picture =>
            {
                picture.Sprite = Packaged.Load<Sprite>(sprite);
                picture.Tint = color;
                picture.Style = PictureStyle.Filled;
                picture.FillFrom = from;
            });
            picture.Rect.Fill();
            return picture;
        }

        SceneObject PutEnd(string name)
        {
            var arm = new SceneObject(name, ring);
            arm.Rect.Pin(new(0.5f), Vector2.Zero, new(width, size));
            arm.Put<Shape>("End", shape =>
            {
                shape.Corners = Corners.Pill;
                shape.Tint = ColorLibrary.Progress;
            }).Rect.Pin(new(0.5f, 1), Vector2.Zero, new(width));
            return arm;
        }
    });
}
