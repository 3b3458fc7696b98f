using Engine.ThreeD;
using ModelToolkit.Assets;
using ModelToolkit.Drafts;
using ModelToolkit.Materials;
using ModelToolkit.Model;
using ModelToolkit.Rendering;

namespace ModelToolkit.Tests.Model;

public sealed class BrickTests : ModelTest
{
    private const string Brick = """
        <Brick uuid="b" designID="110402;1"><Part uuid="p" designID="110402;1" materials="2:ShinyPlastic">
        <Bone uuid="o" position="1,2,3"/></Part></Brick>
        """;
    private const string Coin = """
        <Brick uuid="c" designID="230203;1" decorationBriefId="81101;1">
        <Part uuid="q" designID="230203;1" materials="297:ShinyPlastic" decoration="{0}:Top">
        <Bone uuid="r" position="0,0,0"/></Part></Brick>
        """;

    [Fact]
    public void A_brick_stands_where_the_model_says_in_colours_that_others_share()
    {
        var bricks = BuildText(Brick + Brick.Replace("\"b\"", "\"b2\"").Replace("\"p\"", "\"p2\"").Replace("\"o\"", "\"o2\""));
        var (one, other) = (bricks[0], bricks[1]);
        // The x axis of the file points the other way.
        Assert.True(Near(new(-1, 2, 3), one.Place.Position));

        Assert.Equal(["2_ShinyPlastic", "2_ShinyPlastic_knobs", "2_ShinyPlastic_tubespins"],
            bricks.SelectMany(brick => brick.Renderers).Select(view => view.Material!.Name).Distinct());
        Assert.Equal(one.Renderers.Select(view => view.Mesh), other.Renderers.Select(view => view.Mesh));
        var knobs = one.Renderers.Single(view => view.Name == "Knobs").WorldBounds;
        Assert.True(Near(new(-1, 2 + 0.96f + 0.085f, 3), knobs.Center), $"{knobs}");
    }

    [Fact]
    public void A_rope_is_of_textile_and_shows_its_strands()
    {
        var rope = Assert.Single(BuildText(Brick.Replace("110402", "240401")));
        var material = rope.Renderers.Single(static view => view.Name == "Shell").Material!;
        Assert.Equal(("Custom/ZRP_Textile", true), (material.Shader.Name, material.Keywords["_NORMALMAP"]));
        Assert.Equal("shell", material.Texture("_BumpMap")?.Name);
    }

    [Fact]
    public void Temporary_looks_go_without_a_trace()
    {
        var brick = BuildText(Brick)[0];
        var before = brick.Renderers.Select(view => view.Material).ToArray();
        brick.ToggleSelectionMark(true, 0.5f);
        Assert.EndsWith("_mark_500", brick.Renderers[0].Material!.Name);
        brick.ToggleEmission(true);
        brick.ToggleGrayscale(true);
        Assert.True(brick.Renderers[0].Material!.Keywords["_APPLY_GRAYSCALE"]);
        brick.RestoreMaterials();
        Assert.Equal(before, brick.Renderers.Select(view => view.Material));

        brick.SetVisibility(SceneBrickVisibility.Hidden, force: false);
        Assert.All(brick.Renderers, view => Assert.Equal(RenderConstants.INVISIBLE_LAYER.GetMask(), view.Object.Layer));
        brick.SetVisibility(SceneBrickVisibility.Visible, force: false);
        Assert.All(brick.Renderers, view => Assert.Equal(RenderConstants.OPAQUE_LAYER.GetMask(), view.Object.Layer));
    }

    [Fact]
    public void A_missing_print_fails_its_brick_unless_errors_are_collected()
    {
        Assert.Equal("coin", Assert.Single(BuildText(Coin.Replace("{0}", "coin"))).Renderers
            .Single(view => view.Name == "Top").Material!.GetMainTexture()!.Name);

        var missing = Coin.Replace("{0}", "crown");
        Assert.Equal(ModelErrorLoadCode.InconsistentData, Build(missing).Code);
        var problems = new Checker();
        ScenePartGeometry.ContentChecker = problems;
        Assert.False(Assert.Single(BuildText(missing)).Renderers.Single(view => view.Name == "Top").Object.Active);
        Assert.Equal(["Cannot find decoration 'crown' in an asset bundle with a decoration brief ID '81101'"], problems.Found);
    }

    [Fact]
    public void A_model_that_lacks_bundles_names_them()
    {
        var (model, code, draft) = Build(Brick
            + Brick.Replace("110402", "1").Replace("\"b\"", "\"b2\"").Replace("\"p\"", "\"p2\"").Replace("\"o\"", "\"o2\""));
        Assert.Null(model);
        Assert.Equal(ModelErrorLoadCode.BadBrickDownload, code);
        Assert.Equal(["1"], draft.FailedAssets.Select(asset => asset.Args.ID));
        Assert.Equal(ModelErrorLoadCode.Unsupported, Build("", version: 99).Draft.ErrorCode);
    }

    [Fact]
    public void A_rope_hangs_as_built_and_lies_straight_as_it_came()
    {
        var (model, _, _) = Build(81203);
        var rope = model!.AllBelow<SceneBrick>().First(brick => brick.IsFlexBrick);
        var (part, place) = (rope.Parts[0], rope.Parts[0].Place.LocalRotation);
        Assert.True(part.CurrentGeometry == part.StandardGeometry && !part.DefaultGeometry!.Object.Active);
        var hanging = part.StandardGeometry!.Renderers[0].ShownMesh!.Bounds.Size;
        rope.ToggleDefaultGeometries(true);
        Assert.Equal((true, false), (part.DefaultGeometry.Object.Active, part.StandardGeometry.Object.Active));
        var straight = part.DefaultGeometry.Renderers[0].ShownMesh!.Bounds.Size;
        Assert.True(straight.Y < 0.6f && hanging.Y > 1, $"{straight} {hanging}");
        rope.ToggleDefaultGeometries(false);
        Assert.Equal((false, true, place),
            (part.DefaultGeometry.Object.Active, part.StandardGeometry.Object.Active, part.Place.LocalRotation));
    }

    [Fact]
    public void Destroying_a_model_releases_all_that_it_counted()
    {
        var (model, _, _) = Build(81201);
        string[] used = [.. model!.AllBelow<MeshView>(Engine.Objects.Inactive.Include).Select(view => view.Material?.CleanName())
            .OfType<string>().Distinct()];
        Assert.All(used, name => Assert.True(MaterialReferenceCounter.GetRefCount(name) > 0, name));
        model.AllBelow<SceneBrick>()[3].ToggleSelectionMark(true, 1);
        model.ZEKODestroy(unloadAssets: true, destroyAll: true);
        Assert.All(used,
            name => Assert.True(MaterialReferenceCounter.GetRefCount(name) == 0, $"{name} {MaterialReferenceCounter.GetRefCount(name)}"));
    }

    [Fact]
    public void Boxes_are_measured_where_they_stand()
    {
        var brick = BuildText(Brick)[0];
        var bounds = BoundsUtils.GetBounds([brick], BoundsUtils.BoundType.Vertex);
        Assert.True(Near(new(3.206f, 0.96f + 0.17f + 0.003f, 1.606f), bounds.Size), $"{bounds.Size}");
        var camera = new Engine.Objects.SceneObject("camera").Add<Camera>();
        CameraUtils.SetCameraMode(camera, orthographic: true);
        camera.Place.LookAt(new(0, 0, 1));
        CameraUtils.ZoomFit(camera, brick.Object, 0.1f);
        var (low, size) = BoundsUtils.GetScreenBounds(camera, bounds);
        Assert.Equal(0.9f, MathF.Max(size.X / camera.TargetSize.X, size.Y / camera.TargetSize.Y), 0.01f);
        Assert.True(low is { X: > 0, Y: > 0 });
    }

    private List<SceneBrick> BuildText(string bricks)
    {
        var (model, code, _) = Build(bricks);
        Assert.Equal(ModelErrorLoadCode.None, code);
        return model!.AllBelow<SceneBrick>();
    }

    private static bool Near(System.Numerics.Vector3 expected, System.Numerics.Vector3 actual) =>
        System.Numerics.Vector3.Distance(expected, actual) < 0.01f;

    private sealed class Checker : IContentChecker
    {
        public List<string> Found { get; } = [];
        public void RecordError(ContentErrorType type, string message) => Found.Add(message);
    }
}
