/*
 * Pairs a rotation with a position and converts to and from a matrix that turns first and then
 * moves. A matrix to be read must hold only those two, as scale has no place here.
 */
using System.Numerics;

namespace InstructionsLibrary.Geometry;

public readonly record struct Transformation(Position3D Position, Rotation3D Rotation)
{
    public Transformation(Vector3 position, Quaternion rotation) : this(new Position3D(position), new Rotation3D(rotation)) { }

    public Transformation(Matrix4x4 matrix) : this(matrix.Translation, Quaternion.CreateFromRotationMatrix(matrix)) { }

    public Matrix4x4 ToMatrix()
    {
        var matrix = Matrix4x4.CreateFromQuaternion(Rotation.Value);
        matrix.Translation = Position.Value;
        return matrix;
    }

    public override string ToString() => $"(Position: {Position}, Rotation: {Rotation})";
}
