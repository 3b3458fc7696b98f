using System.Numerics;
using Engine.Maths;

namespace Engine.ThreeD;

/// <summary>The part of the world that is visible in a picture.</summary>
public readonly struct Frustum
{
    private readonly Plane left, right, low, top, near, far;

    public Frustum(in Matrix4x4 toClip)
    {
        var (m, w) = (toClip, new Vector4(toClip.M14, toClip.M24, toClip.M34, toClip.M44));
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        left = new(w + x);
        right = new(w - x);
        low = new(w + y);
        top = new(w - y);
        near = new(w + z);
        far = new(w - z);
    }

    /// <summary>Returns false only if no part of the box is visible.</summary>
    public bool Sees(in Bounds box) =>
        IsInFront(left, box) && IsInFront(right, box) && IsInFront(low, box) && IsInFront(top, box) && IsInFront(near, box)
            && IsInFront(far, box);

    private static bool IsInFront(in Plane plane, in Bounds box) =>
        Vector3.Dot(plane.Normal, box.Center) + Vector3.Dot(Vector3.Abs(plane.Normal), box.HalfSize) + plane.D >= 0;
}
