using System.Globalization;
using System.Numerics;

namespace Sets;

/// <summary>
/// A position in centimetres and a rotation. The file's origin is the middle of the ground's lower face, and its x axis points the
/// other way.
/// </summary>
internal readonly record struct Place(Vector3 Position, Quaternion Turn)
{
    public const float Stud = 0.8f, Plate = 0.32f;
    public static readonly Place Here = new(Vector3.Zero, Quaternion.Identity);
    public static Vector3 Middle { get; set; }

    public static Place At(float x, float y, float z, float degrees = 0) => new(InLength(x, y, z), Around(Vector3.UnitY, degrees));
    public static Vector3 InLength(float x, float y, float z) => new(x * Stud, y * Plate, z * Stud);
    public static Quaternion Around(Vector3 axis, float degrees) => Quaternion.CreateFromAxisAngle(axis, degrees * MathF.PI / 180);
    public static Vector3 Outwards(int side) =>
        side switch { 0 => Vector3.UnitZ, 1 => Vector3.UnitX, 2 => -Vector3.UnitZ, _ => -Vector3.UnitX };

    public Place Inverse => new(Vector3.Transform(-Position, Quaternion.Inverse(Turn)), Quaternion.Inverse(Turn));
    public bool IsStraight => MathF.Abs(Turn.W) > 0.999999f;

    /// <summary>Converts a place relative to this one into one relative to the model.</summary>
    public Place Of(Place inner) => new(Apply(inner.Position), Turn * inner.Turn);

    public Vector3 Apply(Vector3 inner) => Position + Vector3.Transform(inner, Turn);

    public static Vector3 ToFile(Vector3 place) => new(Middle.X - place.X, place.Y, place.Z - Middle.Z);
    public static Vector3 WayToFile(Vector3 way) => way with { X = -way.X };
    public static Quaternion ToFile(Quaternion turn) => new(turn.X, -turn.Y, -turn.Z, turn.W);
    public Matrix4x4 MatrixInFile => Matrix4x4.CreateFromQuaternion(ToFile(Turn)) * Matrix4x4.CreateTranslation(ToFile(Position));
    public string PositionInFile => Text(ToFile(Position));
    public string TurnInFile => Text(ToFile(Turn));

    public static string Text(Vector3 v) => Text(3, v.X, v.Y, v.Z);
    public static string Text(Quaternion q) => Text(6, q.X, q.Y, q.Z, q.W);

    private static string Text(int digits, params float[] numbers) =>
        string.Join(',', numbers.Select(number => (MathF.Round(number, digits) + 0f).ToString(CultureInfo.InvariantCulture)));
}
