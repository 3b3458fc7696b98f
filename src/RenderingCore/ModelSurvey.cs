using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Maths;
using Engine.ThreeD;
using ModelToolkit.Rendering;
using ModelToolkit.Settings;

namespace RenderingCore;

/// <summary>
/// Knows how large the model is, and which knobs stick in other bricks, where nobody sees them: in a finished house these
/// are half of all triangles. It looks again only after something has moved.
/// </summary>
internal sealed class ModelSurvey
{
    private const string Knobs = "Knobs";
    private const float Pitch = 0.8f, KnobRadius = 0.24f, Inside = 0.2f, Contact = 0.05f;

    /// <summary>The layers whose bricks cast shadows.</summary>
    public static readonly int Casters = Layers.Mask(RenderConstants.OPAQUE_LAYER, RenderConstants.TRANSPARENT_LAYER,
        RenderConstants.OPAQUE_SELECTION_LAYER, RenderConstants.TRANSPARENT_SELECTION_LAYER);

    private static readonly int unseen = Layers.Mask(RenderConstants.INVISIBLE_LAYER);
    private static readonly ConditionalWeakTable<Mesh, StrongBox<bool>> blocks = [];

    private readonly List<Bounds> boxes = [];
    private long lastSeen;

    /// <summary>Around all that casts shadows.</summary>
    public Bounds Bounds { get; private set; }

    /// <summary>Around all that bears a mark for the outline.</summary>
    public Bounds? Marked { get; private set; }

    public void Update()
    {
        var now = 17L;
        Marked = null;
        foreach (var view in MeshView.All)
        {
            var layer = 1 << view.Object.Layer;
            if ((unseen & layer) != 0) continue;
            if (view.Material is { } material && material.Float(Constants.SHADER_MARK) != 0) Marked = Marked?.With(view.WorldBounds) ?? view.WorldBounds;
            if ((Casters & layer) != 0)
                now = now * 31 + (RuntimeHelpers.GetHashCode(view) ^ (long)view.Place.Version << 32 ^ RuntimeHelpers.GetHashCode(view.Material));
        }
        if (now == lastSeen) return;
        lastSeen = now;

        boxes.Clear();
        Bounds? all = null;
        foreach (var view in MeshView.All)
        {
            if ((Casters & 1 << view.Object.Layer) == 0 || !view.CastsShadows || view.ShownMesh is not { } mesh) continue;
            var bounds = view.WorldBounds;
            all = all?.With(bounds) ?? bounds;
            if (view.Material is { Queue: < 3000 } && IsBlock(mesh) && IsUpright(view.Place.Up) && IsStraight(view.Place.Forward)) boxes.Add(bounds);
        }
        Bounds = all ?? default;
        boxes.Sort(static (a, b) => a.Min.Y.CompareTo(b.Min.Y));
        foreach (var view in MeshView.All)
            if (view.Object.Name == Knobs) view.IsCovered = (Casters & 1 << view.Object.Layer) != 0 && IsUpright(view.Place.Up) && AreCovered(view.WorldBounds);
    }

    /// <summary>Whether something stands on each of the knobs, which may be several bricks together.</summary>
    private bool AreCovered(in Bounds knobs)
    {
        var (low, high) = (knobs.Min, knobs.Max);
        for (var x = low.X + KnobRadius; x < high.X; x += Pitch)
            for (var z = low.Z + KnobRadius; z < high.Z; z += Pitch)
                if (!IsCovered(x - Inside, z - Inside, low.Y) || !IsCovered(x + Inside, z + Inside, low.Y)
                    || !IsCovered(x - Inside, z + Inside, low.Y) || !IsCovered(x + Inside, z - Inside, low.Y)) return false;
        return true;
    }

    private bool IsCovered(float x, float z, float height)
    {
        for (var i = FirstFrom(height - Contact); i < boxes.Count && boxes[i].Min.Y < height + Contact; i++)
        {
            var (middle, half) = (boxes[i].Center, boxes[i].HalfSize);
            if (MathF.Abs(middle.X - x) < half.X && MathF.Abs(middle.Z - z) < half.Z) return true;
        }
        return false;
    }

    private int FirstFrom(float height)
    {
        var (low, high) = (0, boxes.Count);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (boxes[middle].Min.Y < height) low = middle + 1;
            else high = middle;
        }
        return low;
    }

    private static bool IsUpright(Vector3 up) => up.Y > 0.999f;

    /// <summary>By quarter turns, so that the box around it in the world is its own.</summary>
    private static bool IsStraight(Vector3 forward) => MathF.Max(MathF.Abs(forward.X), MathF.Abs(forward.Z)) > 0.9999f;

    /// <summary>Whether it has a flat top and four flat sides that fill its box, but for bevelled edges. The underside may be hollow.</summary>
    private static bool IsBlock(Mesh mesh) => blocks.GetValue(mesh, static mesh =>
    {
        Span<float> areas = stackalloc float[5];
        for (var i = 0; i < mesh.Triangles.Length; i += 3)
        {
            var (a, b, c) = (mesh.Positions[mesh.Triangles[i]], mesh.Positions[mesh.Triangles[i + 1]], mesh.Positions[mesh.Triangles[i + 2]]);
            var across = Vector3.Cross(b - a, c - a) / 2;
            var area = across.Length();
            var way = across / MathF.Max(area, 1e-9f);
            var side = way.Y > 0.99f ? 0 : way.X > 0.99f ? 1 : way.X < -0.99f ? 2 : way.Z > 0.99f ? 3 : way.Z < -0.99f ? 4 : -1;
            if (side >= 0) areas[side] += area;
        }
        var size = mesh.Bounds.HalfSize * 2;
        return new(Fills(areas[0], size.X, size.Z) && Fills(areas[1], size.Y, size.Z) && Fills(areas[2], size.Y, size.Z)
            && Fills(areas[3], size.X, size.Y) && Fills(areas[4], size.X, size.Y));

        static bool Fills(float area, float wide, float high) => area > 0.7f * wide * high;
    }).Value;
}
