using System.Numerics;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

public sealed class TransformMoveTweenAction : ATweenAction<Place, Place>
{
    public Vector3 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.Position, at => target.Position = at, End(EndValue, static place => place.Position), Snapping);
}

public sealed class TransformMoveXTweenAction : ATweenAction<Place, Place>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.Position.X, x => target.Position = target.Position with { X = x },
            End(EndValue, static place => place.Position.X), Snapping);
}

public sealed class TransformMoveYTweenAction : ATweenAction<Place, Place>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.Position.Y, y => target.Position = target.Position with { Y = y },
            End(EndValue, static place => place.Position.Y), Snapping);
}

public sealed class TransformMoveZTweenAction : ATweenAction<Place, Place>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.Position.Z, z => target.Position = target.Position with { Z = z },
            End(EndValue, static place => place.Position.Z), Snapping);
}

public sealed class TransformLocalMoveTweenAction : ATweenAction<Place>
{
    public Vector3 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) => To(() => target.LocalPosition, at => target.LocalPosition = at, EndValue, Snapping);
}

public sealed class TransformLocalMoveXTweenAction : ATweenAction<Place, Place>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.LocalPosition.X, x => target.LocalPosition = target.LocalPosition with { X = x },
            End(EndValue, static place => place.LocalPosition.X), Snapping);
}

public sealed class TransformLocalMoveYTweenAction : ATweenAction<Place>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.LocalPosition.Y, y => target.LocalPosition = target.LocalPosition with { Y = y }, EndValue, Snapping);
}

public sealed class TransformLocalMoveZTweenAction : ATweenAction<Place>
{
    public float EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        To(() => target.LocalPosition.Z, z => target.LocalPosition = target.LocalPosition with { Z = z }, EndValue, Snapping);
}

/// <summary>Several of these on one target are added up.</summary>
public sealed class TransformBlendableMoveByTweenAction : ATweenAction<Place>
{
    /// <summary>The offset of the movement, not its destination.</summary>
    public Vector3 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        Tween.By(() => target.Position, Snap(at => target.Position = at, Snapping), EndValue, Duration);
}

/// <inheritdoc cref="TransformBlendableMoveByTweenAction"/>
public sealed class TransformBlendableLocalMoveByTweenAction : ATweenAction<Place>
{
    /// <inheritdoc cref="TransformBlendableMoveByTweenAction.EndValue"/>
    public Vector3 EndValue { get; set; }
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        Tween.By(() => target.LocalPosition, Snap(at => target.LocalPosition = at, Snapping), EndValue, Duration);
}
