/*
 * Opens packaged bundles of three kinds and shows what is in them on one card. Each state calls
 * ShowNext with a folder name and a function that makes the matching asset. ShowNext picks the
 * next file, clears contents and fills it with a name, facts and a grid of pictures. The stage for
 * bricks lies beside contents, so it outlives the clearing and is only switched on or off. The
 * dictionary shown remembers the place in each folder.
 */
using System.Numerics;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;
using Engine.ThreeD;
using ModelToolkit.Assets;

namespace Gallery.ModelToolkit;

/// <summary>The contents of a packaged bundle: a brick with its maps, the prints of a set, or its stickers.</summary>
public sealed class AssetBundlesPage : GalleryPage
{
    private static float Side => Device.IsTablet ? 232 : 156;
    /// <summary>
    /// Where the pictures and the brick begin. Name and facts start at 28, and the facts are Left -
    /// 40 wide, so on a tablet they end at 368, before 380.
    /// </summary>
    private static float Left => Device.IsTablet ? 380 : 270;

    private readonly Dictionary<string, int> shown = [];
    private SceneObject contents = null!, view = null!;
    private ModelStage stage = null!;

    public override string Title => "Bundles of bricks, prints and stickers, one by one";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        new("Next brick", () => ShowNext("BrickGeometryAsset", static (args, bundle) => new BrickGeometryAsset(args, bundle))),
        new("Next prints", () => ShowNext("DecorationAsset", static (args, bundle) => new CompoundDecorationAsset(args, bundle))),
        new("Next stickers", () => ShowNext("StickerSheetAsset", static (args, bundle) => new StickerSheetAsset(args, bundle))),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.AlmostWhite);
        var card = root.Put<Shape>("Card", static shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.Fill(24, 28, 24, 24);
        contents = new("Contents", card);
        contents.Rect.Fill();
        view = new("Brick", card);
        view.Rect.Pin(Vector2.Zero, new(Left, 28), Device.IsTablet ? new(820, 620) : new(480, 240));
        stage = new(view);
        // Build starts again at the first file of each kind. The first state is shown only now,
        // because it needs contents, view and stage.
        shown.Clear();
        States.First().Show();
    }

    private void ShowNext(string kind, Func<AssetArgs, Bundle?, BundleAsset> open)
    {
        // GetFiles promises no order, so the files are sorted; otherwise the remembered index
        // could mean another file next time.
        var files = Directory.GetFiles(Path.Combine(Folders.Packaged, "AssetBundles", kind, "android"), "*.assetbundle")
            .Order(StringComparer.Ordinal).ToArray();
        // An unknown kind counts as -1 and so begins at 0; with 3 files the indices run 0, 1, 2,
        // 0. An empty folder would make this a division by zero.
        var at = shown[kind] = (shown.GetValueOrDefault(kind, -1) + 1) % files.Length;
        // The ID is what stands before the first underscore: "3001_2.assetbundle" gives "3001".
        var id = Path.GetFileNameWithoutExtension(files[at]).Split('_')[0];
        var asset = open(new() { ID = id }, Bundle.Open(File.ReadAllBytes(files[at])));
        // The children are copied to an array, since destroying them changes the collection that
        // is being walked.
        foreach (var old in contents.Children.ToArray()) old.DestroyNow();
        view.Active = asset is BrickGeometryAsset;
        if (view.Active)
            stage.ShowText(
                $"""<Brick uuid="a" designID="{id};1">""" +
                    $"""<Part uuid="p" designID="{id};1" materials="13:ShinyPlastic"><Bone uuid="b" position="0,0,0"/></Part></Brick>""");

        // OfType drops the maps that a brick lacks. Meshes of inactive objects are listed as well.
        // The number of stickers is that of their geometry, not of the pictures in the grid.
        var (pictures, text) = asset switch
        {
            BrickGeometryAsset { PartMetaData: var part, ShellNormalMap: var normals, AlphaMap: var alpha, FbxGeometry: var shape } =>
                (new[] { normals, alpha }.OfType<Texture>(),
                    $"{part?.Name}\n{string.Join('\n', shape?.AllBelow<MeshView>(Inactive.Include).Select(Describe) ?? [])}"),
            CompoundDecorationAsset prints => (prints.Decorations, $"Prints: {prints.Decorations.Count}"),
            StickerSheetAsset sheet => (sheet.StickerDecorations, $"Stickers: {sheet.StickerGeometry.Count}"),
            _ => ([], ""),
        };
        contents.PutLine("Name", $"{asset.GetHumanifiedName()} {id}", 700, 28).At(28, 20, 700, 40);
        var facts = contents.PutLabel("Facts", text, 18).At(28, 72, Left - 40, 250);
        facts.Stand = TextStand.Top;
        var grid = contents.Put<Grid>("Pictures", static grid =>
        {
            // The extra 32 hold the picture's name, which starts 4 below the square and is 24
            // high.
            grid.Cell = new(Side, Side + 32);
            grid.Spacing = new(16, 16);
            grid.Columns = 3;
        });
        grid.Rect.Fill(Left, 24, 24, 72);
        foreach (var picture in pictures)
        {
            var place = new SceneObject(picture.Name, grid.Object);
            place.Put<Shape>("Ground", static shape => (shape.Corners, shape.Tint) = (16, ColorLibrary.Silver)).At(0, 0, Side, Side);
            // Fits the longer side into the square with 8 free at each end, and enlarges small
            // pictures too. On a tablet, 512 × 256 becomes 216 × 108 and is placed at 8, 62.
            var scale = (Side - 16) / Math.Max(picture.Width, picture.Height);
            place.Put<TexturePicture>("Picture", one => one.Texture = picture).At((Side - picture.Width * scale) / 2,
                (Side - picture.Height * scale) / 2, picture.Width * scale, picture.Height * scale);
            place.PutLine("Name", $"{picture.Name}  {picture.Width} × {picture.Height}", align: TextAlign.Centre).At(0, Side + 4, Side, 24);
        }

        // Three entries of Triangles make one triangle. Without a mesh the number is left blank.
        static string Describe(MeshView view) => $"{view.Name}: {view.Mesh?.Triangles.Length / 3} triangles";
    }
}
