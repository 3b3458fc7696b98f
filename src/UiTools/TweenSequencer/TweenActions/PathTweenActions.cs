using System.Numerics;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;

namespace UiTools.TweenSequencer.TweenActions;

/// <summary>The orientation of a target that follows a path.</summary>
public enum PathMode
{
    /// <summary>The target does not turn.</summary>
    Ignore,

    /// <summary>The target looks ahead.</summary>
    Full3D,

    /// <summary>For a view from above: the target's right side leads.</summary>
    TopDown2D,

    /// <summary>For a view from the side: like <see cref="TopDown2D"/>, but mirrored where the target would be upside down.</summary>
    SideScroller2D,
}

public sealed class TransformPathTweenAction : ATweenAction<Place>
{
    /// <summary>The points of the path after the target's current position.</summary>
    public MotionPath EndValue { get; set; } = new([]);
    public PathMode PathMode { get; set; }

    protected override Tween GetTween(Place target) => PathMode.Follow(EndValue, Duration,
        () => target.Position, at => target.Position = at, () => target.Rotation, turn => target.Rotation = turn);
}

public sealed class TransformLocalPathTweenAction : ATweenAction<Place>
{
    /// <inheritdoc cref="TransformPathTweenAction.EndValue"/>
    public MotionPath EndValue { get; set; } = new([]);
    public PathMode PathMode { get; set; }

    protected override Tween GetTween(Place target) => PathMode.Follow(EndValue, Duration,
        () => target.LocalPosition, at => target.LocalPosition = at, () => target.LocalRotation, turn => target.LocalRotation = turn);
}

public sealed class TransformJumpTweenAction : ATweenAction<Place, Place>
{
    public Vector3 EndValue { get; set; }

    /// <summary>The height of the jump.</summary>
    public float JumpPower { get; set; }
    public int NumJumps { get; set; } = 1;
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) => Tween.Jump(() => target.Position, Snap(at => target.Position = at, Snapping),
        End(EndValue, static place => place.Position), JumpPower, NumJumps, Duration);
}

public sealed class TransformLocalJumpTweenAction : ATweenAction<Place>
{
    public Vector3 EndValue { get; set; }

    /// <inheritdoc cref="TransformJumpTweenAction.JumpPower"/>
    public float JumpPower { get; set; }
    public int NumJumps { get; set; } = 1;
    public bool Snapping { get; set; }

    protected override Tween GetTween(Place target) =>
        Tween.Jump(() => target.LocalPosition, Snap(at => target.LocalPosition = at, Snapping), EndValue, JumpPower, NumJumps, Duration);
}

public sealed class RectTransformJumpAnchorPosTweenAction : ATweenAction<Engine.Objects.UiRect>
{
    public Vector2 EndValue { get; set; }

    /// <inheritdoc cref="TransformJumpTweenAction.JumpPower"/>
    public float JumpPower { get; set; }
    public int NumJumps { get; set; } = 1;
    public bool Snapping { get; set; }

    protected override Tween GetTween(Engine.Objects.UiRect target) => Tween.Jump(() => target.AnchoredPosition,
        Snap(at => target.AnchoredPosition = at, Snapping), new(EndValue, target.AnchoredPosition.Z), JumpPower, NumJumps, Duration);
}

internal static class Paths
{
    public static Tween Follow(this PathMode mode, MotionPath path, double seconds, Func<Vector3> getPosition, Action<Vector3> setPosition,
        Func<Quaternion> getTurn, Action<Quaternion> setTurn)
    {
        var (start, turn) = (Vector3.Zero, Quaternion.Identity);
        return Tween.Over(seconds, () => (start, turn) = (getPosition(), getTurn()), part =>
        {
            setPosition(path.At(start, part));
            if (mode != PathMode.Ignore) setTurn(part <= 0 ? turn : mode.Along(path.Direction(start, part)));
        });
    }

    private static Quaternion Along(this PathMode mode, Vector3 direction)
    {
        if (mode == PathMode.Full3D) return Turn.Look(direction, Vector3.UnitY);
        var angle = MathF.Atan2(direction.Y, direction.X) * Turn.ToDegrees;
        return mode == PathMode.SideScroller2D && direction.X < 0 ? Turn.FromAngles(0, 180, 180 - angle) : Turn.FromAngles(0, 0, angle);
    }
}
