using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.ThreeD;

/// <summary>A line through points that always turns its broad side to the camera.</summary>
public sealed class LineView : MeshView
{
    [Designed] private Vector3[] points = [];
    [Designed] private float width = 1, leastShare;
    [Designed] private Curve? widthCurve;
    [Designed] private bool isClosed;
    private readonly Mesh ribbon = new("Line");
    private (Vector3, Vector3, float, int) turnedFor;
    private int version;

    /// <summary>The points, in the object's local coordinates.</summary>
    public Vector3[] Points { get => points; set => Set(ref points, value); }
    public float Width { get => width; set => Set(ref width, value); }

    /// <summary>The factor for the width along the line, from 0 to 1; null for an even width.</summary>
    public Curve? WidthCurve { get => widthCurve; set => Set(ref widthCurve, value); }

    /// <summary>
    /// The minimum width at the line's middle, relative to the height of the picture, so that distant lines stay visible.
    /// </summary>
    public float LeastShare { get => leastShare; set => Set(ref leastShare, value); }

    /// <summary>Whether the last point is connected to the first.</summary>
    public bool IsClosed { get => isClosed; set => Set(ref isClosed, value); }

    public override Mesh ShownMesh => ribbon;

    protected override void Created() => ribbon.Positions = points;

    protected override void Destroyed() => ribbon.Dispose();

    internal override void TurnTo(Camera camera)
    {
        var eye = Place.PointToLocal(camera.Place.Position);
        var away = Place.VectorToLocal(camera.Place.Forward);
        var now = (eye, away, camera.IsOrthographic ? -camera.HalfHeight : camera.FieldOfView, version);
        if (now == turnedFor) return;
        turnedFor = now;

        var count = points.Length < 2 ? 0 : points.Length + (isClosed ? 1 : 0);
        var positions = new Vector3[count * 2];
        var normals = new Vector3[count * 2];
        var uvs = new Vector2[count * 2];
        var triangles = new int[Math.Max(count - 1, 0) * 6];
        var whole = 0f;
        for (var i = 1; i < count; i++) whole += Vector3.Distance(At(i - 1), At(i));
        var (gone, thickness) = (0f, count == 0 ? 0 : width * ThickenFor(camera, eye, away));
        for (var i = 0; i < count; i++)
        {
            if (i > 0) gone += Vector3.Distance(At(i - 1), At(i));
            var part = whole > 0 ? gone / whole : 0;
            var before = i > 0 ? At(i - 1) : isClosed ? points[^1] : At(i);
            var after = i < count - 1 ? At(i + 1) : isClosed ? points[1] : At(i);
            var toEye = camera.IsOrthographic ? -away : Near.Unit(eye - At(i));
            var (come, go) = (Near.Unit(At(i) - before), Near.Unit(after - At(i)));
            var side = Near.Unit(Vector3.Cross(toEye, come + go));
            // The corners of a bend are farther apart than the line's width, or the line would look thin there.
            var straight = Near.Unit(Vector3.Cross(toEye, go == Vector3.Zero ? come : go));
            var half = thickness / 2 * (widthCurve?.At(part) ?? 1) / MathF.Max(Vector3.Dot(side, straight), 0.4f);
            (positions[i * 2], positions[i * 2 + 1]) = (At(i) - side * half, At(i) + side * half);
            normals[i * 2] = normals[i * 2 + 1] = toEye;
            (uvs[i * 2], uvs[i * 2 + 1]) = (new(part, 0), new(part, 1));
            if (i == count - 1) break;
            var (at, first) = (i * 6, i * 2);
            (triangles[at], triangles[at + 1], triangles[at + 2]) = (first, first + 1, first + 2);
            (triangles[at + 3], triangles[at + 4], triangles[at + 5]) = (first + 1, first + 3, first + 2);
        }
        (ribbon.Positions, ribbon.Normals, ribbon.Triangles) = (positions, normals, triangles);
        ribbon.SetUv(0, uvs);

        Vector3 At(int index) => points[index % points.Length];
    }

    private float ThickenFor(Camera camera, Vector3 eye, Vector3 away)
    {
        var ahead = MathF.Max(Vector3.Dot(points[points.Length / 2] - eye, away), 0);
        var height = 2 * (camera.IsOrthographic ? camera.HalfHeight : ahead * MathF.Tan(camera.FieldOfView / 2 * Turn.ToRadians));
        return MathF.Max(leastShare * height / MathF.Max(width * (widthCurve?.At(0.5f) ?? 1), 1e-6f), 1);
    }

    protected override void SettingChanged()
    {
        version++;
        Redraw.Ask();
    }
}
