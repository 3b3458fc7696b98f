using System.Numerics;
using InstructionsLibrary.Geometry;

namespace InstructionsPlatform.Utilities;

public static class TransformationExtensions
{
    /// <summary>The same move in the scene's space.</summary>
    public static Matrix4x4 ToSceneMatrix(this Transformation transformation) =>
        Matrix4x4.CreateFromQuaternion(transformation.Rotation.PlovoValue) with { Translation = transformation.Position.PlovoValue };

    /// <summary>The way back of a move without scale.</summary>
    public static Matrix4x4 Back(this Matrix4x4 move) => Matrix4x4.Invert(move, out var back) ? back : Matrix4x4.Identity;
}
