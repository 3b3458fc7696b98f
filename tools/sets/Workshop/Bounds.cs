/*
 * Measures the box around bricks as a pose shows them. Pose.Then derives a view's pose from the
 * one before it, and Pose.Apply turns a place accordingly. Bounds widens low and high over such
 * turned corners, and InFile picks two opposite ones by how the pose's eye sees the box.
 */
using System.Numerics;

namespace Sets;

/// <summary>The orientation of the model in front of the camera.</summary>
internal sealed record Pose(Place? Upright, Vector3 Angles, Quaternion Eye)
{
    public static readonly Quaternion Standard = new(-0.2883015f, -0.2866609f, -0.090909414f, 0.90908927f);

    /// <summary>
    /// What the view leaves null is kept, but a camera without an eye, as LookWith sets it, brings
    /// back Standard.
    /// </summary>
    public Pose Then(View view) => new(Upright, view.Rotation ?? Angles, view.Eye ?? (view.Camera is null ? Eye : Standard));

    public Vector3 Apply(Vector3 place)
    {
        var turned = Place.ToFile(place);
        var origin = Upright is { } upright ? Place.ToFile(upright.Position) : Vector3.Zero;
        if (Upright is { } brick) turned = Vector3.Transform(turned - origin, Quaternion.Inverse(Place.ToFile(brick.Turn)));
        var angles = Angles * MathF.PI / 180;
        // Vectors are rows, so the Z turn comes first, then X, then Y; the upright brick's
        // position stays fixed.
        return Vector3.Transform(turned,
            Matrix4x4.CreateRotationZ(angles.Z) * Matrix4x4.CreateRotationX(angles.X) * Matrix4x4.CreateRotationY(angles.Y)) + origin;
    }
}

internal sealed class Bounds
{
    private readonly Vector3 low = new(float.MaxValue), high = new(float.MinValue);
    private readonly Pose pose;

    public Bounds(IEnumerable<Piece> pieces, Pose pose, IEnumerable<Vector3> further)
        : this(pieces.SelectMany(piece => piece.Corners).Concat(further).Select(pose.Apply), pose) { }

    private Bounds(IEnumerable<Vector3> corners, Pose pose)
    {
        this.pose = pose;
        foreach (var corner in corners) (low, high) = (Vector3.Min(low, corner), Vector3.Max(high, corner));
        // Without corners the inverted start values remain, and the box becomes a point at zero.
        if (low.X > high.X) (low, high) = (Vector3.Zero, Vector3.Zero);
    }

    public Vector3 Middle => (low + high) / 2;

    /// <summary>
    /// low and high are already posed, so only the new corners go through Apply.
    /// </summary>
    public Bounds With(IEnumerable<Vector3> corners) => new([low, high, .. corners.Select(pose.Apply)], pose);

    /// <summary>
    /// The bounds as the file gives them: two corners, furthest apart on the screen along its shorter side, which the camera
    /// frames.
    /// </summary>
    public string InFile
    {
        get
        {
            var (right, up) = (Vector3.Transform(Vector3.UnitX, pose.Eye), Vector3.Transform(Vector3.UnitY, pose.Eye));
            var size = high - low;
            // The other four diagonals differ only in sign, which Abs ignores. With size (3, 2, 4)
            // and right (0.6, 0, -0.8), the first spans 1.4 and the second 5.
            Vector3[] diagonals = [size, size with { Z = -size.Z }, size with { X = -size.X }, new(-size.X, size.Y, -size.Z)];
            var widest = diagonals.MaxBy(way => MathF.Abs(Vector3.Dot(way, right)));
            var highest = diagonals.MaxBy(way => MathF.Abs(Vector3.Dot(way, up)));
            var way = MathF.Abs(Vector3.Dot(highest, up)) > MathF.Abs(Vector3.Dot(widest, right)) ? widest : highest;
            return $"{Place.Text(Middle - way / 2)},{Place.Text(Middle + way / 2)}";
        }
    }
}
