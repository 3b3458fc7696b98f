using System.Numerics;
using Engine;
using Engine.Controls;
using Engine.Objects;
using Engine.Pictures;
using Engine.ThreeD;
using ModelToolkit.Assets;
using ModelToolkit.Model;
using ModelToolkit.Utilities;

namespace ModelToolkit.Tests.Utilities;

public sealed class SceneTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();

    public void Dispose() => run.Dispose();

    [Theory]
    [InlineData(400, 400, 0, 0, 400, 200)]
    [InlineData(400, 300, 90, 0, 300, 150)]
    [InlineData(1000, 100, 0, 0.5f, 100, 50)]
    public void A_picture_fills_its_parent_also_when_it_is_turned(float wide, float high, float turned, float padding, float expectedWide,
        float expectedHigh)
    {
        var parent = SceneObject.NewUi("parent");
        parent.Rect.ExtraSize = new(wide, high);
        var picture = parent.Put<TexturePicture>("picture", shown => shown.Texture = new Texture(200, 100));
        picture.Place.LocalAngles = new(0, 0, turned);
        picture.SizeToParent(padding, alignTop: false);
        Assert.Equal(new Vector2(expectedWide, expectedHigh), picture.Rect.Size);
    }

    [Fact]
    public void Insets_and_places_on_the_screen_follow_the_edges()
    {
        var rect = SceneObject.NewUi("rect").Rect;
        (rect.AnchorLow, rect.AnchorHigh) = (Vector2.Zero, Vector2.One);
        rect.SetTop(10);
        rect.SetRight(5);
        Assert.Equal(new Vector2(-5, -10), rect.OffsetHigh);

        var other = SceneObject.NewUi("other").Rect;
        (other.ExtraSize, other.Position2) = (new(50, 20), new(100, 200));
        Assert.Equal((new Vector2(75, 190), new Vector2(50, 20)), other.GetScreenSpaceRect());
    }

    [Fact]
    public void Searches_go_level_by_level_or_deep_first()
    {
        var root = Tree("a", Tree("b", Tree("x")), Tree("c", Tree("x")));
        Assert.Equal("a b c x x", string.Join(' ', root.Place.GetAllComponents<MeshView>().Select(view => view.Name)));
        Assert.Equal(2, Utils.GetAllChildren(root.Place, "x", []).Count);
        root.Child("b")!.Active = false;
        Assert.Same(root.Child("c/x"), Utils.GetChildSceneObject(root, "x"));
        Utils.SetLayer(root, 7);
        Assert.Equal(7, root.Child("b/x")!.Layer);

    }

    [Theory]
    [InlineData("Brick(Clone)", "Brick")]
    [InlineData("Brick12", "Brick12")]
    [InlineData("Left window", "Left window")]
    [InlineData("Knob", "Knob")]
    public void Only_the_ending_of_copies_is_taken_off_a_name(string name, string expected)
    {
        var copy = new SceneObject(name);
        Utils.SanitizeName(copy);
        Assert.Equal(expected, copy.Name);
    }

    [Fact]
    public void A_copied_view_gets_another_material_without_its_source()
    {
        var source = Tree("a").Get<MeshView>()!;
        source.Material = new(PlainShaders.Lit, "old");
        Utils.CopyComponent(source, new("copy")).Material = new(PlainShaders.Lit, "new");
        Assert.Equal("old", source.Material.Name);
    }

    [Fact]
    public void A_copy_takes_the_materials_of_its_twin_where_the_names_agree()
    {
        var (left, right) = (Tree("a", Tree("b"), Tree("c")), Tree("a", Tree("b"), Tree("other")));
        foreach (var view in left.AllBelow<MeshView>()) view.Material = new(PlainShaders.Lit, view.Name);
        left.MatchObjectsMaterials(right);
        Assert.Equal(["a", "b", null], right.AllBelow<MeshView>().Select(view => view.Material?.Name));
    }

    [Fact]
    public void Ending_a_model_releases_one_or_all_of_its_drafts()
    {
        foreach (var all in (bool[])[true, false])
        {
            var released = 0;
            var model = Tree("model", Tree("one"), Tree("other"));
            foreach (var child in model.Children)
                child.Add<CompoundEntityInstance>(instance =>
                {
                    instance.Draft = new Empty();
                    instance.UnloadCompoundEntity = (_, _) => released++;
                });
            model.ZEKODestroy(unloadAssets: true, destroyAll: all);
            Assert.Equal((all ? 2 : 1, true), (released, model.IsLeaving));
        }
    }

    private static SceneObject Tree(string name, params SceneObject[] children)
    {
        var made = new SceneObject(name);
        made.Add<MeshView>();
        foreach (var child in children) child.MoveUnder(made);
        return made;
    }

    private sealed class Empty() : CompoundEntity(false)
    {
        public override float Progress() => 1;
        protected override void PopulateBaseEntities() { }
        protected override void ReadRecipe() { }
        protected override void PopulateDataEntities() { }
    }
}
