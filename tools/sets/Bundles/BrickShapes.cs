/*
 * Computes the geometry of one kind of brick around an origin in the middle of its base, with y
 * upwards and the front at high z. Surfaces picks the builder by the kind's shape; angular
 * builders collect corners and faces in a Solid and bevel them into a Shape, while round ones turn
 * a profile about an upright axis. Knobs and Tubes return matrices for placing the shapes that the
 * static Knob and Tube make. The builders share low and high, the kind's bounds grown by Overlap.
 */
using System.Numerics;

namespace Sets.Bundles;

/// <summary>Builds the surfaces of each kind of brick, the main one first. Knobs and tubes are shared parts and only have places.</summary>
internal sealed class BrickShapes(Kind kind)
{
    public const float KnobRadius = 0.24f, KnobHeight = 0.17f;

    /// <summary>
    /// Bevel is the cut at edges, Wall the thickness of walls, ceilings and frame bars, and Gap
    /// keeps parts from meeting exactly.
    /// </summary>
    private const float Bevel = 0.028f, Wall = 0.12f, Gap = 0.01f;

    /// <summary>Neighbouring surfaces overlap slightly, so that no light falls through the seams.</summary>
    private const float Overlap = 0.003f;
    /// <summary>The height of a window's lower bar, which hides the knobs of the brick below.</summary>
    private const float Sill = KnobHeight + 0.03f;
    private const int Sides = 28, KnobSides = 20, TubeSides = 8;

    private readonly Vector3 size = kind.Size;
    /// <summary>
    /// The bounds grow by Overlap on all six sides: a width of 2 reaches from -1.003 to 1.003, and
    /// the base lies at -0.003.
    /// </summary>
    private readonly Vector3 low = new Vector3(-kind.Size.X / 2, 0, -kind.Size.Z / 2) - new Vector3(Overlap);
    private readonly Vector3 high = new Vector3(kind.Size.X / 2, kind.Size.Y, kind.Size.Z / 2) + new Vector3(Overlap);

    public static Shape Knob() =>
        Round(new(), Vector3.Zero, KnobRadius, KnobHeight, KnobSides, hasFoot: false).PlaceBy(at => FineSurfaces.Place(at, isKnob: true));

    /// <summary>The tube inside a brick of this height, which fits between four knobs.</summary>
    public static Shape Tube(int plates)
    {
        // The inner side of the tube is left out, as it can hardly be seen from below.
        var (outer, inner, height) = (0.325f, 0.24f, plates * Place.Plate - Wall);
        // The flat ring below and the outer wall are turned separately, so that the edge between
        // them has one normal downwards and one outwards. The height stops short by Wall, the
        // thickness of the ceiling in Hollow.
        return new Shape().Turned(Vector3.Zero, TubeSides, (inner, 0, new(0, -1)), (outer, 0, new(0, -1))).Turned(Vector3.Zero, TubeSides,
            (outer, 0, new(1, 0)), (outer, height, new(1, 0))).PlaceBy(static at => FineSurfaces.Place(at, isKnob: false));
    }

    /// <summary>
    /// The order matters to BundleFiles, which makes the first surface the shell and numbers the
    /// others as surfaces with a colour of their own. Leaf and handle take the same matrix, so they
    /// open together. Shapes without a case become a hollow box.
    /// </summary>
    public List<Shape> Surfaces() => kind.Shape switch
    {
        "round" => [Round()],
        "slope" => [Slope()],
        "arch" => [Arch()],
        "window" => [Frame(isOpen: false), Pane()],
        "door" => [Frame(isOpen: true), Leaf(), Handle()],
        "open door" => [Frame(isOpen: true), Leaf().Moved(Opened), Handle().Moved(Opened)],
        "rope" => [RopeShape()],
        "flag" => [Cloth(1).Join(Pole()), Cloth(-1)],
        _ => [Hollow()],
    };

    /// <summary>The surfaces that bear prints; they are invisible without one.</summary>
    public IEnumerable<(string Name, Shape Shape)> Prints() => kind.Prints.Select(name =>
    {
        // With right along x and up along y, the cross product points along z, out of the front.
        // The print must clear Overlap, by which the shell has grown, or it would lie inside.
        var (middle, right, up) = kind.PrintPlace(name);
        var outwards = Vector3.Normalize(Vector3.Cross(right, up));
        return (name, Shape.Picture(middle + outwards * (Overlap + 0.006f), right, up));
    });

    public IEnumerable<Matrix4x4> Knobs()
    {
        if (kind.Knobs == "middle") yield return Matrix4x4.CreateTranslation(0, size.Y, 0);
        if (kind.Knobs == "all")
            foreach (var at in Grid(kind.Width, kind.Depth, size.Y)) yield return Matrix4x4.CreateTranslation(at);
        // The quarter turn points the knob from y to z, out of the front. It comes first in the
        // product, so it turns about the knob's own foot.
        if (kind.Shape == "side")
            yield return Matrix4x4.CreateRotationX(MathF.PI / 2) * Matrix4x4.CreateTranslation(0, size.Y / 2, size.Z / 2);
    }

    /// <summary>
    /// The places of the tubes, between the knobs of the brick below. Base plates have none, as their underside is never seen.
    /// </summary>
    public IEnumerable<Matrix4x4> Tubes() => kind.Shape is "brick" or "plate" or "tile" or "side" && kind.Width < 8
        ? Grid(kind.Width - 1, kind.Depth - 1, 0).Select(Matrix4x4.CreateTranslation) : [];

    /// <summary>
    /// Centres the places on the origin: two columns lie at -0.5 and 0.5 studs. Tubes asks for one
    /// fewer each way, so 2 by 4 knobs get 1 by 3 tubes, and a width of 1 gets none. Range throws
    /// on negative counts, hence the Max.
    /// </summary>
    private static IEnumerable<Vector3> Grid(int columns, int rows, float height) =>
        from row in Enumerable.Range(0, Math.Max(rows, 0))
        from column in Enumerable.Range(0, Math.Max(columns, 0))
        select new Vector3((column - (columns - 1) / 2f) * Place.Stud, height, (row - (rows - 1) / 2f) * Place.Stud);

    /// <summary>
    /// The corners run anticlockwise seen from above, so a face made of them looks up, and one of
    /// the reversed ring looks down.
    /// </summary>
    private static int[] Ring(Solid solid, Vector3 low, Vector3 high, float y) =>
        [solid.Corner(low.X, y, low.Z), solid.Corner(low.X, y, high.Z), solid.Corner(high.X, y, high.Z), solid.Corner(high.X, y, low.Z)];

    private static Shape Box(Vector3 low, Vector3 high, float bevel)
    {
        var solid = new Solid();
        var (lower, upper) = (Ring(solid, low, high, low.Y), Ring(solid, low, high, high.Y));
        return solid.Band(lower, upper).Face(upper).Face([.. lower.Reverse()]).AddTo(new(), bevel);
    }

    private Shape Hollow()
    {
        var solid = new Solid();
        var wall = new Vector3(Wall, 0, Wall);
        int[] foot = Ring(solid, low, high, low.Y), top = Ring(solid, low, high, high.Y);
        int[] rim = Ring(solid, low + wall, high - wall, low.Y), ceiling = Ring(solid, low + wall, high - wall, high.Y - Wall);
        // In turn: outer sides, top, the rim below, inner walls and ceiling. The order of the
        // rings in each Band decides which way it faces; swapping them would turn the wall inside
        // out.
        return solid.Band(foot, top).Face(top).Band(rim, foot).Band(ceiling, rim).Face([.. ceiling.Reverse()]).AddTo(new(), Bevel);
    }

    /// <summary>A slope that falls towards the front, where a low edge remains.</summary>
    private Shape Slope()
    {
        var solid = new Solid();
        int[] foot = Ring(solid, low, high, low.Y);
        // The corners keep the order of Ring, so that Band joins each to the one below it.
        int[] top = [solid.Corner(low.X, high.Y, low.Z), solid.Corner(low.X, Place.Plate / 2, high.Z),
            solid.Corner(high.X, Place.Plate / 2, high.Z), solid.Corner(high.X, high.Y, low.Z)];
        return solid.Band(foot, top).Face(top).Face([.. foot.Reverse()]).AddTo(new(), Bevel);
    }

    private Shape Arch()
    {
        const int steps = 12;
        // Half a stud remains as a pillar at each end, and one plate above the crown: at i = 6 the
        // curve reaches (0, rise).
        var radius = size.X / 2 - Place.Stud / 2;
        var rise = size.Y - Place.Plate;
        List<Vector2> line = [new(low.X, low.Y), new(-radius, low.Y)];
        // Both ends of the curve are added by hand, as the sine would put them at 0 instead of
        // low.Y.
        for (var i = 1; i < steps; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.PI / steps);
            line.Add(new(-cosine * radius, sine * rise));
        }
        line.AddRange([new(radius, low.Y), new(high.X, low.Y)]);
        var solid = new Solid();
        int[] Line(float z, bool isTop) => [.. line.Select(at => solid.Corner(at.X, isTop ? high.Y : at.Y, z))];
        int[] front = Line(high.Z, false), frontTop = Line(high.Z, true), back = Line(low.Z, false), backTop = Line(low.Z, true);
        for (var i = 0; i + 1 < line.Count; i++)
            solid.Face(front[i], front[i + 1], frontTop[i + 1], frontTop[i]).Face(back[i + 1], back[i], backTop[i], backTop[i + 1])
                .Face(frontTop[i], frontTop[i + 1], backTop[i + 1], backTop[i]).Face(back[i], back[i + 1], front[i + 1], front[i]);
        return solid.Face(back[0], front[0], frontTop[0], backTop[0]).Face(front[^1], back[^1], backTop[^1], frontTop[^1])
            .AddTo(new(), Bevel);
    }

    /// <summary>A frame around an opening; an open frame has no lower bar.</summary>
    private Shape Frame(bool isOpen)
    {
        var solid = new Solid();
        var floor = isOpen ? low.Y : Sill;
        // Corners 0 to 3 go round the outside and 4 to 7 round the opening, both from the lower
        // left upwards, so i and i + 4 belong together. The bars follow as left, top, right,
        // bottom.
        int[] Rings(float z) =>
            [solid.Corner(low.X, low.Y, z), solid.Corner(low.X, high.Y, z), solid.Corner(high.X, high.Y, z), solid.Corner(high.X, low.Y, z),
                solid.Corner(low.X + Wall, floor, z), solid.Corner(low.X + Wall, high.Y - Wall, z),
                solid.Corner(high.X - Wall, high.Y - Wall, z), solid.Corner(high.X - Wall, floor, z)];
        var (front, back) = (Rings(high.Z), Rings(low.Z));
        for (var i = 0; i < (isOpen ? 3 : 4); i++)
        {
            var next = (i + 1) % 4;
            solid.Face(front[i], front[i + 4], front[next + 4], front[next]).Face(back[i], back[next], back[next + 4], back[i + 4])
                .Face(front[i], front[next], back[next], back[i]).Face(front[next + 4], front[i + 4], back[i + 4], back[next + 4]);
        }
        // Without the lower bar, the feet of both posts would stay open.
        if (isOpen) solid.Face(front[0], back[0], back[4], front[4]).Face(front[7], back[7], back[3], front[3]);
        return solid.AddTo(new(), Bevel);
    }

    /// <summary>The glass of a window. Its edges lie within the frame, because two surfaces in one place would flicker.</summary>
    private Shape Pane() => Box(new(low.X + Wall - Gap, Sill - Gap, -0.04f), new(high.X - Wall + Gap, high.Y - Wall + Gap, 0.04f), 0);

    private Shape Leaf() =>
        Box(new(low.X + Wall + Gap, Gap, high.Z - 0.2f), new(high.X - Wall - Gap, high.Y - Wall - Gap, high.Z - 0.08f), Bevel);

    private Shape Handle() => Round(new(), new(high.X - 0.32f, high.Y * 0.45f, high.Z - 0.07f), 0.07f, 0.16f, 12, hasFoot: true);

    /// <summary>The place of an opened door leaf: turned outwards by 90°, about its far edge.</summary>
    private Matrix4x4 Opened => Matrix4x4.CreateRotationY(-MathF.PI / 2, new(low.X + Wall + Gap, 0, high.Z - 0.08f));

    /// <summary>
    /// The foot is one plate high, and the rod stands on it, so its own underside needs no surface.
    /// </summary>
    private Shape Pole() => Round(Round(new(), new(-Place.Stud / 2, 0, 0), Place.Stud / 2 - Gap, Place.Plate, Sides, hasFoot: true),
        new(-Place.Stud / 2, Place.Plate, 0), 0.07f, size.Y - Place.Plate, 12, hasFoot: false);

    /// <summary>One half of a flag's thickness, so that each side can have its own colour.</summary>
    private static Shape Cloth(int side)
    {
        // The halves meet at z = 0 and are 0.008 thick each.
        var (middle, half) = (new Vector3(Kind.Cloth.X, Kind.Cloth.Y, 0), new Vector3(Kind.Cloth.Z, 0.4f, 0));
        return side > 0
            ? Box(middle - half, middle + half + new Vector3(0, 0, 0.008f), 0)
            : Box(middle - half - new Vector3(0, 0, 0.008f), middle + half, 0);
    }

    /// <summary>A straight rope, with its first bone at the right end.</summary>
    private static Shape RopeShape()
    {
        const int ringsBetween = 3, sides = 8;
        var (shape, step) = (new Shape(), Rope.Length / (Rope.Bones - 1));
        foreach (var bone in (int[])[0, Rope.Bones - 1])
        {
            Round(shape, new(Rope.Length / 2 - bone * step, 0, 0), Place.Stud / 2 - Gap, Rope.FootHeight, Sides, hasFoot: true);
            while (shape.Bones.Count < shape.Positions.Count) shape.Bones.Add((bone, bone, 0));
        }
        // Has to come before the cord, whose points bring places of their own.
        shape.PlaceBy(static _ => Vector2.Zero); // the feet are smooth
        var first = shape.Positions.Count;
        var rings = (Rope.Bones - 1) * ringsBetween;
        for (var ring = 0; ring <= rings; ring++)
            for (var i = 0; i <= sides; i++)
            {
                var (sine, cosine) = MathF.SinCos(MathF.Tau * i / sides);
                var outwards = new Vector3(0, cosine, sine);
                shape.Add(new Vector3(Rope.Length / 2 - (float)ring / ringsBetween * step, Rope.Height, 0)
                    + outwards * Rope.Radius, outwards);
                // Ring 4 lies a third of the way from bone 1 to bone 2. The last ring would start
                // at the last bone, which has no successor, so it takes the one before with a
                // share of 1.
                var bone = Math.Min(ring / ringsBetween, Rope.Bones - 2);
                shape.Bones.Add((bone, bone + 1, (float)ring / ringsBetween - bone));
                // Dividing the length by the circumference gives the pattern the same scale along
                // the rope as around it.
                shape.Places.Add(new((float)ring / rings * Rope.Length / (MathF.Tau * Rope.Radius), (float)i / sides));
                if (ring == 0 || i == sides) continue;
                // This is point i of the ring before; sides + 1 further on lies the same point of
                // this ring.
                var a = first + (ring - 1) * (sides + 1) + i;
                shape.Triangles.AddRange([a, a + sides + 1, a + 1, a + 1, a + sides + 1, a + sides + 2]);
            }
        return shape;
    }

    // A large round brick hides the knobs below its rim.
    private Shape Round() => Round(new(), Vector3.Zero, size.X / 2 + (kind.Width > 1 ? Gap : -Gap), size.Y,
        kind.Width > 1 ? Sides * 3 / 2 : Sides, hasFoot: true);

    private static Shape Round(Shape shape, Vector3 foot, float radius, float height, int sides, bool hasFoot)
    {
        var first = shape.Positions.Count;
        if (hasFoot)
            shape.Turned(foot, sides, (radius - Bevel, 0, new(0, -1)), (radius, Bevel, new(1, 0)), (radius, height - Bevel, new(1, 0)),
                (radius - Bevel, height, new(0, 1))).Close(first, sides, looksUp: false);
        else shape.Turned(foot, sides, (radius, 0, new(1, 0)), (radius, height - Bevel, new(1, 0)), (radius - Bevel, height, new(0, 1)));
        // Relies on the top ring being the last points added; the shape may already hold other
        // parts, so counting from 0 would fail.
        return shape.Close(shape.Positions.Count - sides, sides, looksUp: true);
    }
}
