using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    /// <summary>A point on a sphere about the centre; angles in degrees.</summary>
    public static Vector3 CalculatePosition(float angleXY, float angleXZ, float zoomDistance, Vector3 centre)
    {
        var (up, round) = (MathF.SinCos(angleXY * Turn.ToRadians), MathF.SinCos(angleXZ * Turn.ToRadians));
        return centre + zoomDistance * new Vector3(round.Sin * up.Cos, up.Sin, round.Cos * up.Cos);
    }

    /// <summary>The rotation in the rows that exchange files hold.</summary>
    public static Matrix4x4 RotationQuarternion(Quaternion q) => Matrix4x4.CreateFromQuaternion(q);

    /// <summary>Blends each of the sixteen numbers.</summary>
    public static Matrix4x4 MatrixLerp(Matrix4x4 from, Matrix4x4 to, float time) => Matrix4x4.Lerp(from, to, Math.Clamp(time, 0, 1));

    /// <summary>Whether both point the same way and end close together. What has no length has no way to point.</summary>
    public static bool ApproxVectors(Vector3 vectorOne, Vector3 vectorTwo, float dotThreshhold, float displacementThreshold)
    {
        var apart = Vector3.Abs(vectorOne - vectorTwo);
        return Vector3.Dot(Near.Unit(vectorOne), Near.Unit(vectorTwo)) >= dotThreshhold
            && MathF.Max(apart.X, MathF.Max(apart.Y, apart.Z)) <= displacementThreshold;
    }

    /// <summary>Whether they differ by no more than this part of the first one's length.</summary>
    public static bool ApproxVectorsMagnitudePercent(Vector3 vectorOne, Vector3 vectorTwo, float dif) =>
        (vectorOne - vectorTwo).LengthSquared() <= vectorOne.LengthSquared() * dif * dif;

    /// <summary>Carries a value from one range into another, also from outside it.</summary>
    public static float Remap(float value, float from1, float to1, float from2, float to2) =>
        (value - from1) / (to1 - from1) * (to2 - from2) + from2;

    /// <summary>The scales of the place and all above it, multiplied part by part.</summary>
    public static Vector3 GlobalScale(Place t) => t.Parent is { } parent ? t.LocalScale * GlobalScale(parent) : t.LocalScale;
}
