using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Motion;
using Engine.Objects;

namespace App.Start.Tutorial;

/// <summary>Blocks touches outside a rectangle of the screen, and can highlight the rectangle with a circle of light.</summary>
public sealed class TutorialBlocker : Component
{
    /// <summary>The width of the dark ring around the light, which is enough for any screen.</summary>
    private const float Dark = 3000, ShowTime = 0.4f, HideTime = 1;

    private Tween? motion;

    /// <summary>The panels to the left, below, above and to the right of the free rectangle.</summary>
    [field: Designed] public Shape[] Panels { get; set; } = [];

    /// <summary>A transparent circle with a dark ring around it.</summary>
    [field: Designed] public Shape Light { get; set; } = null!;

    /// <summary>The centre of the free rectangle in parts of the canvas, from 0 to 1.</summary>
    public Vector2 ScreenCoords { get; private set; }

    /// <param name="anchor">The point of the screen and of the rectangle between which the position is measured.</param>
    /// <param name="radius">The radius of the light; if null, the whole screen except the rectangle is darkened.</param>
    public void Lock(TutorialAnchor anchor, Vector2 position, Vector2 size, float? radius)
    {
        var canvas = Rect.Size;
        var low = (canvas - size) * anchor.Point() + position;
        var (from, to) = (low / canvas, (low + size) / canvas);
        ScreenCoords = (from + to) / 2;
        Span<(Vector2 Low, Vector2 High)> places =
            [(Vector2.Zero, new(from.X, 1)), (new(from.X, 0), new(to.X, from.Y)), (new(from.X, to.Y), new(to.X, 1)),
                (new(to.X, 0), Vector2.One)];
        for (var i = 0; i < Panels.Length; i++)
        {
            var panel = Panels[i];
            (panel.Rect.AnchorLow, panel.Rect.AnchorHigh) = places[i];
            panel.Rect.OffsetLow = panel.Rect.OffsetHigh = Vector2.Zero;
            panel.Tint = radius is null ? ColorLibrary.AlmostBlack.WithOpacity(0.6f) : ColorLibrary.Transparent;
            panel.Object.Active = true;
        }
        if (radius is not { } lit) return;
        Light.Object.Active = true;
        Light.Rect.AnchorLow = Light.Rect.AnchorHigh = ScreenCoords;
        Resize(2 * lit, ShowTime);
    }

    public void Unlock()
    {
        foreach (var panel in Panels) panel.Object.Active = false;
        if (Light.Object.Active) Resize(2 * Rect.Size.Length(), HideTime).WhenCompleted(() => Light.Object.Active = false);
    }

    private Tween Resize(float width, float seconds)
    {
        motion?.Kill();
        return motion = Tween.To(() => Light.Rect.ExtraSize, size => Light.Rect.ExtraSize = size, new Vector2(width), seconds)
            .With(Ease.OutCubic).On(this);
    }

    internal static TutorialBlocker Put(SceneObject canvas)
    {
        var made = new SceneObject("Blocker", canvas);
        made.Rect.Fill();
        Shape[] panels = [.. new[] { "Left", "Bottom", "Top", "Right" }.Select(side => made.Put<Shape>(side))];
        var light = made.Put<Shape>("Light", light =>
        {
            (light.Corners, light.Tint, light.CatchesTouches) = (Corners.Pill, ColorLibrary.Transparent, false);
            (light.Ring, light.RingColor) = (Dark, ColorLibrary.AlmostBlack.WithOpacity(0.6f));
        });
        light.Rect.ExtraSize = new(Dark);
        foreach (var part in panels.Append(light)) part.Object.Active = false;
        return made.Add<TutorialBlocker>(blocker => (blocker.Panels, blocker.Light) = (panels, light));
    }
}
