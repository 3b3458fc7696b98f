using System.Numerics;
using Engine.Maths;

namespace Engine.Objects;

/// <summary>
/// An object's position, rotation and scale: x right, y up, z forward, left-handed. Matrices use row vectors; A·B applies A first.
/// </summary>
public class Place
{
    private protected Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;
    private Matrix4x4 toWorld = Matrix4x4.Identity;
    private Matrix4x4 toLocal;
    private bool worldIsStale = true;
    private bool localIsStale = true;

    internal Place(SceneObject owner) => Object = owner;

    public SceneObject Object { get; }
    public Place? Parent => Object.Parent?.Place;

    /// <summary>Increases whenever this place or one above it moves.</summary>
    public int Version { get; private set; }

    public virtual Vector3 LocalPosition
    {
        get => localPosition;
        set
        {
            if (localPosition == value) return;
            localPosition = value;
            Moved();
        }
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            if (localRotation == value) return;
            localRotation = value;
            Moved();
        }
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            Moved();
        }
    }

    public Vector3 Position
    {
        get => ToWorld.Translation;
        set => LocalPosition = Parent is { } parent ? parent.PointToLocal(value) : value;
    }

    public Quaternion Rotation
    {
        get => Parent is { } parent ? parent.Rotation * LocalRotation : LocalRotation;
        set => LocalRotation = Parent is { } parent ? Quaternion.Inverse(parent.Rotation) * value : value;
    }

    /// <summary>The scale in world coordinates, as far as one vector can express it.</summary>
    public Vector3 WorldScale
    {
        get
        {
            var turnedBack = Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(Rotation));
            var pure = ToWorld with { Translation = Vector3.Zero } * turnedBack;
            return new(pure.M11, pure.M22, pure.M33);
        }
    }

    /// <summary>The rotation in degrees about the fixed axes z, then x, then y.</summary>
    public Vector3 LocalAngles
    {
        get => Turn.ToAngles(LocalRotation);
        set => LocalRotation = Turn.FromAngles(value);
    }

    public Vector3 Angles
    {
        get => Turn.ToAngles(Rotation);
        set => Rotation = Turn.FromAngles(value);
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);
    public Vector3 Up => Vector3.Transform(Vector3.UnitY, Rotation);
    public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, Rotation);

    public Matrix4x4 ToWorld
    {
        get
        {
            if (!worldIsStale) return toWorld;
            Measure();
            var local = Matrix4x4.CreateScale(localScale) * Matrix4x4.CreateFromQuaternion(localRotation);
            local.Translation = LocalPosition;
            toWorld = Parent is { } parent ? local * parent.ToWorld : local;
            worldIsStale = false;
            localIsStale = true;
            return toWorld;
        }
    }

    public Matrix4x4 ToLocal
    {
        get
        {
            var world = ToWorld;
            if (!localIsStale) return toLocal;
            // A scale of 0 cannot be inverted: every point is then mapped to the origin.
            if (!Matrix4x4.Invert(world, out toLocal)) toLocal = default;
            localIsStale = false;
            return toLocal;
        }
    }

    public Vector3 PointToWorld(Vector3 point) => Vector3.Transform(point, ToWorld);
    public Vector3 PointToLocal(Vector3 point) => Vector3.Transform(point, ToLocal);
    public Vector3 VectorToWorld(Vector3 vector) => Vector3.TransformNormal(vector, ToWorld);
    public Vector3 VectorToLocal(Vector3 vector) => Vector3.TransformNormal(vector, ToLocal);

    public void LookAt(Vector3 target) => LookAt(target, Vector3.UnitY);
    public void LookAt(Vector3 target, Vector3 up) => Rotation = Turn.Look(target - Position, up);

    public void TurnBy(Vector3 axis, float degrees) => LocalRotation *= Turn.About(axis, degrees);

    public void TurnAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Turn.About(axis, degrees);
        Position = point + Vector3.Transform(Position - point, turn);
        Rotation = turn * Rotation;
    }

    /// <summary>Takes over the local position, rotation and scale of <paramref name="other"/>.</summary>
    internal virtual void TakeFrom(Place other)
    {
        LocalPosition = other.LocalPosition;
        LocalRotation = other.LocalRotation;
        LocalScale = other.LocalScale;
    }

    /// <summary>Called before the matrix is recalculated, to update values that depend on the same input.</summary>
    private protected virtual void Measure() { }

    /// <summary>Called when this place or one above it has moved, and with it everything below.</summary>
    internal void Moved()
    {
        if (this is UiRect) Redraw.Ask(Object);
        else Redraw.Ask(); // cameras draw it, whatever groups it is in
        Spread(this);
    }

    private static void Spread(Place place)
    {
        place.Version++;
        // The children of an outdated place have been marked already, and have not been read since.
        if (place.worldIsStale) return;
        place.worldIsStale = true;
        foreach (var child in place.Object.Children) Spread(child.Place);
    }
}
