using System.Numerics;

namespace Engine.Maths;

/// <summary>Rotations, with angles in degrees.</summary>
public static class Turn
{
    public const float ToRadians = MathF.PI / 180;
    public const float ToDegrees = 180 / MathF.PI;

    public static Quaternion About(Vector3 axis, float degrees) =>
        Quaternion.CreateFromAxisAngle(Near.Unit(axis), degrees * ToRadians);

    /// <summary>Rotates about the fixed axes z, then x, then y.</summary>
    public static Quaternion FromAngles(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * ToRadians, degrees.X * ToRadians, degrees.Z * ToRadians);

    public static Quaternion FromAngles(float x, float y, float z) => FromAngles(new(x, y, z));

    /// <summary>Converts a rotation to angles, each in [0, 360).</summary>
    public static Vector3 ToAngles(Quaternion turn)
    {
        var q = Quaternion.Normalize(turn);
        var sinX = 2 * (q.W * q.X - q.Y * q.Z);
        float x, y, z;
        if (MathF.Abs(sinX) > 0.99999f)
        {
            // Looking straight up or down, rotations about y and z are the same: the whole angle is assigned to y.
            x = MathF.CopySign(MathF.PI / 2, sinX);
            y = 2 * MathF.Atan2(q.Y, q.W);
            z = 0;
        }
        else
        {
            x = MathF.Asin(sinX);
            y = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            z = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new(Round(x * ToDegrees), Round(y * ToDegrees), Round(z * ToDegrees));
    }

    /// <summary>Brings an angle into [0, 360).</summary>
    public static float Round(float degrees)
    {
        var rest = degrees % 360;
        if (rest < 0) rest += 360;
        return rest >= 360 ? 0 : rest;
    }

    /// <summary>Returns the rotation whose forward axis points along the direction; no rotation for a direction of length 0.</summary>
    public static Quaternion Look(Vector3 direction, Vector3 up)
    {
        var forward = Near.Unit(direction);
        if (forward == Vector3.Zero) return Quaternion.Identity;
        var right = Near.Unit(Vector3.Cross(up, forward));
        if (right == Vector3.Zero) right = Near.Unit(Vector3.Cross(MathF.Abs(forward.Y) < 0.9f ? Vector3.UnitY : Vector3.UnitZ, forward));
        var realUp = Vector3.Cross(forward, right);
        return Quaternion.CreateFromRotationMatrix(new(
            right.X, right.Y, right.Z, 0,
            realUp.X, realUp.Y, realUp.Z, 0,
            forward.X, forward.Y, forward.Z, 0,
            0, 0, 0, 1));
    }

    public static float Between(Quaternion a, Quaternion b)
    {
        var dot = MathF.Min(MathF.Abs(Quaternion.Dot(a, b)), 1);
        return Near.Equal(a, b) ? 0 : 2 * MathF.Acos(dot) * ToDegrees;
    }

    public static Quaternion Blend(Quaternion a, Quaternion b, float t) => Quaternion.Lerp(a, b, Math.Clamp(t, 0, 1));
}
