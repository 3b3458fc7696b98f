using App.Creations.Saving;
using App.Creations.ScoreBar;
using App.Utility;
using Engine.Content;
using Engine.Controls;
using Engine.Layout;
using Engine.Maths;
using Engine.Motion;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;

namespace Gallery.App;

public sealed class PhotoPage : GalleryPage
{
    private SceneObject card = null!;
    private Label caption = null!;
    private TexturePicture print = null!;
    private ScreenshotController? camera;

    public override string Title => "A creation card as it is shared: a PNG file without what lies over it";

    public override IEnumerable<PageState> States => [new("Take a photo", TakePhoto)];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scale = Math.Min(1, root.Rect.Height / 640);
        var holder = new SceneObject("Holder", root);
        holder.Rect.LocalScale = new(scale * 0.95f);
        holder.Rect.Position2 = new(-root.Rect.Width / 4, 0);
        card = PutCard(holder);

        var frame = root.Put<Shape>("Print", shape => (shape.Corners, shape.Shadow) = (8, 8));
        frame.Rect.ExtraSize = new(632, 432);
        frame.Rect.LocalScale = new(scale * 0.85f);
        frame.Rect.LocalRotation = Turn.FromAngles(0, 0, -3);
        frame.Rect.Position2 = new(root.Rect.Width / 4, 0);
        print = frame.Object.Put<TexturePicture>("Picture");
        print.Rect.Fill(16, 16, 16, 16);
        caption = root.PutLabel("Caption", "", 18, 700);
        caption.Align = TextAlign.Centre;
        (caption.Rect.AnchorLow, caption.Rect.AnchorHigh) = (new(0.5f, 0), new(1, 0));
        (caption.Rect.ExtraSize, caption.Rect.Position2) = (new(0, 40), new(0, 40));

        camera = new(Templates.Copy<ScreenshotView>());
        Tween.Later(0.1, TakePhoto).On(root);
    }

    private void TakePhoto()
    {
        var file = Path.Combine(Folders.Data, "creation-card.png");
        File.WriteAllBytes(file, camera!.CreateScreenshot(card).Bytes);
        print.Texture = Texture.FromFile(File.ReadAllBytes(file));
        caption.Text = $"{print.Texture!.Width} × {print.Texture.Height}, {new FileInfo(file).Length / 1024} kB";
    }

    private static SceneObject PutCard(SceneObject root)
    {
        var card = root.Put<Shape>("Card", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
        card.Rect.ExtraSize = new(600, 400);
        card.Add<Mask>(); // a mask that the photo must reproduce
        var photo = card.Put<Shape>("Photo", shape => (shape.Corners, shape.Tint) = (16, Color.Hex("DDF3FC")));
        photo.Rect.Fill(16, 96, 16, 16);
        photo.Object.Add<Mask>();
        var meadow = photo.Object.Put<Picture>("Meadow", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/meadow"));
        meadow.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, 1.6f));
        var figure = photo.Object.Put<Picture>("Figure", picture =>
        {
            picture.Sprite = Packaged.Load<Sprite>("figures/pelto");
            picture.KeepsAspect = true;
        });
        figure.Rect.Fill(0, 12, 0, 12);

        var strip = card.Put<Shape>("Scorebar", shape => (shape.Corners, shape.Tint) = (Corners.Pill, ColorLibrary.AlmostWhite));
        strip.Rect.Pin(new(0.5f, 0), new(0, 20), new(520, 56));
        strip.Object.Add<CreationScorebarManager>();
        strip.Object.Add<Row>(row => (row.Padding, row.Spacing, row.Align) = (Padding.Sides(20), 12, Align.Middle));
        strip.Object.PutLabel("Title", "Mika’s meadow", 22, 700).Object.Add<SizeHints>().FlexibleWidth = 1;
        foreach (var (sign, color) in ((string, Color)[])[("bolt", ColorLibrary.Red), ("leaf", ColorLibrary.Green),
            ("drop", ColorLibrary.Blue)])
        {
            var circle = strip.Object.Put<Shape>(sign, shape => (shape.Corners, shape.Tint) = (Corners.Pill, color)).Object;
            circle.Add<SizeHints>(hints => (hints.Width, hints.Height) = (40, 40));
            circle.Put<Picture>("Sign", picture => picture.Sprite = Packaged.Load<Sprite>("signs/" + sign)).Rect.Fill();
        }
        strip.Object.Put<Picture>("Coin", picture => picture.Sprite = Packaged.Load<Sprite>("pictures/coin")).Object.Add<SizeHints>(hints =>
        {
            hints.Width = 40;
            hints.Height = 40;
        });
        strip.Object.PutLabel("Coins", "86", 22, 700);
        return card;
    }
}
