using System.Numerics;
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using Engine.Time;

namespace App.UI.Navigation.Transitions;

/// <summary>
/// Moves and scales an object along curves that run from 0 to 1 over its duration. Positions are fractions of the screen's size; position 0
/// and scale 1 are the normal state.
/// </summary>
public sealed class TransitionConfigLegacy : TransitionConfigBase
{
    private static readonly Curve none = new(new CurveKey(0, 0)), one = new(new CurveKey(0, 1));

    private float currentTime;
    private bool isColorTransition;
    private Vector2 screenSize;
    private Shape? fadeLayerImage;
    private SceneObject? target;

    public Curve TransitionX { get; init; } = none;
    public Curve TransitionY { get; init; } = none;
    public Curve TransitionScale { get; init; } = one;

    /// <summary>In seconds.</summary>
    public float Duration { get; init; } = 1;

    /// <summary>Whether the image over the screens is tinted too. If it ends on a visible colour, the object itself is hidden.</summary>
    public bool ColorFade { get; init; }
    public Curve ColorFadeCurve { get; init; } = Curve.Line();
    public Color ColorFadeBegin { get; init; } = Color.Black;
    public Color ColorFadeEnd { get; init; } = Color.Clear;

    public override bool IsStill => Duration == 0;
    public override Color? BeginColor => ColorFade && ColorFadeBegin.A > float.Epsilon ? ColorFadeBegin : null;
    public override Color? EndColor => ColorFade && ColorFadeEnd.A > float.Epsilon ? ColorFadeEnd : null;

    public override bool Init(SceneObject transitioning, UiRect screen, Shape fadeLayerImage)
    {
        if (!base.Init(transitioning, screen, fadeLayerImage)) return false;
        target = transitioning;
        screenSize = screen.Size;
        this.fadeLayerImage = fadeLayerImage;
        currentTime = 0;
        isColorTransition = ColorFade && !Near.Equal(fadeLayerImage.Tint, ColorFadeEnd);
        return true;
    }

    public override bool Animate()
    {
        if (ColorFade && !isColorTransition) return true;
        currentTime += Clock.Delta;
        var time = Duration > 0 ? currentTime / Duration : 1;
        target!.Rect.Position2 = new Vector2(TransitionX.At(time), TransitionY.At(time)) * screenSize;
        target.Rect.LocalScale = new(TransitionScale.At(time));
        if (isColorTransition) fadeLayerImage!.Tint = Color.Blend(ColorFadeBegin, ColorFadeEnd, ColorFadeCurve.At(time));
        return currentTime >= Duration;
    }

    public override void End()
    {
        if (EndColor is not null) target!.Active = false;
        base.End();
        (target, fadeLayerImage) = (null, null);
    }
}
