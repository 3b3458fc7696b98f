using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Foundation.Logging;
using ModelToolkit.Utilities;

namespace ModelToolkit.Exporters;

/// <summary>Logs where a transformation out of a model's file lies in the scene.</summary>
public sealed class QbxfToPlovo : Component
{
    /// <summary>Three rows of the rotation, then the position, all with commas between them.</summary>
    [Designed] public string damatrix = "1,0,0,0,1,0,0,0,1,0,0,0";

    protected override void Started()
    {
        var m = Utils.StringToFloatArray(damatrix);
        var matrix = new Matrix4x4(m[0], m[1], m[2], 0, m[3], m[4], m[5], 0, m[6], m[7], m[8], 0, m[9], m[10], m[11], 0);
        var (at, turn) = (GetPosition(matrix), GetRotation(matrix));
        ZEKOLogger.LogDebug(ModelSDKLogCategories.Utils, $"({at.X:N6}, {at.Y:N6}, {at.Z:N6})");
        ZEKOLogger.LogDebug(ModelSDKLogCategories.Utils, $"({turn.X:N6}, {turn.Y:N6}, {turn.Z:N6}, {turn.W:N6})");
    }

    public static Vector3 GetPosition(Matrix4x4 matrix) => new(-matrix.M41, matrix.M42, matrix.M43);

    public static Quaternion GetRotation(Matrix4x4 matrix)
    {
        // The file's rows are the columns of the library, which turns the other way round.
        var turn = Quaternion.Conjugate(Quaternion.CreateFromRotationMatrix(matrix with { M41 = 0, M42 = 0, M43 = 0, M44 = 1 }));
        return new(-turn.X, turn.Y, turn.Z, turn.W);
    }
}

/// <summary>Logs where something in the scene would lie in a model's file.</summary>
public sealed class PlovoToQbxf : Component
{
    [Designed] public Place? target;
    private Vector3 _position, _rotation;

    protected override void Enabled()
    {
        var place = target ?? Place;
        (_position, _rotation) = (place.Position, place.Angles);
        ZEKOLogger.LogDebug(ModelSDKLogCategories.Utils, GetBoneTransformationString(0));
    }

    public string GetBoneTransformationString(float xOffset)
    {
        var turn = Turn.FromAngles(_rotation);
        var rows = Matrix4x4.Transpose(Matrix4x4.CreateFromQuaternion(new(-turn.X, turn.Y, turn.Z, turn.W)));
        return string.Join(", ", new[]
        {
            rows.M11, rows.M12, rows.M13, rows.M21, rows.M22, rows.M23, rows.M31, rows.M32, rows.M33,
            xOffset - _position.X, _position.Y, _position.Z,
        }.Select(Utils.TrunkFloat));
    }
}
