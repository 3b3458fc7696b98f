using System.Numerics;
using Engine.Maths;
using Engine.ThreeD;
using InstructionsPlatform.Timeline;
using ModelToolkit.Model;

namespace InstructionsPlatform.Snapshots;

/// <summary>
/// Turns each group of bricks to a good angle and arranges the groups in rows in front of a camera, at the same scale as long as
/// there is room. The caller restores the bricks.
/// </summary>
internal sealed class SnapshotRowPacker
{
    private const float Padding = 5, LargestShare = 0.98f, Step = 1.1f, EmptyOrthoSize = 20, Away = 100;
    private const int Attempts = 60;

    /// <summary>The camera looks down, so that the light falls on the parts as in the model.</summary>
    private static readonly Quaternion eye = Turn.FromAngles(30, -150, 0);

    private readonly List<Group> groups = [];

    /// <param name="seenFrom">The view whose camera angle is used for groups of several bricks.</param>
    /// <param name="orthoSize">
    /// Half the height of the camera's view. It starts with that of an earlier call, if there is one, and grows until all groups
    /// fit.
    /// </param>
    public IReadOnlyList<SnapshotObjectEntry> PackObjects(
        Camera camera, IReadOnlyList<BatchBrickEntry> objects, Vector2 containerSize, ViewInfo? seenFrom, float? maximumOrthoSize,
        Func<IReadOnlyList<Vector2>, float>? getPixelsOfUnit, out float orthoSize)
    {
        (camera.Place.Position, camera.Place.Rotation) = (Vector3.Zero, eye);
        (camera.Near, camera.Far) = (0, Away * 2);
        groups.Clear();
        var (aspect, needed) = (containerSize.X / containerSize.Y, 0f);
        for (var i = 0; i < objects.Count; i++)
        {
            PreProcessEntry(objects[i], seenFrom);
            var group = new Group(objects[i], GetAppropriateBounds(objects[i].Bricks, camera.Place.ToLocal));
            groups.Add(group);
            needed = MathF.Max(needed, MathF.Max(group.Size.Y, group.Size.X / aspect) / 2 / LargestShare);
        }
        if (getPixelsOfUnit is not null && groups.Count > 0)
            needed = MathF.Max(needed, containerSize.Y / 2 / getPixelsOfUnit(groups.ConvertAll(static group => group.Size)));
        groups.Sort(static (a, b) => b.Size.Y.CompareTo(a.Size.Y));

        orthoSize = maximumOrthoSize ?? (needed > 0 ? needed : EmptyOrthoSize);
        for (var attempt = 1; !PackRectsRow(containerSize, containerSize.Y / 2 / orthoSize) && attempt < Attempts; attempt++)
            orthoSize *= Step;
        camera.HalfHeight = orthoSize;

        var (unit, entries) = (orthoSize * 2 / containerSize.Y, new SnapshotObjectEntry[groups.Count]);
        for (var i = 0; i < entries.Length; i++)
        {
            var (group, size) = (groups[i], groups[i].Size / unit);
            var middle = (group.Low + size / 2 - containerSize / 2) * unit;
            var way = camera.Place.VectorToWorld(new Vector3(middle, Away) - group.Box.Center);
            foreach (var brick in group.Entry.Bricks) brick.Place.Position += way;
            entries[i] = new(group.Entry, new(group.Low, size.X, size.Y),
                new(group.Low / containerSize, size.X / containerSize.X, size.Y / containerSize.Y));
        }
        return entries;
    }

    /// <summary>Returns false if the groups do not fit.</summary>
    /// <param name="scale">Pixels per scene unit.</param>
    private bool PackRectsRow(Vector2 container, float scale)
    {
        var (at, row) = (Vector2.Zero, 0f);
        foreach (var group in groups)
        {
            var size = group.Size * scale;
            if (size.X + at.X > container.X) (at, row) = (new(0, at.Y + row + Padding), 0);
            if (size.Y + at.Y > container.Y || size.X > container.X) return false;
            group.Low = at;
            at.X += MathF.Ceiling(size.X) + Padding;
            row = MathF.Max(row, MathF.Ceiling(size.Y));
        }
        return true;
    }

    private static void PreProcessEntry(BatchBrickEntry entry, ViewInfo? seenFrom)
    {
        var (bricks, turn) = (entry.Bricks, Turn.FromAngles(entry.Rotation.X, entry.Rotation.Y, 0));
        if (bricks is [var brick])
        {
            brick.Place.Rotation = brick.DieCut is { } sticker
                ? eye * Quaternion.Inverse(Turn.FromAngles(90, sticker.rotation + 180, 0))
                : turn;
            return;
        }
        var middle = Vector3.Zero;
        foreach (var one in bricks) middle += one.Place.Position / bricks.Count;
        if (seenFrom?.CameraData is { } camera) turn = eye * Quaternion.Inverse(camera.Rotation) * turn;
        foreach (var one in bricks)
        {
            one.Place.Position = middle + Vector3.Transform(one.Place.Position - middle, turn);
            one.Place.Rotation = turn * one.Place.Rotation;
        }
    }

    /// <summary>Returns the box around the visible meshes of the bricks in the camera's space.</summary>
    private static Bounds GetAppropriateBounds(IReadOnlyList<SceneBrick> bricks, in Matrix4x4 toCamera)
    {
        Bounds? all = null;
        foreach (var brick in bricks)
        {
            if (brick.DieCut is { meshRenderer: { Object.ActiveInScene: true } flat }) Add(flat, toCamera);
            foreach (var view in brick.Renderers)
                if (view.Object.ActiveInScene) Add(view, toCamera);
        }
        return all ?? default;

        void Add(MeshView view, in Matrix4x4 toCamera)
        {
            if (view.ShownMesh is not { } mesh) return;
            var box = mesh.Bounds.Through(view.Place.ToWorld * toCamera);
            all = all?.With(box) ?? box;
        }
    }

    private sealed class Group(BatchBrickEntry entry, Bounds box)
    {
        public BatchBrickEntry Entry => entry;
        public Bounds Box => box;
        public Vector2 Size { get; } = box.Size.AsVector2();

        /// <summary>The lower left corner of the group in pixels.</summary>
        public Vector2 Low { get; set; }
    }
}
