using System.Numerics;
using System.Runtime.InteropServices;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace Sets.Bundles;

/// <summary>A tree of named surfaces, as geometry files hold them.</summary>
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

    /// <summary>Shared parts are put in later, at nodes that begin with their name.</summary>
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
        var indices = model.CreateAccessor();
        var corners = shape.Triangles.Select(corner => (ushort)corner).ToArray();
        indices.SetIndexData(model.UseBufferView(MemoryMarshal.AsBytes<ushort>(corners).ToArray(), target: BufferMode.ELEMENT_ARRAY_BUFFER), 0, corners.Length, IndexEncodingType.UNSIGNED_SHORT);
        primitive.SetIndexAccessor(indices);
        return mesh;
    }

    private Accessor Numbers<T>(List<T> values, DimensionType dimension) where T : unmanaged
    {
        var accessor = model.CreateAccessor();
        var data = MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(values)).ToArray();
        accessor.SetVertexData(model.UseBufferView(data, target: BufferMode.ARRAY_BUFFER), 0, values.Count, new AttributeFormat(dimension));
        return accessor;
    }
}
