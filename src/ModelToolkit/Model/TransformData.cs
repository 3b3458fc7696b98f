/*
 * Carries a position and rotation from one Place to another; it does not record whether they are
 * local, so a value must be applied by the counterpart of the method that read it.
 */
using System.Numerics;
using Engine.Objects;

namespace ModelToolkit.Model;

/// <summary>Where something stood.</summary>
public readonly record struct TransformData(Vector3 position, Quaternion rotation)
{
    public static TransformData FromTransform(Place t) => new(t.Position, t.Rotation);
    public static TransformData FromTransformLocal(Place t) => new(t.LocalPosition, t.LocalRotation);

    public void ApplyToTransform(Place t) => (t.Position, t.Rotation) = (position, rotation);
    public void ApplyToTransformLocal(Place t) => (t.LocalPosition, t.LocalRotation) = (position, rotation);
}
