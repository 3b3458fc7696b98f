using System.Numerics;
using InstructionsLibrary.Geometry;

namespace InstructionsPlatform.Utilities;

public static class TransformationExtensions
{
    /// <summary>Converts the transformation into the scene's coordinate system.</summary>
    public static Matrix4x4 ToSceneMatrix(this Transformation transformation) =>
        Matrix4x4.CreateFromQuaternion(transformation.Rotation.PlovoValue) with { Translation = transformation.Position.PlovoValue };

    /// <summary>Returns the inverse of a transformation, or the identity if there is none.</summary>
    public static Matrix4x4 Back(this Matrix4x4 move) => Matrix4x4.Invert(move, out var back) ? back : Matrix4x4.Identity;
}
