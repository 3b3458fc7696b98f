using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

public sealed class TransformScaleTweenAction : ATweenAction<Place>
{
    public Vector3 EndValue { get; set; } = Vector3.One;

    protected override Tween GetTween(Place target) => To(() => target.LocalScale, scale => target.LocalScale = scale, EndValue);
}

public sealed class TransformScaleXTweenAction : ATweenAction<Place>
{
    public float EndValue { get; set; } = 1;

    protected override Tween GetTween(Place target) =>
        To(() => target.LocalScale.X, x => target.LocalScale = target.LocalScale with { X = x }, EndValue);
}

public sealed class TransformScaleYTweenAction : ATweenAction<Place>
{
    public float EndValue { get; set; } = 1;

    protected override Tween GetTween(Place target) =>
        To(() => target.LocalScale.Y, y => target.LocalScale = target.LocalScale with { Y = y }, EndValue);
}

public sealed class TransformScaleZTweenAction : ATweenAction<Place>
{
    public float EndValue { get; set; } = 1;

    protected override Tween GetTween(Place target) =>
        To(() => target.LocalScale.Z, z => target.LocalScale = target.LocalScale with { Z = z }, EndValue);
}

/// <summary>Several of these on one target are added up.</summary>
public sealed class TransformBlendableScaleByTweenAction : ATweenAction<Place>
{
    /// <summary>The value added to the scale.</summary>
    public Vector3 EndValue { get; set; }

    protected override Tween GetTween(Place target) =>
        Tween.By(() => target.LocalScale, scale => target.LocalScale = scale, EndValue, Duration);
}
