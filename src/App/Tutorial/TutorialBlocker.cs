using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;

namespace App.Tutorial;

/// <summary>Lets only one rectangle of the screen be touched, and can put a circle of light on it.</summary>
public sealed class TutorialBlocker : Component
{
    /// <summary>So wide that the dark around the light covers any screen.</summary>
    private const float Dark = 3000, ShowTime = 0.4f, HideTime = 1;

    private Tween? motion;

    /// <summary>Left, bottom, top, right of the hole.</summary>
    [field: Designed] public Shape[] Panels { get; set; } = [];

    /// <summary>A clear circle in a dark ring.</summary>
    [field: Designed] public Shape Light { get; set; } = null!;

    /// <summary>The middle of the hole; the canvas runs from 0 to 1.</summary>
    public Vector2 ScreenCoords { get; private set; }

    /// <param name="anchor">The point of the screen from which the hole's own same point is measured.</param>
    /// <param name="radius">Of the light; none for a screen that is dark but for the hole.</param>
    public void Lock(TutorialAnchor anchor, Vector2 position, Vector2 size, float? radius)
    {
        var canvas = Rect.Size;
        var low = (canvas - size) * anchor.Point() + position;
        var (from, to) = (low / canvas, (low + size) / canvas);
        ScreenCoords = (from + to) / 2;
        Span<(Vector2 Low, Vector2 High)> places =
            [(Vector2.Zero, new(from.X, 1)), (new(from.X, 0), new(to.X, from.Y)), (new(from.X, to.Y), new(to.X, 1)), (new(to.X, 0), Vector2.One)];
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
        return motion = Tween.To(() => Light.Rect.ExtraSize, size => Light.Rect.ExtraSize = size, new Vector2(width), seconds).With(Ease.OutCubic).On(this);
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
