using System.Numerics;
using System.Text.Json;
using InstructionsLibrary.Bricks;

namespace SetChecks;

/// <summary>The solid shape of a brick: boxes, knobs, and sockets for the knobs of others.</summary>
internal sealed class Body
{
    private const float Stud = 0.8f, Plate = 0.32f, Slack = 0.02f, CellSize = 1.6f;

    private readonly Brick brick;
    private readonly string kind;
    private readonly Matrix4x4 place;
    private readonly List<Matrix4x4> boxes = []; // each matrix turns the unit cube around the origin into one box
    private readonly Vector3 low = new(float.MaxValue), high = new(float.MinValue);

    public Body(Brick brick, JsonElement table)
    {
        this.brick = brick;
        place = brick.Parts[0].Bones[0].Transformation.ToMatrix();
        if (table.ValueKind == JsonValueKind.Undefined)
        {
            (kind, Below) = ("Sticker", brick.Parts[0].Sticker.PartStuckTo!.Parent);
            boxes.Add(Matrix4x4.CreateScale(1.4f, 0.7f, 0.002f) * Matrix4x4.CreateTranslation(0, 0, 0.01f) * place);
            return;
        }
        kind = table.GetProperty("kind").GetString()!;
        int wide = table.GetProperty("studs")[0].GetInt32(), deep = table.GetProperty("studs")[1].GetInt32();
        Size = new(wide * Stud, table.GetProperty("plates").GetInt32() * Plate, deep * Stud);
        var (shape, knobs) = (table.GetProperty("shape").GetString(), table.GetProperty("knobs").GetString());
        switch (shape)
        {
            case "round":
                for (var i = 0; i < 4; i++) Box(Vector3.Zero, new(Size.X * 0.924f, Size.Y, Size.X * 0.383f), i * MathF.PI / 4);
                break;
            case "slope":
                for (var i = 0; i < 4; i++)
                    Box(new(0, 0, (i + 0.5f) / 4 * Size.Z - Size.Z / 2),
                        new(Size.X, float.Lerp(Size.Y, Plate / 2, (i + 0.5f) / 4), Size.Z / 4));
                break;
            case "arch":
                Box(new(0, Size.Y - Plate, 0), Size with { Y = Plate });
                for (var i = -1; i < 2; i += 2) Box(new(i * (Size.X - Stud / 2) / 2, 0, 0), new(Stud / 2, Size.Y, Size.Z));
                break;
            case "rope":
                // Only the round ends of a rope take space; the line between them is soft.
                const float thick = 0.7f * Stud;
                Box(Vector3.Zero, new(thick, Plate, thick));
                var end = brick.Parts[0].Bones[^1].Transformation.ToMatrix();
                boxes.Add(Matrix4x4.CreateScale(thick, Plate, thick) * Matrix4x4.CreateTranslation(0, Plate / 2, 0) * end);
                Sockets.Add(Spot(Vector3.Zero, Vector3.UnitY));
                Sockets.Add((end.Translation, Vector3.UnitY));
                break;
            case "flag":
                Box(new(-Stud / 2, 0, 0), new(Stud, Plate, Stud));
                Box(new(-Stud / 2, Plate, 0), new(0.14f, Size.Y - Plate, 0.14f));
                Box(new(0.18f, 1.05f, 0), new(1.04f, 0.8f, 0.02f));
                Sockets.Add(Spot(new(-Stud / 2, 0, 0), Vector3.UnitY));
                break;
            default: Box(Vector3.Zero, Size); break;
        }
        for (var x = 0; x < wide; x++)
            for (var z = 0; z < deep; z++)
            {
                var cell = new Vector3((x - (wide - 1) / 2f) * Stud, 0, (z - (deep - 1) / 2f) * Stud);
                if (knobs == "all") Knobs.Add(Spot(cell + new Vector3(0, Size.Y, 0), Vector3.UnitY));
                if (shape is not ("rope" or "flag") && (shape != "arch" || x == 0 || x == wide - 1)) Sockets.Add(Spot(cell, Vector3.UnitY));
            }
        if (knobs == "middle") Knobs.Add(Spot(new(0, Size.Y, 0), Vector3.UnitY));
        if (shape == "round" && wide == 2) Sockets.Add(Spot(Vector3.Zero, Vector3.UnitY));
        if (shape == "side") Knobs.Add(Spot(new(0, Size.Y / 2, Size.Z / 2), Vector3.UnitZ));
        foreach (var corner in Corners) (low, high) = (Vector3.Min(low, corner), Vector3.Max(high, corner));
    }

    public Part Part => brick.Parts[0];
    public Vector3 Size { get; }
    public Vector3 Up => Vector3.TransformNormal(Vector3.UnitY, place);
    public Brick? Below { get; }
    public List<(Vector3 Position, Vector3 Up)> Knobs { get; } = [];
    public List<(Vector3 Position, Vector3 Up)> Sockets { get; } = [];
    public HashSet<Body> Neighbours { get; } = [];
    public IReadOnlyList<Matrix4x4> Boxes => boxes;

    public IEnumerable<Vector3> AllCorners => Corners;
    private IEnumerable<Vector3> Corners =>
        boxes.SelectMany(box => Enumerable.Range(0, 8)
            .Select(i => Vector3.Transform(new((i & 1) - 0.5f, (i >> 1 & 1) - 0.5f, (i >> 2) - 0.5f), box)));

    public IEnumerable<(int, int, int)> Cells
    {
        get
        {
            if (Below is not null) yield break;
            var (from, to) = (CellOf(low), CellOf(high));
            for (var x = from.X; x <= to.X; x++)
                for (var y = from.Y; y <= to.Y; y++)
                    for (var z = from.Z; z <= to.Z; z++) yield return (x, y, z);
        }
    }

    public static (int X, int Y, int Z) CellOf(Vector3 at) =>
        ((int)MathF.Floor(at.X / CellSize), (int)MathF.Floor(at.Y / CellSize), (int)MathF.Floor(at.Z / CellSize));

    public float Lowest(Matrix4x4 turn) => Corners.Min(corner => Vector3.Transform(corner, turn).Y);

    public bool Holds(Vector3 at) => boxes.Exists(box =>
    {
        Matrix4x4.Invert(box, out var back);
        var inside = Vector3.Abs(Vector3.Transform(at, back));
        return MathF.Max(inside.X, MathF.Max(inside.Y, inside.Z)) < 0.48f;
    });

    /// <param name="move">The offset of this brick from its place.</param>
    public bool Overlaps(Body other, Vector3 move = default)
    {
        if (Vector3.Min(high + move, other.high) - Vector3.Max(low + move, other.low) is not { X: > Slack, Y: > Slack, Z: > Slack })
            return false;
        return boxes.Exists(a => other.boxes.Exists(b => Overlap(a * Matrix4x4.CreateTranslation(move), b)));
    }

    // Two boxes do not overlap when an axis separates them: an edge of either box, or the cross product of two edges.
    private static bool Overlap(Matrix4x4 a, Matrix4x4 b)
    {
        Vector3[] edgesA = Edges(a), edgesB = Edges(b);
        var between = b.Translation - a.Translation;
        return !edgesA.Concat(edgesB).Concat(edgesA.SelectMany(_ => edgesB, Vector3.Cross)).Any(line =>
        {
            if (line.LengthSquared() < 1e-4f) return false;
            line = Vector3.Normalize(line);
            var reach = edgesA.Concat(edgesB).Sum(edge => MathF.Abs(Vector3.Dot(edge, line))) / 2;
            return MathF.Abs(Vector3.Dot(between, line)) > reach - Slack;
        });

        static Vector3[] Edges(Matrix4x4 box) =>
            [new(box.M11, box.M12, box.M13), new(box.M21, box.M22, box.M23), new(box.M31, box.M32, box.M33)];
    }

    private void Box(Vector3 foot, Vector3 size, float turn = 0) =>
        boxes.Add(Matrix4x4.CreateScale(size) * Matrix4x4.CreateTranslation(0, size.Y / 2, 0)
            * Matrix4x4.CreateRotationY(turn) * Matrix4x4.CreateTranslation(foot) * place);

    private (Vector3, Vector3) Spot(Vector3 at, Vector3 up) => (Vector3.Transform(at, place), Vector3.TransformNormal(up, place));

    public override string ToString() => $"{kind} ({brick.PersistentId})";
}
