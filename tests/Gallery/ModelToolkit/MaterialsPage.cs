/*
 * Shows each material of the library on a pair of small bricks, beside its flat colour and names.
 * Build turns the library into one model text, draws the finished bricks onto one sheet and places
 * a cell for each material. The index ties these together: material i has bricks 2i and 2i + 1 and
 * item i of the sheet. WriteFiles uses the same index and needs the sheet to be drawn.
 */
using System.Numerics;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using ModelToolkit.Materials;
using MaterialData = ModelToolkit.Materials.MaterialLibraryAsset.MaterialData;

namespace Gallery.ModelToolkit;

public sealed class MaterialsPage : GalleryPage
{
    /// <summary>
    /// The sheet is drawn with Density times the pixels shown: Draw is given 50 * 2 = 100 for a
    /// centimetre, and Put divides by 2 again.
    /// </summary>
    private const int Columns = 7, Density = 2;
    private readonly Vector2 cell = new(180, 154);
    private BrickSheet sheet = null!;

    public override string Title => "Every colour and material of the bricks beside its flat colour";
    public override double BestAfter => 1;

    private static List<MaterialData> Colors => MaterialFactory.Instance.MaterialLibrary.materials;

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = Color.Hex("F2F2F2"));
        sheet = new(2048, 2048);
        root.Get<Shape>()!.Own(sheet.Picture);
        var stage = new ModelStage(null);
        stage.ShowText(string.Concat(Colors.Select(Sample)), () =>
        {
            // Chunk(2) relies on Sample giving two bricks for a material and on their order in the
            // stage. One brick more or less would shift the later pictures against their colours.
            sheet.Draw(stage.Bricks.Chunk(2), 50 * Density);
            foreach (var (i, color) in Colors.Index()) Put(root, i, color);
        });
    }

    public override void WriteFiles(string folder)
    {
        foreach (var (i, color) in Colors.Index())
        {
            using var picture = sheet.Cut(sheet.Items[i]);
            File.WriteAllBytes(Path.Combine(folder, $"{color.id}_{color.shaderMode}.png"), picture.ToPng());
        }
    }

    /// <summary>A brick with a round one on it.</summary>
    private static string Sample(MaterialData color)
    {
        // The id of the colour is part of each uuid, so different ids give different uuids: id 5
        // gives a-5, pa-5 and ba-5.
        string Brick(int design, string name, string place) => $"""
            <Brick uuid="{name}-{color.id}" designID="{design};1">
            <Part uuid="p{name}-{color.id}" designID="{design};1" materials="{color.id}:{color.shaderMode}">
            <Bone uuid="b{name}-{color.id}" position="{place}"/></Part></Brick>
            """;
        return Brick(110201, "a", "0,0,0") + Brick(150101, "b", "-0.4,0.96,0");
    }

    private void Put(SceneObject root, int i, MaterialData color)
    {
        var holder = new SceneObject(color.zekoName, root);
        // Counts from the top left corner: i = 9 is column 2 of row 1, so x is 10 + 2 * 180 = 370
        // and y is -14 - 154 = -168.
        holder.Rect.Pin(new(0, 1), new(10 + i % Columns * cell.X, -14 - i / Columns * cell.Y), cell);
        var sprite = sheet.Items[i];
        // The fraction times the sheet's size gives pixels: 0.125 of 2048 is 256, shown 128 wide.
        var size = new Vector2(sprite.viewport.Z, sprite.viewport.W) * sheet.Picture.Size / Density;
        holder.Put<TexturePicture>("Brick", shown =>
        {
            shown.Texture = sheet.Picture;
            shown.Part = sprite.viewport;
        }).Rect.Pin(new(0.5f, 0), new(-14, 42), size);
        holder.Put<Shape>("Flat", shape =>
        {
            shape.Tint = color.currentColor;
            shape.Corners = 8;
        }).Rect.Pin(new(1, 0), new(-14, 46), new(28, 28));
        foreach (var (text, weight, height) in new[] { ($"{color.id} {color.zekoName}", 700, 18f), ($"{color.shaderMode}", 500, 0f) })
        {
            var label = holder.PutLabel(text, text, 14, weight);
            label.Align = TextAlign.Centre;
            label.Rect.Pin(new(0.5f, 0), new(0, height), new(cell.X, 18));
        }
    }
}
