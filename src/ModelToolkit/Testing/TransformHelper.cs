/*
 * Holds six values apart from the object's Place: RefreshValues copies the place into them, and
 * each setter writes one of them back. After a setter the other properties keep their old values
 * until the next refresh.
 */
using System.Numerics;
using Engine.Objects;

namespace ModelToolkit.Testing;

/// <summary>Reads and sets the place of its object, each value by itself. Angles are in degrees.</summary>
public sealed class TransformHelper : Component
{
    public Vector3 LocalPosition { get; set; }
    public Quaternion LocalRotation { get; set; }
    public Vector3 LocalEulerAngles { get; set; }
    public Vector3 WorldPosition { get; set; }
    public Quaternion WorldRotation { get; set; }
    public Vector3 WorldEulerAngles { get; set; }

    /// <summary>
    /// Until this runs or a property is assigned, the rotations are (0, 0, 0, 0), which is not the
    /// identity.
    /// </summary>
    public void RefreshValues()
    {
        LocalPosition = Place.LocalPosition;
        LocalRotation = Place.LocalRotation;
        LocalEulerAngles = Place.LocalAngles;
        WorldPosition = Place.Position;
        WorldRotation = Place.Rotation;
        WorldEulerAngles = Place.Angles;
    }

    public void SetLocalPosition() => Place.LocalPosition = LocalPosition;
    public void SetLocalRotation() => Place.LocalRotation = LocalRotation;
    public void SetLocalEulerAngles() => Place.LocalAngles = LocalEulerAngles;
    public void SetWorldPosition() => Place.Position = WorldPosition;
    public void SetWorldRotation() => Place.Rotation = WorldRotation;
    public void SetWorldEulerAngles() => Place.Angles = WorldEulerAngles;
}
