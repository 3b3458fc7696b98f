using System.Numerics;
using InstructionsLibrary.Bricks;
using InstructionsLibrary.Instructions;

namespace SetChecks;

/// <summary>Counts how much of each brick a view shows.</summary>
internal sealed class Screen(View view)
{
    private const float Scale = 14;
    private readonly Dictionary<Part, Matrix4x4> moves = MovesOf(view.Explosions, Matrix4x4.Identity).DistinctBy(move => move.Part)
        .ToDictionary(move => move.Part, move => move.Move);
    private readonly Matrix4x4 toScreen = view.ModelTransformation.ToMatrix()
        * Matrix4x4.CreateFromQuaternion(Quaternion.Inverse(view.Camera.Transformation.Rotation.Value)) * Matrix4x4.CreateScale(Scale);

    public static IEnumerable<(Part Part, Matrix4x4 Move)> MovesOf(IEnumerable<Explode> explosions, Matrix4x4 outer)
    {
        foreach (var explosion in explosions)
        {
            Matrix4x4.Invert(explosion.RigTransformation.ToMatrix(), out var rig);
            var move = rig * explosion.ExplodedTransformation.ToMatrix() * outer;
            foreach (var part in explosion.ExplodedParts) yield return (part.Part, move);
            foreach (var nested in MovesOf(explosion.Explosions, move)) yield return nested;
        }
    }

    public Dictionary<Body, int> Count(IEnumerable<Body> standing, IReadOnlyCollection<Body> counted)
    {
        var faces = new List<(Body Body, Vector3 Corner, Vector3 A, Vector3 B)>();
        foreach (var body in standing)
        {
            var move = moves.GetValueOrDefault(body.Part, Matrix4x4.Identity) * toScreen;
            foreach (var box in body.Boxes.Select(box => box * move))
            {
                Vector3[] edges = [new(box.M11, box.M12, box.M13), new(box.M21, box.M22, box.M23), new(box.M31, box.M32, box.M33)];
                for (var i = 0; i < 3; i++)
                {
                    var (a, b, edge) = (edges[(i + 1) % 3], edges[(i + 2) % 3], edges[i]);
                    // Draws the nearer one of two opposite faces; the camera looks along −z.
                    var normal = Vector3.Cross(a, b);
                    if (Vector3.Dot(normal, edge) < 0) normal = -normal;
                    faces.Add((body, box.Translation + (normal.Z > 0 ? edge : -edge) / 2 - a / 2 - b / 2, a, b));
                }
            }
        }
        var counts = counted.ToDictionary(body => body, _ => 0);
        if (faces.Count == 0) return counts;
        var low = faces.Aggregate(new Vector3(float.MaxValue),
            (least, face) => Vector3.Min(least,
                Vector3.Min(Vector3.Min(face.Corner, face.Corner + face.A),
                    Vector3.Min(face.Corner + face.B, face.Corner + face.A + face.B))));
        var high = faces.Aggregate(new Vector3(float.MinValue),
            (most, face) => Vector3.Max(most,
                Vector3.Max(Vector3.Max(face.Corner, face.Corner + face.A),
                    Vector3.Max(face.Corner + face.B, face.Corner + face.A + face.B))));
        var (width, height) = ((int)(high.X - low.X) + 2, (int)(high.Y - low.Y) + 2);
        var (depths, bodies) = (new float[width * height], new Body?[width * height]);
        Array.Fill(depths, float.MinValue);
        foreach (var (body, from, a, b) in faces)
        {
            var corner = from - low with { Z = 0 };
            var area = a.X * b.Y - a.Y * b.X;
            if (MathF.Abs(area) < 0.5f) continue;
            var (left, right) = (corner.X + MathF.Min(0, a.X) + MathF.Min(0, b.X), corner.X + MathF.Max(0, a.X) + MathF.Max(0, b.X));
            var (bottom, top) = (corner.Y + MathF.Min(0, a.Y) + MathF.Min(0, b.Y), corner.Y + MathF.Max(0, a.Y) + MathF.Max(0, b.Y));
            for (var y = (int)bottom; y <= top; y++)
                for (var x = (int)left; x <= right; x++)
                {
                    var (dx, dy) = (x + 0.5f - corner.X, y + 0.5f - corner.Y);
                    var (u, v) = ((dx * b.Y - dy * b.X) / area, (dy * a.X - dx * a.Y) / area);
                    if (u is < 0 or > 1 || v is < 0 or > 1) continue;
                    var depth = corner.Z + u * a.Z + v * b.Z;
                    var at = y * width + x;
                    if (depth <= depths[at]) continue;
                    (depths[at], bodies[at]) = (depth, body);
                }
        }
        foreach (var body in bodies)
            if (body is not null && counts.TryGetValue(body, out var count)) counts[body] = count + 1;
        return counts;
    }
}
