using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Engine;
using Engine.Objects;
using Engine.ThreeD;
using ModelToolkit.Assets;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;

namespace ModelToolkit.Tests.Assets;

public sealed class GltfReaderTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    public static TheoryData<string, bool> Trees => new()
    {
        { """{"children":[1]},{"name":"Shell"}""", true },
        { """{"children":[1]},{"children":[0]}""", false },
        { """{"children":[1]},{"children":[2]},{"children":[1]}""", false },
        { """{"children":[1,2]},{"children":[3]},{"children":[3]},{}""", false },
        { """{"children":[7]}""", false },
        { Chain(200), true },
        { Chain(300), false },
        { string.Join(',', Enumerable.Repeat("{}", 20_000)), false },
    };

    private static string Chain(int length) =>
        string.Join(',', Enumerable.Range(1, length).Select(next => $$"""{"children":[{{next}}]}""")) + ",{}";

    [Theory]
    [MemberData(nameof(Trees))]
    public void Only_a_tree_of_a_sound_size_becomes_objects(string nodes, bool isSound)
    {
        var text = $$"""{"asset":{"version":"2.0"},"scene":0,"scenes":[{"nodes":[0]}],"nodes":[{{nodes}}]}""";
        var json = Encoding.UTF8.GetBytes(text.PadRight((text.Length + 3) / 4 * 4));
        byte[] file = [.. MemoryMarshal.AsBytes<uint>([0x46546C67, 2, (uint)json.Length + 20, (uint)json.Length, 0x4E4F534A]), .. json];
        if (isSound) Assert.Equal("part", GltfReader.Read(file, "part")!.Name);
        else Assert.ThrowsAny<Exception>(() => GltfReader.Read(file, "part"));
    }

    [Fact]
    public void Vertices_that_are_used_again_and_again_count_each_time()
    {
        var model = ModelRoot.CreateModel();
        var mesh = model.CreateMesh();
        var places = Numbers(model, DimensionType.VEC3, new Vector3[100_000]);
        for (var i = 0; i < 500; i++) mesh.CreatePrimitive().SetVertexAccessor("POSITION", places);
        model.UseScene(0).CreateNode("part").Mesh = mesh;
        Assert.Contains("too many vertices",
            Assert.ThrowsAny<Exception>(() => GltfReader.Read(Write(model), "part")).GetBaseException().Message);
    }

    [Fact]
    public void A_flexible_part_keeps_its_surface_and_bends_in_every_copy()
    {
        var model = ModelRoot.CreateModel();
        var root = model.UseScene(0).CreateNode("part");
        var shell = root.CreateNode("Shell");
        var start = root.CreateNode("Rig").CreateNode("Skeleton").CreateNode("a");
        var end = start.CreateNode("b");
        end.LocalTransform = Matrix4x4.CreateTranslation(2, 0, 0);
        var mesh = shell.Mesh = model.CreateMesh();
        var primitive = mesh.CreatePrimitive();
        // A strip along x: its first corner follows one bone, the others the next.
        primitive.SetVertexAccessor("POSITION", Numbers<Vector3>(model, DimensionType.VEC3, [new(0, 0, 0), new(3, 0, 0), new(3, 0, 1)]));
        primitive.SetVertexAccessor("NORMAL", Numbers<Vector3>(model, DimensionType.VEC3, [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY]));
        primitive.SetVertexAccessor("TANGENT",
            Numbers<Vector4>(model, DimensionType.VEC4, [new(1, 0, 0, 1), new(1, 0, 0, 1), new(1, 0, 0, 1)]));
        for (var set = 0; set < 4; set++)
            primitive.SetVertexAccessor($"TEXCOORD_{set}",
                Numbers<Vector2>(model, DimensionType.VEC2, [new(set, 0.25f), new(0, 0), new(0, 0)]));
        primitive.SetVertexAccessor("JOINTS_0", Numbers<uint>(model, DimensionType.VEC4, [0, 1, 1], EncodingType.UNSIGNED_BYTE));
        primitive.SetVertexAccessor("WEIGHTS_0",
            Numbers<Vector4>(model, DimensionType.VEC4, [Vector4.UnitX, Vector4.UnitX, Vector4.UnitX]));
        shell.Skin = model.CreateSkin();
        shell.Skin.BindJoints(Matrix4x4.Identity, start, end);

        var template = GltfReader.Read(Write(model), "part")!;
        var copy = template.Copy();
        var view = Assert.IsType<SkinnedView>(copy.Child("Shell")!.Get<MeshView>());
        var read = view.Mesh!;
        Assert.Equal([new(0, 0.75f), new(1, 0.75f), new(2, 0.75f), new(3, 0.25f)], Enumerable.Range(0, 4).Select(set => read.Uv(set)[0]));
        Assert.Equal(new(-1, 0, 0, -1), read.Tangents[0]);
        AssertNear(new(-3, 0, 0), view.ShownMesh!.Positions[1]);

        copy.Child("Rig/Skeleton/a/b")!.Place.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);
        AssertNear(default, view.ShownMesh!.Positions[0]);
        AssertNear(new(-2, 0, 1), view.ShownMesh!.Positions[1]);
        AssertNear(new(0, 0, 1), view.ShownMesh!.Tangents[1].AsVector3());
        AssertNear(new(-3, 0, 0), template.Child("Shell")!.Get<SkinnedView>()!.ShownMesh!.Positions[1]);
    }

    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{actual} should be {expected}");

    private static Accessor Numbers<T>(ModelRoot model, DimensionType dimensions, T[] values, EncodingType encoding = EncodingType.FLOAT)
        where T : unmanaged
    {
        var accessor = model.CreateAccessor();
        var data = MemoryMarshal.AsBytes(values.AsSpan()).ToArray();
        accessor.SetVertexData(model.UseBufferView(data, target: BufferMode.ARRAY_BUFFER), 0, values.Length,
            new AttributeFormat(dimensions, encoding));
        return accessor;
    }

    private static byte[] Write(ModelRoot model) => [.. model.WriteGLB()];
}
