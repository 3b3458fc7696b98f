/*
 * Draws one brick of each different kind in a set onto a single texture and shows it as a picture.
 * The stage loads a set and then calls Draw, which also runs alone when the frames are switched.
 * Build must create the sheet before it asks the stage for a set, because Draw writes to it.
 */
using Engine.Controls;
using Engine.Maths;
using Engine.Objects;
using ModelToolkit.Exporters;
using ModelToolkit.Model;

namespace Gallery.ModelToolkit;

public sealed class SpriteSheetPage : GalleryPage
{
    private ModelStage stage = null!;
    private BrickSheet sheet = null!;
    private bool hasFrames;

    public override string Title => "All different bricks of a set on one sheet";
    public override double BestAfter => 1;

    public override IEnumerable<PageState> States =>
    [
        .. ModelStage.Sets.Select(set => new PageState(set, () => stage.Show(set, Draw))),
        new("Frames", () =>
        {
            // Only Draw passes the flag on, so the sheet must be drawn again to show the change.
            hasFrames = !hasFrames;
            Draw();
        }),
    ];

    public override void Build(SceneObject root)
    {
        (stage, hasFrames) = (new(null), false);
        root.Add<Shape>(ground => ground.Tint = Color.Hex("F2F2F2"));
        var side = (int)root.Rect.Height;
        // Multiplies before it halves, to lose less in whole numbers: a side of 801 gives 1201,
        // not 1200.
        sheet = new(side * 3 / 2, side);
        var picture = root.Put<TexturePicture>("Sheet", shown => shown.Texture = sheet.Picture);
        picture.Rect.Pin(new(0.5f), default, sheet.Picture.Size);
        picture.Own(sheet.Picture);
        stage.Show("81201", Draw);
    }

    /// <summary>Writes the sheet and the pictures in the set's materials.</summary>
    public override void WriteFiles(string folder)
    {
        File.WriteAllBytes(Path.Combine(folder, "sheet.png"), sheet.Picture.ToTexture().ToPng());
        var textures = Directory.CreateDirectory(Path.Combine(folder, TextureExporter.FolderName)).FullName;
        // The export advances only as its enumerator is stepped, so the empty loop runs it to the
        // end at once.
        for (var steps = TextureExporter.ExportTextures(stage.Model!, textures); steps.MoveNext();) { }
    }

    /// <summary>
    /// Takes one brick for each kind and wraps it in an array of its own, so a kind used ten times
    /// appears once.
    /// </summary>
    private void Draw() =>
        sheet.Draw(SceneBrick.CountUniqueBricks(stage.Bricks).Values.Select(kind => new[] { kind.Brick }), 60, hasFrames);
}
