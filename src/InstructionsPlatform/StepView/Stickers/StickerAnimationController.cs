using System.Numerics;
using Engine;
using Engine.Maths;
using Engine.ThreeD;

namespace InstructionsPlatform.StepView.Stickers;

/// <summary>
/// Peels a sticker off its brick, from one corner to the opposite one, and applies it again. Lengths are in the units of its
/// mesh, which are centimetres.
/// </summary>
internal sealed class StickerAnimationController : IDisposable
{
    private const float Radius = 0.5f, PeelAngle = MathF.PI / 2, ExtraLength = 1.2f;
    private const int Divisions = 20, ControlPoints = 15;

    private readonly MeshView view;
    private readonly Mesh? original;
    private readonly Mesh sheet;

    /// <summary>The same vertices without the triangles of the back, whose normals would cancel those of the front.</summary>
    private readonly Mesh front;
    private readonly Vector3[] rest;

    /// <summary>For each vertex, the distance along the path of the roll, and the distance from that path.</summary>
    private readonly Vector2[] places;
    private readonly List<Front> way = [];

    public StickerAnimationController(MeshView view)
    {
        this.view = view;
        original = view.Mesh;
        var size = original!.Bounds.Size;
        sheet = TesselationController.Tesselate(original, MathF.Max(MathF.Max(size.X, MathF.Max(size.Y, size.Z)) / Divisions, 0.01f));
        rest = [.. sheet.Positions];
        places = new Vector2[rest.Length];
        Measure();
        // A sticker that has been lifted is also visible from behind.
        front = new() { Positions = sheet.Positions, Triangles = sheet.Triangles };
        sheet.Triangles = [.. sheet.Triangles, .. sheet.Triangles.Reverse()];
    }

    public bool IsShown { set => view.On = value; }

    /// <param name="progress">0 if the sticker is flat on the brick, 1 if it is lifted completely.</param>
    public void Show(float progress)
    {
        if (progress <= 0 || way.Count < 2)
        {
            view.Mesh = original;
            return;
        }
        var at = progress * (way[^1].Distance + ExtraLength);
        var roll = FrontAt(at);
        var positions = sheet.Positions;
        for (var i = 0; i < positions.Length; i++) positions[i] = places[i].X > at ? rest[i] : Rolled(roll, at - places[i].X, places[i].Y);
        front.Changed();
        front.RecalculateNormals();
        sheet.Normals = front.Normals;
        view.Mesh = sheet;
    }

    public void Dispose()
    {
        if (view.Exists()) Show(0);
        sheet.Dispose();
    }

    /// <param name="behind">How far the roll has moved on since it passed this vertex.</param>
    private static Vector3 Rolled(in Front front, float behind, float beside)
    {
        var onRoll = MathF.Min(behind, PeelAngle * Radius);
        var (sin, cos) = MathF.SinCos(onRoll / Radius);
        return front.Position + front.Normal * Radius * (1 - cos) - front.Tangent * Radius * sin
            + (front.Normal * sin - front.Tangent * cos) * (behind - onRoll) - front.Side * beside;
    }

    /// <summary>Finds the two corners and the path between them on the surface, and the position of each vertex relative to it.</summary>
    private void Measure()
    {
        var uv = sheet.Uv(0);
        if (uv.Length < rest.Length || rest.Length < 3) return;
        var scale = MeasureScale(uv);
        Vector2[] flat = [.. uv.Select(one => one * scale)];
        var (first, last) = FindTips(flat);
        if (rest[last].LengthSquared() < rest[first].LengthSquared()) (first, last) = (last, first);

        var along = Vector2.Normalize(flat[last] - flat[first]);
        var points = new List<(Vector3 Position, Vector3 Normal)>();
        for (var i = 0; i < ControlPoints; i++)
            if (OnSurface(uv, Vector2.Lerp(uv[first], uv[last], i / (ControlPoints - 1f))) is { } point) points.Add(point);
        if (points.Count < 2) return;
        var distance = 0f;
        for (var i = 0; i < points.Count; i++)
        {
            if (i > 0) distance += Vector3.Distance(points[i - 1].Position, points[i].Position);
            var tangent = Near.Unit(points[Math.Min(i + 1, points.Count - 1)].Position - points[Math.Max(i - 1, 0)].Position);
            way.Add(new(distance, points[i].Position, tangent, points[i].Normal));
        }
        for (var i = 0; i < rest.Length; i++)
        {
            var x = Vector2.Dot(flat[i] - flat[first], along);
            var front = FrontAt(x);
            places[i] = new(x, Vector3.Dot(front.Position - rest[i], front.Side));
        }
    }

    /// <summary>Returns the position of the roll. Beyond the ends, the path is extended in a straight line.</summary>
    private Front FrontAt(float distance)
    {
        var next = way.FindIndex(front => front.Distance >= distance);
        if (next <= 0)
        {
            var end = next == 0 ? way[0] : way[^1];
            return end with { Distance = distance, Position = end.Position + end.Tangent * (distance - end.Distance) };
        }
        var (a, b) = (way[next - 1], way[next]);
        var part = (distance - a.Distance) / MathF.Max(b.Distance - a.Distance, 1e-6f);
        return new(distance, Vector3.Lerp(a.Position, b.Position, part), Near.Unit(Vector3.Lerp(a.Tangent, b.Tangent, part)),
            Near.Unit(Vector3.Lerp(a.Normal, b.Normal, part)));
    }

    /// <summary>Returns the length of the texture's width and height on the surface.</summary>
    private Vector2 MeasureScale(Vector2[] uv)
    {
        var (sum, all) = (Vector2.Zero, 0f);
        var corners = sheet.Triangles;
        for (var i = 0; i + 2 < corners.Length; i += 3)
        {
            var (a, b, c) = (corners[i], corners[i + 1], corners[i + 2]);
            var u = uv[b] - uv[a];
            var v = uv[c] - uv[a];
            var one = rest[b] - rest[a];
            var other = rest[c] - rest[a];
            var area = u.X * v.Y - u.Y * v.X;
            if (MathF.Abs(area) < 1e-12f) continue;
            sum += new Vector2((one * v.Y - other * u.Y).Length(), (other * u.X - one * v.X).Length());
            all += MathF.Abs(area);
        }
        return all > 0 ? sum / all : Vector2.One;
    }

    /// <summary>Returns the outermost vertices on the diagonal of the texture that reaches closer to its corners.</summary>
    private static (int First, int Last) FindTips(Vector2[] flat)
    {
        var (rising, falling) = (Ends(static at => at.X + at.Y), Ends(static at => at.X - at.Y));
        return rising.Length >= falling.Length ? (rising.First, rising.Last) : (falling.First, falling.Last);

        (int First, int Last, float Length) Ends(Func<Vector2, float> along)
        {
            var (first, last) = (0, 0);
            for (var i = 1; i < flat.Length; i++)
            {
                if (along(flat[i]) < along(flat[first])) first = i;
                if (along(flat[i]) > along(flat[last])) last = i;
            }
            return (first, last, along(flat[last]) - along(flat[first]));
        }
    }

    /// <summary>Returns the point of the surface for a point of the texture.</summary>
    private (Vector3 Position, Vector3 Normal)? OnSurface(Vector2[] uv, Vector2 point)
    {
        var (corners, normals) = (sheet.Triangles, sheet.Normals);
        for (var i = 0; i + 2 < corners.Length; i += 3)
        {
            var (a, b, c) = (corners[i], corners[i + 1], corners[i + 2]);
            var whole = Area(uv[a], uv[b], uv[c]);
            if (MathF.Abs(whole) < 1e-12f) continue;
            var (x, y) = (Area(point, uv[b], uv[c]) / whole, Area(uv[a], point, uv[c]) / whole);
            var z = 1 - x - y;
            if (x < -1e-3f || y < -1e-3f || z < -1e-3f) continue;
            return (rest[a] * x + rest[b] * y + rest[c] * z, Near.Unit(normals[a] * x + normals[b] * y + normals[c] * z));
        }
        return null;

        static float Area(Vector2 a, Vector2 b, Vector2 c) => (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
    }

    /// <summary>The line at which the roll touches the surface.</summary>
    private readonly record struct Front(float Distance, Vector3 Position, Vector3 Tangent, Vector3 Normal)
    {
        public Vector3 Side => Near.Unit(Vector3.Cross(Normal, Tangent));
    }
}
