using Engine.Objects;
using Engine.ThreeD;

namespace Engine.Tests.ThreeD;

public sealed class DrawListTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Camera camera = new SceneObject("Camera").Add<Camera>();
    private readonly Mesh box = Shapes.Box(new(0.5f));
    private readonly DrawList list = new();

    public void Dispose() => run.Dispose();

    [Fact]
    public void Alike_solid_things_are_one_batch_and_nearer_ones_come_first()
    {
        var (red, blue) = (new Material(PlainShaders.Lit, "red"), new Material(PlainShaders.Lit, "blue"));
        Show(red, 9);
        Show(blue, 5);
        Show(red, 3);
        Show(blue, 7);
        list.Fill(camera, DrawFilter.Opaque(PlainShaders.Tag));
        Assert.Equal(["red 2", "blue 2"], Batches());
        red.Queue = 2900;
        list.Fill(camera, DrawFilter.Opaque(PlainShaders.Tag));
        Assert.Equal(["blue 2", "red 2"], Batches());
    }

    [Fact]
    public void See_through_things_are_drawn_strictly_from_the_back()
    {
        var (glass, water) = (new Material(PlainShaders.LitSeeThrough, "glass"), new Material(PlainShaders.LitSeeThrough, "water"));
        Show(glass, 3);
        Show(water, 5);
        Show(glass, 7);
        Show(glass, 8);
        list.Fill(camera, DrawFilter.SeeThrough(PlainShaders.Tag));
        Assert.Equal(["glass 2", "water 1", "glass 1"], Batches());
        Assert.Equal([8, 7, 5, 3], list.Matrices.ToArray().Select(matrix => matrix.M43));
    }

    [Fact]
    public void Only_what_is_on_a_seen_layer_in_view_and_has_the_pass_is_taken()
    {
        var material = new Material(PlainShaders.Lit, "all");
        Show(material, 5);
        Show(material, -5); // behind the camera
        Show(material, 2000); // beyond the camera's far plane
        Show(material, 6).Layer = 4;
        Show(new(new Shader("Tests/Other", new ShaderPass("Other", "", "")), "other"), 5);
        list.Fill(camera, DrawFilter.Opaque(PlainShaders.Tag));
        Assert.Equal(["all 2"], Batches());
        list.Fill(camera, DrawFilter.Opaque(PlainShaders.Tag, Layers.Mask(4)));
        Assert.Equal(["all 1"], Batches());
        camera.Mask = Layers.Mask(Layers.Default);
        list.Fill(camera, DrawFilter.Opaque(PlainShaders.Tag, Layers.Mask(4)));
        Assert.Empty(Batches());
        list.Fill(camera, DrawFilter.Opaque("Other"));
        Assert.Equal(["other 1"], Batches());
    }

    private SceneObject Show(Material material, float distance)
    {
        var made = new SceneObject("Thing");
        made.Place.Position = new(0, 0, distance);
        made.Add<MeshView>(view => (view.Mesh, view.Material) = (box, material));
        return made;
    }

    private List<string> Batches()
    {
        var found = new List<string>();
        foreach (var batch in list.Batches) found.Add($"{batch.Material} {batch.Count}");
        return found;
    }
}
