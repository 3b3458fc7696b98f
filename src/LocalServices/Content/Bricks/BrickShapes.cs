/*
 * Turns a brick's entry in the table into triangle surfaces and into the places of its knobs and
 * tubes. Surfaces works out two opposite corners from studs and plates, and the shape's name picks
 * the builder that puts boxes, columns or a cylinder between them. Bricks are centred on x and z,
 * stand on y = 0 and have their front towards positive z. The order of the surfaces counts,
 * because BrickBundles makes the first one the shell and numbers the others.
 */
using System.Numerics;

namespace LocalServices.Content.Bricks;

/// <summary>Builds the surfaces of each kind of brick, the main one first. Knobs and tubes are shared parts and only have places.</summary>
internal static class BrickShapes
{
    private const float Wall = 0.12f, Gap = 0.01f;

    public static List<Shape> Surfaces(BrickDesign brick, BrickUnits units)
    {
        var size = new Vector3(brick.Studs[0] * units.Stud, brick.Plates * units.Plate, brick.Studs[1] * units.Stud);
        // Neighbours must not touch, or their faces would flicker.
        var (low, high) = (new Vector3(-size.X / 2 + Gap, 0, -size.Z / 2 + Gap), new Vector3(size.X / 2 - Gap, size.Y, size.Z / 2 - Gap));
        // Names without a case of their own, "brick" and "plate" among them, become a hollow box.
        // A round brick takes its radius from the width alone.
        return brick.Shape switch
        {
            "round" => [new Shape().Cylinder(Vector3.Zero, high.X, high.Y)],
            "slope" => [Slope(low, high, units.Plate / 2)],
            "arch" => [Arch(low, high, units)],
            "window" => [Frame(low, high, Wall), Pane(low, high)],
            "door" => [Frame(low, high, floor: 0), Leaf(low, high), Handle(high)],
            _ => [Hollow(low, high)],
        };
    }

    public static IEnumerable<Vector3> Knobs(BrickDesign brick, BrickUnits units)
    {
        var top = brick.Plates * units.Plate;
        return brick.Knobs switch
        {
            "all" => Grid(brick.Studs[0], brick.Studs[1], units.Stud, top),
            "middle" => [new(0, top, 0)],
            _ => [],
        };
    }

    /// <summary>Between the studs of what lies below.</summary>
    public static IEnumerable<Vector3> Tubes(BrickDesign brick, BrickUnits units) =>
        brick.Shape is "brick" or "plate" ? Grid(brick.Studs[0] - 1, brick.Studs[1] - 1, units.Stud, 0) : [];

    /// <summary>
    /// Centres the places on the origin: 4 columns with a step of 1 lie at -1.5, -0.5, 0.5 and 1.5.
    /// Tubes ask for one fewer than the studs, so a brick one stud wide gets none; Max keeps Range
    /// from throwing on a negative count.
    /// </summary>
    private static IEnumerable<Vector3> Grid(int columns, int rows, float step, float height) =>
        from row in Enumerable.Range(0, Math.Max(rows, 0))
        from column in Enumerable.Range(0, Math.Max(columns, 0))
        select new Vector3((column - (columns - 1) / 2f) * step, height, (row - (rows - 1) / 2f) * step);

    private static Shape Hollow(Vector3 low, Vector3 high)
    {
        // A lid with four walls under it, open below. The side walls fit between the front and
        // back walls, so that no two boxes overlap.
        var ceiling = high.Y - Wall;
        return new Shape()
            .Box(new(low.X, ceiling, low.Z), high)
            .Box(low, new(high.X, ceiling, low.Z + Wall))
            .Box(new(low.X, 0, high.Z - Wall), new(high.X, ceiling, high.Z))
            .Box(new(low.X, 0, low.Z + Wall), new(low.X + Wall, ceiling, high.Z - Wall))
            .Box(new(high.X - Wall, 0, low.Z + Wall), new(high.X, ceiling, high.Z - Wall));
    }

    /// <summary>Falls to its front, where a low edge stays.</summary>
    private static Shape Slope(Vector3 low, Vector3 high, float edge) =>
        new Shape().Columns([(low.Z, 0, high.Y), (high.Z, 0, edge)], low.X, high.X).Turned();

    private static Shape Arch(Vector3 low, Vector3 high, BrickUnits units)
    {
        const int steps = 24;
        // Leaves a pillar half a stud wide on each side: with 4 studs of 1, high.X is 1.99 and the
        // radius 1.49.
        var radius = high.X - units.Stud / 2;
        // Leaves one plate of thickness above the top of the curve, which is reached at step 12,
        // where the sine is 1.
        var rise = high.Y - units.Plate;
        var line = new List<(float, float, float)> { (low.X, 0, high.Y), (-radius, 0, high.Y) };
        // Skips both ends of the curve, which are added by hand so that they lie at exactly 0.
        for (var i = 1; i < steps; i++)
        {
            var (sine, cosine) = MathF.SinCos(i * MathF.PI / steps);
            line.Add((-cosine * radius, sine * rise, high.Y));
        }
        line.AddRange([(radius, 0, high.Y), (high.X, 0, high.Y)]);
        return new Shape().Columns([.. line], low.Z, high.Z);
    }

    private static Shape Frame(Vector3 low, Vector3 high, float floor)
    {
        var shape = new Shape()
            .Box(low, new(low.X + Wall, high.Y, high.Z))
            .Box(new(high.X - Wall, 0, low.Z), high)
            .Box(new(low.X + Wall, high.Y - Wall, low.Z), new(high.X - Wall, high.Y, high.Z));
        // A door has no sill. A box of no height would also have faces without area, whose normals
        // cannot be computed.
        return floor == 0 ? shape : shape.Box(new(low.X + Wall, 0, low.Z), new(high.X - Wall, floor, high.Z));
    }

    private static Shape Pane(Vector3 low, Vector3 high) =>
        new Shape().Box(new(low.X + Wall, Wall, -0.04f), new(high.X - Wall, high.Y - Wall, 0.04f));

    /// <summary>
    /// Keeps a gap to the frame and the ground. Its front lies 0.08 behind the frame's, which is
    /// the room the handle fills.
    /// </summary>
    private static Shape Leaf(Vector3 low, Vector3 high) =>
        new Shape().Box(new(low.X + Wall + Gap, Gap, high.Z - 0.2f), new(high.X - Wall - Gap, high.Y - Wall - Gap, high.Z - 0.08f));

    private static Shape Handle(Vector3 high) =>
        new Shape().Box(new(high.X - 0.4f, high.Y * 0.45f, high.Z - 0.08f), new(high.X - 0.28f, high.Y * 0.55f, high.Z));
}
