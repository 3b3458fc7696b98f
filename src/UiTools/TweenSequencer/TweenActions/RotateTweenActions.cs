using System.Numerics;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

// Angles are in degrees about the fixed axes.

public sealed class TransformRotateTweenAction : ATweenAction<Place>
{
    public Vector3 EndValue { get; set; }
    public TurnKind RotateMode { get; set; }

    protected override Tween GetTween(Place target) =>
        Tween.Angles(() => target.Rotation, turn => target.Rotation = turn, EndValue, Duration, RotateMode);
}

public sealed class TransformLocalRotateTweenAction : ATweenAction<Place>
{
    public Vector3 EndValue { get; set; }
    public TurnKind RotateMode { get; set; }

    protected override Tween GetTween(Place target) =>
        Tween.Angles(() => target.LocalRotation, turn => target.LocalRotation = turn, EndValue, Duration, RotateMode);
}

public sealed class TransformRotateQuaternionTweenAction : ATweenAction<Place>
{
    public Quaternion EndValue { get; set; } = Quaternion.Identity;

    protected override Tween GetTween(Place target) => Tween.To(() => target.Rotation, turn => target.Rotation = turn, EndValue, Duration);
}

public sealed class TransformLocalRotateQuaternionTweenAction : ATweenAction<Place>
{
    public Quaternion EndValue { get; set; } = Quaternion.Identity;

    protected override Tween GetTween(Place target) =>
        Tween.To(() => target.LocalRotation, turn => target.LocalRotation = turn, EndValue, Duration);
}

/// <summary>Several of these on one target are added up.</summary>
public sealed class TransformBlendableRotateByTweenAction : ATweenAction<Place>
{
    public Vector3 ByValue { get; set; }
    public TurnKind RotateMode { get; set; } = TurnKind.AddInWorld;

    protected override Tween GetTween(Place target) =>
        Tween.TurnBy(() => target.Rotation, turn => target.Rotation = turn, ByValue, Duration, RotateMode);
}

/// <inheritdoc cref="TransformBlendableRotateByTweenAction"/>
public sealed class TransformBlendableLocalRotateByTweenAction : ATweenAction<Place>
{
    public Vector3 ByValue { get; set; }
    public TurnKind RotateMode { get; set; } = TurnKind.AddInWorld;

    protected override Tween GetTween(Place target) =>
        Tween.TurnBy(() => target.LocalRotation, turn => target.LocalRotation = turn, ByValue, Duration, RotateMode);
}

/// <summary>The only axis about which the target may turn to look at a point.</summary>
public enum AxisConstraint { None, X, Y, Z }

/// <summary>Turns the target until its forward axis points at a position in the world.</summary>
public sealed class TransformLookAtTweenAction : ATweenAction<Place, Place>
{
    public Vector3 Towards { get; set; }
    public AxisConstraint AxisConstraint { get; set; }
    public Vector3 UpVector { get; set; } = Vector3.UnitY;

    protected override Tween GetTween(Place target)
    {
        var (towards, start, end) = (End(Towards, static place => place.Position), Quaternion.Identity, Quaternion.Identity);
        return Tween.Over(Duration, () =>
        {
            var way = towards - target.Position;
            way = AxisConstraint switch
            {
                AxisConstraint.X => way with { X = 0 },
                AxisConstraint.Y => way with { Y = 0 },
                AxisConstraint.Z => way with { Z = 0 },
                _ => way,
            };
            start = target.Rotation;
            end = way == Vector3.Zero ? start : Turn.Look(way, UpVector);
        }, part => target.Rotation = part switch { <= 0 => start, >= 1 => end, _ => Quaternion.Slerp(start, end, part) });
    }
}
