using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Engine.ThreeD;

namespace Engine.Tests.ThreeD;

public sealed class MeshTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    public static TheoryData<Mesh> Solids() => [Shapes.Box(new(1, 2, 3)), Shapes.Ball(0.5f), Shapes.Pillar(0.3f, 1),
        Mesh.Join("Mirrored", [(Shapes.Box(Vector3.One), Matrix4x4.CreateScale(-2, 1, 1) * Matrix4x4.CreateTranslation(3, 0, 0))])];

    [Theory]
    [MemberData(nameof(Solids))]
    public void All_faces_look_outwards(Mesh mesh)
    {
        var (positions, normals, triangles) = (mesh.Positions, mesh.Normals, mesh.Triangles);
        for (var i = 0; i < triangles.Length; i += 3)
        {
            var (a, b, c) = (positions[triangles[i]], positions[triangles[i + 1]], positions[triangles[i + 2]]);
            var face = Vector3.Cross(b - a, c - a);
            if (face.Length() < 1e-5f) continue; // triangles at the poles of a sphere have no area
            Assert.True(Vector3.Dot(Vector3.Normalize(face), normals[triangles[i]]) > 0.9f);
            Assert.True(Vector3.Dot(face, a - mesh.Bounds.Center) > 0);
        }
    }

    [Fact]
    public void Joined_pieces_keep_their_places_and_recalculated_normals_their_sides()
    {
        var box = Shapes.Box(Vector3.One);
        var joined = Mesh.Join("Two", [(box, Matrix4x4.Identity), (box, Matrix4x4.CreateTranslation(4, 0, 0))]);
        Assert.Equal(Bounds.Between(new(-0.5f), new(4.5f, 0.5f, 0.5f)), joined.Bounds);
        var before = joined.Normals;
        joined.RecalculateNormals();
        Assert.Equal(before, joined.Normals);
        Assert.Equal(box.Uv(0).Length * 2, joined.Uv(0).Length);
        Assert.Empty(joined.Uv(1));
    }

    [Fact]
    public void A_pose_follows_the_bones()
    {
        var mesh = new Mesh
        {
            Positions = [new(0, 0, 0), new(0, 1, 0), new(0, 2, 0)],
            Triangles = [0, 1, 2],
            Weights = [new(0, 0, 0, 0, new(1, 0, 0, 0)), new(0, 1, 0, 0, new(0.5f, 0.5f, 0, 0)), new(1, 0, 0, 0, new(1, 0, 0, 0))],
            BindPoses = [Matrix4x4.Identity, Matrix4x4.CreateTranslation(0, -1, 0)],
        };
        var body = new SceneObject("Body");
        var (hip, head) = (new SceneObject("Hip", body), new SceneObject("Head", body));
        head.Place.LocalPosition = new(0, 1, 0);
        var view = body.Add<SkinnedView>(skin => (skin.Mesh, skin.Bones) = (mesh, [hip, head]));
        body.Place.Position = new(10, 0, 0);
        Assert.Equal(mesh.Positions, view.ShownMesh!.Positions);

        head.Place.LocalAngles = new(0, 0, -90);
        Assert.Equal(new(1, 1, 0), view.ShownMesh!.Positions[2], CameraTests.Nearly);
        Assert.Equal(new(11, 1, 0), view.WorldBounds.Max, CameraTests.Nearly);
    }

    [Fact]
    public void Rays_meet_the_nearest_shape_wherever_it_is_turned_and_scaled()
    {
        var far = new SceneObject("Far") { Layer = 3 };
        far.Add<BoxShape>();
        far.Place.Position = new(0, 0, 10);
        far.Place.LocalScale = new(4);
        var near = new SceneObject("Near");
        near.Add<BallShape>();
        near.Place.Position = new(0, 0, 5);
        var ray = new Ray(Vector3.Zero, Vector3.UnitZ);
        Assert.Equal((near, 4.5f), (Rays.Cast(ray)!.Value.Object, Rays.Cast(ray)!.Value.Distance));
        Assert.Equal((far, 8), (Rays.Cast(ray, mask: 1 << 3)!.Value.Object, Rays.Cast(ray, mask: 1 << 3)!.Value.Distance));
        Assert.Null(Rays.Cast(ray, atMost: 4));
        near.Place.Position = new(0.6f, 0, 5);
        Assert.Equal(far, Rays.Cast(ray)!.Value.Object);
    }

    [Fact]
    public void A_view_gets_its_own_material_only_when_it_asks()
    {
        var shared = new Material(PlainShaders.Lit, "Red");
        var (one, other) = (new SceneObject("One").Add<MeshView>(), new SceneObject("Other").Add<MeshView>());
        one.Material = other.Material = shared;
        one.OwnMaterial()!.Set("_Gloss", 1);
        Assert.Equal("Red (Instance)", one.Material!.Name);
        Assert.Same(one.Material, one.OwnMaterial());
        Assert.Same(shared, other.Material);
        Assert.Equal(0, shared.Float("_Gloss"));
    }
}
