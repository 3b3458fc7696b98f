using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Maths;

namespace Engine.ThreeD;

public enum DrawOrder { FrontToBack, BackToFront }

/// <summary>Selects what a list contains: views on these layers that have a pass with this tag, in this range of queues.</summary>
public readonly record struct DrawFilter(string Tag, int Mask = Layers.All, int FirstQueue = 0, int LastQueue = 5000)
{
    public DrawOrder Order { get; init; }

    /// <summary>The material to use for everything instead of its own.</summary>
    public Material? Instead { get; init; }
    public bool OnlyShadowCasters { get; init; }

    /// <summary>Whether to skip views that the pipeline draws as part of a larger mesh.</summary>
    public bool SkipsJoined { get; init; }

    public static DrawFilter Opaque(string tag, int mask = Layers.All) => new(tag, mask, 0, 2999);
    public static DrawFilter SeeThrough(string tag, int mask = Layers.All) => new(tag, mask, 3000) { Order = DrawOrder.BackToFront };
}

/// <summary>
/// The visible parts of meshes in drawing order; equal ones that may be drawn together form one batch. Keep the list and refill it in each
/// frame, so that its memory is reused.
/// </summary>
public sealed class DrawList
{
    internal readonly record struct Batch(Mesh Mesh, int Part, Material Material, ShaderPass Pass, int First, int Count);

    private struct Item
    {
        public Mesh Mesh;
        public Material Material;
        public ShaderPass Pass;
        public int Part;
        public int Queue;
        public float Distance;
        public int Group;
        public Matrix4x4 ToWorld;
    }

    private readonly List<Item> items = [];
    private readonly List<Batch> batches = [];
    private readonly Dictionary<(Mesh, int, Material), int> groupOf = [];
    private Matrix4x4[] matrices = new Matrix4x4[64];
    private int[] order = new int[64];
    private ulong[] keys = new ulong[64];
    private float[] nearest = new float[64];
    private int[] groups = new int[64], ranks = new int[64];

    /// <summary>The number of mesh parts, not of batches.</summary>
    public int Count => items.Count;

    /// <summary>
    /// The box around all objects that write depth or are transparent. Solid ones that write no depth, such as shadows on the ground, do
    /// not count.
    /// </summary>
    public Bounds? Around { get; private set; }

    internal ReadOnlySpan<Batch> Batches => CollectionsMarshal.AsSpan(batches);
    internal ReadOnlySpan<Matrix4x4> Matrices => matrices.AsSpan(0, items.Count);

    /// <summary>Fills the list with everything that the camera sees; the camera's own mask applies too.</summary>
    public void Fill(Camera camera, in DrawFilter filter)
    {
        for (var i = 0; i < MeshView.All.Count; i++) MeshView.All[i].TurnTo(camera);
        Fill(camera.View, camera.Projection, filter with { Mask = filter.Mask & camera.Mask });
    }

    public void Fill(in Matrix4x4 view, in Matrix4x4 projection, in DrawFilter filter)
    {
        items.Clear();
        batches.Clear();
        Around = null;
        var frustum = new Frustum(view * projection);
        var forward = new Vector3(-view.M13, -view.M23, -view.M33);
        for (var i = 0; i < MeshView.All.Count; i++)
        {
            var shown = MeshView.All[i];
            if ((filter.Mask & 1 << shown.Object.Layer) == 0 || filter.OnlyShadowCasters && !shown.CastsShadows
                || filter.SkipsJoined && shown.IsJoined) continue;
            if (shown.ShownMesh is not { IsGone: false } mesh) continue;
            var bounds = shown.WorldBounds;
            if (!frustum.Sees(bounds)) continue;
            var distance = Vector3.Dot(bounds.Center, forward) - view.M43;
            var parts = Math.Min(mesh.Parts.Length, shown.Materials.Length);
            for (var part = 0; part < parts; part++)
            {
                if (shown.Materials[part] is not { } own || own.Queue < filter.FirstQueue || own.Queue > filter.LastQueue) continue;
                var material = filter.Instead ?? own;
                if (material.Shader.Pass(filter.Tag) is not { } pass) continue;
                items.Add(new()
                {
                    Mesh = mesh,
                    Part = part,
                    Material = material,
                    Pass = pass,
                    Queue = own.Queue,
                    Distance = distance,
                    ToWorld = shown.Place.ToWorld,
                });
                if (pass.WritesDepth || own.Queue >= 3000) Around = Around?.With(bounds) ?? bounds;
            }
        }
        if (items.Count == 0) return;
        MakeRoom();
        if (filter.Order == DrawOrder.FrontToBack) GroupAlike();
        Sort(filter.Order);
        Gather();
    }

    /// <summary>
    /// Solid objects may be drawn in any order, so equal ones are grouped, each group at the position of its nearest member.
    /// </summary>
    private void GroupAlike()
    {
        groupOf.Clear();
        foreach (ref var item in CollectionsMarshal.AsSpan(items))
        {
            ref var group = ref CollectionsMarshal.GetValueRefOrAddDefault(groupOf, (item.Mesh, item.Part, item.Material), out var isThere);
            if (!isThere)
            {
                group = groupOf.Count - 1;
                (nearest[group], groups[group]) = (float.PositiveInfinity, group);
            }
            item.Group = group;
            nearest[group] = MathF.Min(nearest[group], item.Distance);
        }
        Array.Sort(nearest, groups, 0, groupOf.Count);
        for (var rank = 0; rank < groupOf.Count; rank++) ranks[groups[rank]] = rank;
    }

    private void Sort(DrawOrder by)
    {
        var all = CollectionsMarshal.AsSpan(items);
        for (var i = 0; i < all.Length; i++)
        {
            ref var item = ref all[i];
            // Transparent objects at the same distance keep their order.
            var place = by == DrawOrder.FrontToBack
                ? (ulong)ranks[item.Group] << 32 | Rising(item.Distance)
                : (ulong)Rising(-item.Distance) << 18 | (uint)(i & 0x3FFFF);
            (keys[i], order[i]) = ((ulong)item.Queue << 50 | place, i);
        }
        Array.Sort(keys, order, 0, all.Length);
    }

    private void Gather()
    {
        var all = CollectionsMarshal.AsSpan(items);
        for (var at = 0; at < all.Length; at++)
        {
            ref var item = ref all[order[at]];
            matrices[at] = item.ToWorld;
            if (batches.Count > 0 && batches[^1] is var last && last.Mesh == item.Mesh && last.Part == item.Part
                && last.Material == item.Material)
                batches[^1] = last with { Count = last.Count + 1 };
            else
                batches.Add(new(item.Mesh, item.Part, item.Material, item.Pass, at, 1));
        }
    }

    /// <summary>Converts a float to an integer with the same sort order.</summary>
    private static uint Rising(float value)
    {
        var bits = BitConverter.SingleToUInt32Bits(value);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }

    private void MakeRoom()
    {
        if (items.Count <= order.Length) return;
        var room = Math.Max(items.Count, order.Length * 2);
        (matrices, order, keys) = (new Matrix4x4[room], new int[room], new ulong[room]);
        (nearest, groups, ranks) = (new float[room], new int[room], new int[room]);
    }
}
