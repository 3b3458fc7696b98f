using System.Numerics;
using System.Runtime.InteropServices;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Sets.Bundles;

/// <summary>A tree of named surfaces, in the structure of geometry files.</summary>
internal sealed class Geometry
{
    private readonly ModelRoot model = ModelRoot.CreateModel();

    public Geometry(string name) => Root = model.UseScene(0).CreateNode(name);

    public Node Root { get; }

    public Node Add(Node parent, string name, Shape shape)
    {
        var node = parent.CreateNode(name);
        node.Mesh = Mesh(shape);
        return node;
    }

    /// <summary>Adds nested bones, each one the parent of the next, from right to left.</summary>
    public void AddSkeleton(Node bent, int count, Vector3 first, Vector3 step)
    {
        var parent = Root.CreateNode("Rig").CreateNode("Skeleton");
        var joints = new List<Node>();
        for (var i = 0; i < count; i++)
        {
            joints.Add(parent = parent.CreateNode($"Bone_{i}"));
            parent.LocalTransform = Matrix4x4.CreateTranslation(i == 0 ? first : step);
        }
        bent.Skin = model.CreateSkin();
        bent.Skin.BindJoints(Matrix4x4.Identity, [.. joints]);
    }

    /// <summary>
    /// Adds nodes for a shared part. The part is inserted when the file is loaded, at nodes whose name begins with the part's.
    /// </summary>
    public void AddPlaces(string group, string part, IEnumerable<Matrix4x4> places)
    {
        Node? home = null;
        foreach (var (i, place) in places.Index()) (home ??= Root.CreateNode(group)).CreateNode($"{part}_{i + 1}").LocalTransform = place;
    }

    public byte[] Write()
    {
        var file = new MemoryStream();
        model.WriteGLB(file);
        return file.ToArray();
    }

    private Mesh Mesh(Shape shape)
    {
        var mesh = model.CreateMesh();
        var primitive = mesh.CreatePrimitive();
        primitive.SetVertexAccessor("POSITION", Numbers(shape.Positions, DimensionType.VEC3));
        primitive.SetVertexAccessor("NORMAL", Numbers(shape.Normals, DimensionType.VEC3));
        if (shape.Places.Count > 0) primitive.SetVertexAccessor("TEXCOORD_0", Numbers(shape.Places, DimensionType.VEC2));
        if (shape.Bones.Count > 0)
        {
            primitive.SetVertexAccessor("JOINTS_0",
                Numbers([.. shape.Bones.Select(bone => (uint)(bone.First | bone.Second << 8))], DimensionType.VEC4,
                    EncodingType.UNSIGNED_BYTE));
            primitive.SetVertexAccessor("WEIGHTS_0",
                Numbers([.. shape.Bones.Select(bone => new Vector4(1 - bone.Share, bone.Share, 0, 0))], DimensionType.VEC4));
        }
        var indices = model.CreateAccessor();
        var corners = shape.Triangles.Select(corner => (ushort)corner).ToArray();
        indices.SetIndexData(model.UseBufferView(MemoryMarshal.AsBytes<ushort>(corners).ToArray(), target: BufferMode.ELEMENT_ARRAY_BUFFER),
            0, corners.Length, IndexEncodingType.UNSIGNED_SHORT);
        primitive.SetIndexAccessor(indices);
        return mesh;
    }

    private Accessor Numbers<T>(List<T> values, DimensionType dimension, EncodingType encoding = EncodingType.FLOAT) where T : unmanaged
    {
        var accessor = model.CreateAccessor();
        var data = MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(values)).ToArray();
        accessor.SetVertexData(model.UseBufferView(data, target: BufferMode.ARRAY_BUFFER), 0, values.Count,
            new AttributeFormat(dimension, encoding));
        return accessor;
    }
}
