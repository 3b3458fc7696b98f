using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

public sealed class RectTransformAnchorPosTweenAction : ATweenAction<UiRect, UiRect>
{
    public Vector2 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) =>
        To(() => target.Position2, at => target.Position2 = at, End(EndValue, static rect => rect.Position2), Snapping);
}

public sealed class RectTransformAnchorPosXTweenAction : ATweenAction<UiRect, UiRect>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) =>
        To(() => target.Position2.X, x => target.Position2 = target.Position2 with { X = x },
            End(EndValue, static rect => rect.Position2.X), Snapping);
}

public sealed class RectTransformAnchorPosYTweenAction : ATweenAction<UiRect, UiRect>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) =>
        To(() => target.Position2.Y, y => target.Position2 = target.Position2 with { Y = y },
            End(EndValue, static rect => rect.Position2.Y), Snapping);
}

public sealed class RectTransformAnchorMinTweenAction : ATweenAction<UiRect>
{
    public Vector2 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.AnchorLow, anchor => target.AnchorLow = anchor, EndValue, Snapping);
}

public sealed class RectTransformAnchorMaxTweenAction : ATweenAction<UiRect>
{
    public Vector2 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) =>
        To(() => target.AnchorHigh, anchor => target.AnchorHigh = anchor, EndValue, Snapping);
}

public sealed class RectTransformPivotTweenAction : ATweenAction<UiRect>
{
    public Vector2 EndValue { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.Pivot, pivot => target.Pivot = pivot, EndValue);
}

public sealed class RectTransformPivotXTweenAction : ATweenAction<UiRect>
{
    public float EndValue { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.Pivot.X, x => target.Pivot = target.Pivot with { X = x }, EndValue);
}

public sealed class RectTransformPivotYTweenAction : ATweenAction<UiRect>
{
    public float EndValue { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.Pivot.Y, y => target.Pivot = target.Pivot with { Y = y }, EndValue);
}

// A change of size affects the parent groups, which are laid out again at each step.

public sealed class RectTransformSizeDeltaTweenAction : ATweenAction<UiRect>
{
    public Vector2 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.ExtraSize, size =>
    {
        target.ExtraSize = size;
        target.MarkLayout();
    }, EndValue, Snapping);
}

public sealed class RectTransformSizeDeltaXTweenAction : ATweenAction<UiRect>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.ExtraSize.X, width =>
    {
        target.ExtraSize = target.ExtraSize with { X = width };
        target.MarkLayout();
    }, EndValue, Snapping);
}

public sealed class RectTransformSizeDeltaYTweenAction : ATweenAction<UiRect>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.ExtraSize.Y, height =>
    {
        target.ExtraSize = target.ExtraSize with { Y = height };
        target.MarkLayout();
    }, EndValue, Snapping);
}

public sealed class RectTransformScaleTweenAction : ATweenAction<UiRect, UiRect>
{
    public Vector3 EndValue { get; set; } = Vector3.One;
    public bool Snapping { get; set; }

    protected override Tween GetTween(UiRect target) => To(() => target.LocalScale, scale =>
    {
        target.LocalScale = scale;
        target.MarkLayout();
    }, End(EndValue, static rect => rect.LocalScale), Snapping);
}

/// <summary>Rotates the target around another element. The ease cannot exceed the angle.</summary>
public sealed class RectTransformRotateAroundTweenAction : ATweenAction<UiRect>
{
    [field: Designed] public required UiRect RotateAround { get; set; }

    /// <summary>In degrees, counterclockwise.</summary>
    public float RotateAngle { get; set; }

    protected override Tween GetTween(UiRect target)
    {
        var turned = 0f;
        return Tween.Over(Duration, part =>
        {
            var angle = Math.Clamp(part, 0, 1) * RotateAngle;
            target.TurnAround(RotateAround.Position, Vector3.UnitZ, angle - turned);
            turned = angle;
        });
    }
}
