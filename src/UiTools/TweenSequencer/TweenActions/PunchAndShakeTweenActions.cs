using System.Numerics;
using Engine.Motion;
using Engine.Objects;
using Engine.ThreeD;

namespace UiTools.TweenSequencer.TweenActions;

/// <summary>Pushes the target: it swings out, back beyond its start, and comes to rest there.</summary>
public abstract class PunchTweenAction<T> : ATweenAction<T> where T : Place
{
    /// <summary>The offset of the first swing.</summary>
    public Vector3 Punch { get; set; }

    /// <summary>Swings per second.</summary>
    public int Vibrato { get; set; } = 10;

    /// <summary>How far the target swings back beyond its start, as a fraction from 0 to 1.</summary>
    public float Elasticity { get; set; } = 1;

    protected Tween Strike(Func<Vector3> get, Action<Vector3> set) => Tween.Punch(get, set, Punch, Duration, Vibrato, Elasticity);
}

/// <summary>Shakes the target around its position, where it comes to rest.</summary>
public abstract class ShakeTweenAction<T> : ATweenAction<T> where T : class
{
    /// <summary>The maximum offset along each axis.</summary>
    public Vector3 Strength { get; set; } = new(3);

    /// <summary>Changes of direction per second.</summary>
    public int Vibrato { get; set; } = 10;

    /// <summary>The maximum deviation of each step from the previous line, in degrees up to 180.</summary>
    public float Randomness { get; set; } = 90;

    /// <summary>Whether the shaking gets weaker towards the end.</summary>
    public bool FadeOut { get; set; } = true;

    protected Tween Tremble(Func<Vector3> get, Action<Vector3> set, bool flat = false) =>
        Tween.Shake(get, set, Strength, Duration, Vibrato, Randomness, FadeOut, flat);
}

public sealed class RectTransformPunchAnchorPosTweenAction : PunchTweenAction<UiRect>
{
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) =>
        Strike(() => target.AnchoredPosition, Snap(at => target.AnchoredPosition = at, Snapping));
}

public sealed class TransformPunchPositionTweenAction : PunchTweenAction<Place>
{
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) => Strike(() => target.LocalPosition, Snap(at => target.LocalPosition = at, Snapping));
}

public sealed class TransformPunchRotationTweenAction : PunchTweenAction<Place>
{
    protected override Tween GetTween(Place target) => Strike(() => target.LocalAngles, angles => target.LocalAngles = angles);
}

public sealed class TransformPunchScaleTweenAction : PunchTweenAction<Place>
{
    protected override Tween GetTween(Place target) => Strike(() => target.LocalScale, scale => target.LocalScale = scale);
}

public sealed class RectTransformShakeAnchorPosTweenAction : ShakeTweenAction<UiRect>
{
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) =>
        Tremble(() => target.AnchoredPosition, Snap(at => target.AnchoredPosition = at, Snapping), flat: true);
}

public sealed class TransformShakePositionTweenAction : ShakeTweenAction<Place>
{
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) => Tremble(() => target.LocalPosition, Snap(at => target.LocalPosition = at, Snapping));
}

public sealed class TransformShakeRotationTweenAction : ShakeTweenAction<Place>
{
    protected override Tween GetTween(Place target) => Tremble(() => target.LocalAngles, angles => target.LocalAngles = angles);
}

public sealed class TransformShakeScaleTweenAction : ShakeTweenAction<Place>
{
    protected override Tween GetTween(Place target) => Tremble(() => target.LocalScale, scale => target.LocalScale = scale);
}

public sealed class CameraShakePositionTweenAction : ShakeTweenAction<Camera>
{
    protected override Tween GetTween(Camera target) => Tremble(() => target.Place.LocalPosition, at => target.Place.LocalPosition = at);
}

public sealed class CameraShakeRotationTweenAction : ShakeTweenAction<Camera>
{
    protected override Tween GetTween(Camera target) =>
        Tremble(() => target.Place.LocalAngles, angles => target.Place.LocalAngles = angles);
}
