using System.Numerics;

namespace Sets.Pictures;

/// <summary>Makes the solids and marks with which one brick is drawn.</summary>
/// <param name="sides">The number of sides with which a round brick is drawn that does not stand upright.</param>
internal sealed class BrickSolids(Piece piece, int sides)
{
    private const float KnobRadius = 0.24f, KnobHeight = 0.17f, Rim = 0.12f;

    private readonly List<Solid> solids = [];
    private readonly Kind kind = piece.Kind;
    private readonly Vector3 size = piece.Kind.Size;

    public static List<Solid> Of(Piece piece, int sides) => new BrickSolids(piece, sides).Make();

    private List<Solid> Make()
    {
        switch (kind.Shape)
        {
            case "sticker": Sticker(); break;
            case "round": Round(Vector3.Zero, size.X / 2, size.Y); break;
            case "slope": Slope(); break;
            case "arch": Arch(); break;
            case "window": Framed(front => [Ring(Rim, Rim), Pane(front)]); break;
            case "door": Framed(front => [Ring(Rim, 0), .. Leaf(front)]); break;
            case "open door":
                Framed(front => [Ring(Rim, 0)]);
                Box(new(size.X / 2 - Rim - 0.05f, 0, size.Z / 2 + 0.6f), new(0.1f, size.Y - Rim, 1.2f), 1);
                break;
            case "rope": RopeLine(); break;
            case "flag":
                Round(new(Place.Stud / 2, 0, 0), Place.Stud / 2, Place.Plate);
                Round(new(Place.Stud / 2, Place.Plate, 0), 0.07f, size.Y - Place.Plate);
                Box(new(-Kind.Cloth.X, Kind.Cloth.Y - 0.4f, 0), new(2 * Kind.Cloth.Z, 0.8f, 0.02f));
                break;
            default: Box(Vector3.Zero, size); break;
        }
        foreach (var (surface, image) in piece.Prints)
        {
            var (middle, right, up) = kind.PrintPlace(surface);
            Picture(solids[^1], image, middle, right, up);
        }
        foreach (var knob in Knobs()) Round(knob, KnobRadius, KnobHeight);
        return solids;
    }

    private IEnumerable<Vector3> Knobs()
    {
        if (kind.Knobs == "middle") yield return new(0, size.Y, 0);
        if (kind.Knobs != "all") yield break;
        for (var x = 0; x < kind.Width; x++)
            for (var z = 0; z < kind.Depth; z++)
                yield return new((x - (kind.Width - 1) / 2f) * Place.Stud, size.Y, (z - (kind.Depth - 1) / 2f) * Place.Stud);
    }

    private string Colour(int surface = 0) => Kind.Colour(piece.Colours[Math.Min(surface, piece.Colours.Count - 1)])[..6];

    private Vector3 Turned(Vector3 way) => Vector3.Transform(way, piece.Place.Turn);

    private Solid Add(Vector3[] corners, Vector3[] axes, Vector3? knob = null)
    {
        var solid = new Solid(corners.Select(piece.Place.Apply),
            axes.Select(Turned))
        { Knob = knob is { } at ? piece.Place.Apply(at) : null };
        solids.Add(solid);
        return solid;
    }

    /// <summary>Adds a flat face if it is visible.</summary>
    private void Face(Solid solid, Vector3 normal, string colour, params ReadOnlySpan<Vector3> corners)
    {
        var outwards = Turned(normal);
        if (Vector3.Dot(outwards, Paper.ToEye) < 0.02f) return;
        Vector2[] outline = [.. corners.ToArray().Select(corner => Paper.Of(piece.Place.Apply(corner)))];
        solid.Marks.Add(new(outline, Paper.Outline(outline), Paper.Shade(colour, outwards)));
    }

    private Solid Box(Vector3 foot, Vector3 extent, int surface = 0)
    {
        var (x, y, z) = (extent.X / 2, extent.Y, extent.Z / 2);
        Vector3[] c = [.. Enumerable.Range(0, 8)
            .Select(i => foot + new Vector3((i & 1) == 0 ? -x : x, (i & 2) == 0 ? 0 : y, (i & 4) == 0 ? -z : z))];
        var box = Add(c, [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ]);
        Face(box, Vector3.UnitX, Colour(surface), c[1], c[3], c[7], c[5]);
        Face(box, -Vector3.UnitX, Colour(surface), c[0], c[2], c[6], c[4]);
        Face(box, Vector3.UnitZ, Colour(surface), c[4], c[5], c[7], c[6]);
        Face(box, -Vector3.UnitZ, Colour(surface), c[0], c[1], c[3], c[2]);
        Face(box, -Vector3.UnitY, Colour(surface), c[0], c[1], c[5], c[4]);
        Face(box, Vector3.UnitY, Colour(surface), c[2], c[3], c[7], c[6]);
        return box;
    }

    /// <summary>A slope that falls towards the front, where a low edge remains.</summary>
    private void Slope()
    {
        var (x, z, edge) = (size.X / 2, size.Z / 2, Place.Plate / 2);
        Vector3 A(float side) => new(side * x, 0, -z);
        Vector3 B(float side) => new(side * x, size.Y, -z);
        Vector3 C(float side) => new(side * x, edge, z);
        Vector3 D(float side) => new(side * x, 0, z);
        var upwards = Vector3.Normalize(new(0, size.Z, size.Y - edge));
        var slope = Add([A(-1), A(1), B(-1), B(1), C(-1), C(1), D(-1), D(1)], [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, upwards]);
        foreach (var side in (int[])[-1, 1]) Face(slope, new(side, 0, 0), Colour(), A(side), B(side), C(side), D(side));
        Face(slope, -Vector3.UnitZ, Colour(), A(-1), B(-1), B(1), A(1));
        Face(slope, Vector3.UnitZ, Colour(), D(-1), C(-1), C(1), D(1));
        Face(slope, upwards, Colour(), B(-1), C(-1), C(1), B(1));
    }

    private void Arch()
    {
        const int steps = 8;
        var leg = Place.Stud / 2;
        foreach (var side in (int[])[-1, 1]) Box(new(side * (size.X - leg) / 2, 0, 0), new(leg, size.Y, size.Z));
        var (radius, rise) = (size.X / 2 - leg, size.Y - Place.Plate);
        var beam = Box(new(0, rise, 0), new(2 * radius, Place.Plate, size.Z));
        foreach (var z in (float[])[-size.Z / 2, size.Z / 2])
            foreach (var side in (int[])[-1, 1])
            {
                var corner = new List<Vector3> { new(side * radius, rise, z) };
                for (var i = 0; i <= steps; i++)
                {
                    var (sine, cosine) = MathF.SinCos(i * MathF.PI / 2 / steps);
                    corner.Add(new(side * cosine * radius, sine * rise, z));
                }
                Face(beam, new(0, 0, MathF.Sign(z)), Colour(), [.. corner]);
            }
    }

    private void Framed(Func<float, (Vector3[] Corners, string Colour)[]> inner)
    {
        var box = Box(Vector3.Zero, size);
        foreach (var front in (float[])[-1, 1])
            foreach (var (corners, colour) in inner(front))
                Face(box, new(0, 0, front), colour, [.. corners.Select(corner => corner with { Z = front * size.Z / 2 })]);
    }

    /// <summary>The shadow of the frame on the surface inside it.</summary>
    private (Vector3[], string) Ring(float sides, float floor) =>
        (Rectangle(-size.X / 2 + sides, floor, size.X / 2 - sides, size.Y - Rim), Paper.Mix(Colour(), 0, 0.25f));

    private (Vector3[], string) Pane(float front) =>
        (Rectangle(-size.X / 2 + Rim + (front > 0 ? 0.1f : 0), Rim, size.X / 2 - Rim, size.Y - 2 * Rim), Colour(1));

    private (Vector3[], string)[] Leaf(float front) =>
    [
        (Rectangle(-size.X / 2 + Rim + 0.05f, 0, size.X / 2 - Rim, size.Y - Rim - 0.05f), Colour(1)),
        (Rectangle(0.26f - size.X / 2, size.Y * 0.42f, 0.42f - size.X / 2, size.Y * 0.52f), front > 0 ? Colour(2) : Colour(1)),
    ];

    private static Vector3[] Rectangle(float left, float bottom, float right, float top) =>
        [new(left, bottom, 0), new(right, bottom, 0), new(right, top, 0), new(left, top, 0)];

    private void Round(Vector3 foot, float radius, float height)
    {
        var rim = Enumerable.Range(0, sides).Select(i => i * MathF.Tau / sides)
            .Select(angle => new Vector3(MathF.Cos(angle) * radius, 0, MathF.Sin(angle) * radius)).ToArray();
        Vector3[] bottom = [.. rim.Select(at => foot + at)], top = [.. rim.Select(at => foot + at + new Vector3(0, height, 0))];
        var solid = Add([.. bottom, .. top], [Vector3.UnitY, .. rim[..(sides / 2)].Select(Vector3.Normalize)],
            radius == KnobRadius ? foot + new Vector3(0, height / 2, 0) : null);
        var up = Turned(Vector3.UnitY);
        Vector2[] all = [.. bottom.Concat(top).Select(at => Paper.Of(piece.Place.Apply(at)))];
        if (up.Y > 0.999f)
        {
            var middle = Paper.Of(piece.Place.Apply(foot + new Vector3(0, height, 0)));
            var paperRadius = radius / Place.Stud * Paper.Unit * 1.414f;
            var down = height / Place.Plate * Paper.Unit / 2;
            var hull = Hull(all);
            solid.Marks.Add(new(hull, Paper.RoundSide(middle, paperRadius, down), Paper.Mix(Colour(), 0, 0.04f)));
            solid.Marks.Add(new([.. hull.Select(at => at with { X = MathF.Max(at.X, middle.X + paperRadius * 0.3f) })],
                Paper.RoundShade(middle, paperRadius, down), Paper.Mix(Colour(), 0, 0.17f)));
            solid.Marks.Add(new([.. top.Select(at => Paper.Of(piece.Place.Apply(at)))], Paper.Ellipse(middle, paperRadius),
                Paper.Shade(Colour(), up)));
            return;
        }
        var side = Hull(all);
        solid.Marks.Add(new(side, Paper.Outline(side), Paper.Mix(Colour(), 0, 0.14f)));
        Face(solid, Vector3.UnitY, Colour(), top);
        Face(solid, -Vector3.UnitY, Colour(), bottom);
    }

    private void Sticker() =>
        Picture(Add([new(-0.7f, -0.35f, 0.03f), new(0.7f, -0.35f, 0.03f), new(0.7f, 0.35f, 0.03f), new(-0.7f, 0.35f, 0.03f)],
            [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ]), piece.Image!, new(0, 0, 0.03f), new(0.7f, 0, 0), new(0, 0.35f, 0));

    /// <summary>Adds a picture. Places are given as in the files, whose x axis points the other way.</summary>
    private void Picture(Solid solid, string image, Vector3 middle, Vector3 right, Vector3 up)
    {
        Vector2 At(float x, float y)
        {
            var place = middle + x * right + y * up;
            return Paper.Of(piece.Place.Apply(place with { X = -place.X }));
        }

        var outwards = Vector3.Cross(right, up);
        if (Vector3.Dot(Turned(Vector3.Normalize(outwards with { X = -outwards.X })), Paper.ToEye) < 0.02f) return;
        var (corner, size) = (At(-1, 1), SvgFile.SizeOf(image));
        solid.Marks.Add(new([corner, At(1, 1), At(1, -1), At(-1, -1)], "",
            "")
        { Inset = SvgFile.Placed(image, corner, (At(1, 1) - corner) / size.X, (At(-1, -1) - corner) / size.Y) });
    }

    private void RopeLine()
    {
        var way = piece.Place.Inverse;
        for (var i = 0; i < piece.Bones.Count; i++)
        {
            var bone = way.Of(piece.Bones[i]).Position;
            if (i is 0 || i == piece.Bones.Count - 1) Round(bone, Place.Stud / 2, Place.Plate);
            if (i == 0) continue;
            Vector3[] ends = [way.Of(piece.Bones[i - 1]).Position + new Vector3(0, Rope.Height, 0), bone + new Vector3(0, Rope.Height, 0)];
            var line = Add([.. ends.SelectMany(end => Enumerable.Range(0, 8).Select(corner =>
                end + Rope.Radius * new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner & 4) / 2f - 1)))],
                [Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ]);
            Vector2 from = Paper.Of(piece.Place.Apply(ends[0])), to = Paper.Of(piece.Place.Apply(ends[1]));
            var across = Vector2.Normalize(new(from.Y - to.Y, to.X - from.X)) * Rope.Radius / Place.Stud * Paper.Unit * 1.3f;
            Vector2[] outline = [from + across, to + across, to - across, from - across];
            line.Marks.Add(new(outline, Paper.Outline(outline), Colour()));
        }
    }

    private static Vector2[] Hull(Vector2[] places)
    {
        var sorted = places.OrderBy(at => at.X).ThenBy(at => at.Y).ToArray();
        return [.. Half(sorted), .. Half([.. sorted.Reverse()])];

        static List<Vector2> Half(Vector2[] sorted)
        {
            var line = new List<Vector2>();
            foreach (var at in sorted)
            {
                while (line.Count > 1 && Cross(line[^1] - line[^2], at - line[^2]) <= 0) line.RemoveAt(line.Count - 1);
                line.Add(at);
            }
            line.RemoveAt(line.Count - 1);
            return line;
        }

        static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;
    }
}
