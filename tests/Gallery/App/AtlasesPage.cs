using App.Atlases;
using App.Sets;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

/// <summary>Pictures by their names, as the screens ask for them.</summary>
public sealed class AtlasesPage : GalleryPage
{
    private static readonly System.Numerics.Vector2 cell = new(188, 150);

    public override string Title => "Pictures by name";

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var atlases = new AtlasManagementSystem();
        atlases.Initialize();
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        scroll.Content!.Get<Column>()!.Padding = 24;
        var grid = scroll.Content.Put<Grid>("Pictures", grid =>
        {
            grid.Columns = (int)((root.Rect.Width - 48 + 16) / (cell.X + 16));
            grid.Spacing = new(16);
            grid.Cell = cell;
        }).Object;

        Put("User interface", show => atlases.GetSpriteFromUIAtlas("friends", show));
        Put("To load", show => atlases.GetSpriteFromUIAtlas("download_to_device", show));
        Put("Set", show => atlases.GetFieldSprite("81201", false, 1, show));
        Put("Box", show => atlases.GetBoxSprite("81201", false, 1, show));
        Put("Shadow", show => atlases.GetShadowSprite("81201", false, 1, show));
        Put("Collectible", show => atlases.GetCollectableSprite("81401_01", "81401", show));
        Put("Exercise", show => atlases.GetTrainingSprite("81201_pond", show));
        Put("Figure", show => atlases.GetFigureSprite("pelto", show));
        Put("Missing", show => atlases.GetFieldSprite("12345", false, 1, show));
        foreach (var biome in Enum.GetValues<BiomeType>())
            foreach (var field in Enum.GetValues<BiomeFieldType>())
                Put($"{biome}, {field}", show => atlases.GetBiomeSprite(field, biome, show));

        void Put(string name, Action<Action<Sprite>> ask)
        {
            var card = grid.Put<Shape>(name, shape => shape.Corners = 16).Object;
            var picture = card.Put<Picture>("Picture", picture => picture.KeepsAspect = true);
            picture.Rect.Fill(12, 36, 12, 12);
            var label = card.PutLabel("Name", name, 16, 700);
            (label.Align, label.Wraps, label.SmallestSize) = (TextAlign.Centre, false, 12);
            label.Rect.Pin(new(0.5f, 0), new(0, 8), new(cell.X - 16, 24));
            ask(sprite => picture.Sprite = sprite);
        }
    }
}
