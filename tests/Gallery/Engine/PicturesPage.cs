/*
 * Shows the ways to draw a picture, one to a card: plain, tinted, sliced, tiled, as a photo,
 * filled, with a material, masked and from part of a texture. Build makes the grid and calls Card
 * for sprites and Texture for textures; both get their named card from Room. The images come from
 * packaged figures, from the SVG texts below and from Photo, which computes its pixels. The bar
 * and the ring are also kept in a list, through which the states change how full they are.
 */
using System.Numerics;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Maths;
using Engine.Objects;
using Engine.Pictures;
using SkiaSharp;

namespace Gallery.Engine;

public sealed class PicturesPage : GalleryPage
{
    /// <summary>
    /// The outer corners have a radius of 16, the same as the border given to Sprite.FromSvg, so
    /// they lie wholly in the corner slices and keep their shape when the picture is stretched.
    /// </summary>
    private const string Frame = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 48 48">
          <rect width="48" height="48" rx="16" fill="#7FB2D3"/><rect x="4" y="4" width="40" height="40" rx="12" fill="#FFFFFF"/>
        </svg>
        """;

    /// <summary>
    /// The ground fills the whole square and the circles end before its edges, so the tiles join
    /// without a visible seam.
    /// </summary>
    private const string Brick = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40">
          <rect width="40" height="40" fill="#F27524"/><circle cx="20" cy="22" r="12" fill="#A83C08" opacity="0.3"/>
          <circle cx="20" cy="20" r="12" fill="#FFA55E"/>
        </svg>
        """;

    /// <summary>
    /// White, like the ring below, so that the picture's tint decides the colour.
    /// </summary>
    private const string Bar = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 24"><rect width="240" height="24" rx="12" fill="#FFFFFF"/></svg>
        """;

    /// <summary>
    /// The stroke reaches 40 + 6 = 46 from the centre, which just stays inside the box of 48.
    /// </summary>
    private const string Ring = """
        <svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 96 96">
          <circle cx="48" cy="48" r="40" fill="none" stroke="#FFFFFF" stroke-width="12"/>
        </svg>
        """;

    private readonly List<Picture> filled = [];

    public override string Title => "A picture in every kind";

    public override IEnumerable<PageState> States =>
    [
        new("Fuller", () => filled.ForEach(picture => picture.Filled += 0.1f)),
        new("Emptier", () => filled.ForEach(picture => picture.Filled -= 0.1f)),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        var page = scroll.Content!;
        page.Get<Column>()!.Padding = 24;
        var columns = Device.IsTablet ? 4 : 3;
        // Takes off the padding on both sides and the gaps between the columns: a root 800 wide
        // with 3 columns gives (800 - 48 - 32) / 3 = 240.
        var width = (root.Rect.Width - 48 - 16 * (columns - 1)) / columns;
        var grid = page.Put<Grid>("Kinds", grid => (grid.Cell, grid.Spacing) = (new(width, 236), new(16, 16))).Object;

        var (pelto, varno, lirra) = (Find("figures/pelto"), Find("figures/varno"), Find("figures/lirra"));
        var photo = Photo();
        Card(grid, "Plain", pelto, picture => picture.KeepsAspect = true);
        Card(grid, "Tinted", lirra, picture => (picture.KeepsAspect, picture.Tint) = (true, ColorLibrary.TovanBlue));
        Card(grid, "Half there", varno, picture => (picture.KeepsAspect, picture.Tint) = (true, Color.White.WithOpacity(0.4f)));
        Card(grid, "Nine slices", Sprite.FromSvg(Frame, 16), picture => picture.Style = PictureStyle.Sliced);
        Card(grid, "Tiled", Sprite.FromSvg(Brick), picture => picture.Style = PictureStyle.Tiled);
        Card(grid, "A photo", new(photo), picture => (picture.Style, picture.Rounding) = (PictureStyle.Photo, 24));
        filled.Add(Card(grid, "Bar", Sprite.FromSvg(Bar), picture =>
        {
            picture.Style = PictureStyle.Filled;
            picture.Tint = ColorLibrary.Progress;
            picture.Filled = 0.6f;
            picture.KeepsAspect = true;
        }));
        filled.Add(Card(grid, "Ring", Sprite.FromSvg(Ring), picture =>
        {
            picture.Style = PictureStyle.Filled;
            picture.FillFrom = FillFrom.RingClockwise;
            picture.Tint = ColorLibrary.Green;
            picture.Filled = 0.7f;
            picture.KeepsAspect = true;
        }));

        // Registers the drawing under the name that the material below must repeat. The function
        // is static and captures nothing, so it gets its values, such as "drop", from the material
        // it is handed.
        UiMaterial.Register("Gallery/Shadow", static (canvas, element, material, size, opacity) =>
        {
            // With no sideways shift and no blur, this is a hard copy of the shape, moved down by
            // "drop".
            using var filter = SKImageFilter.CreateDropShadow(0, material.Float("drop"), 0, 0, Paints.ToSkia(ColorLibrary.Shadow));
            using var paint = new SKPaint { ImageFilter = filter };
            // The layer gathers the whole element, and Restore applies the filter to it at once,
            // so the shadow follows the outline of the finished picture and not of its separate
            // pieces.
            canvas.SaveLayer(paint);
            element.DrawPlain(canvas, size, opacity);
            canvas.Restore();
        });
        var shadow = new UiMaterial("Gallery/Shadow", "Shadow");
        shadow.Set("drop", 8);
        Card(grid, "A material", pelto, picture => (picture.KeepsAspect, picture.Material) = (true, shadow));

        // Has no sprite and a clear tint, because it only serves as a holder for the hole.
        var masked = Card(grid, "Masked", null, picture => picture.Tint = Color.Clear);
        // Pill corners on a square of 156 make a circle; the larger picture inside, 230 wide, is
        // cut to it by the mask.
        var hole = masked.Object.Put<Shape>("Hole", shape => (shape.Corners, shape.Tint) = (Corners.Pill, Color.Hex("E9DFF9")));
        hole.Rect.Pin(new(0.5f), Vector2.Zero, new(156));
        hole.Object.Add<Mask>();
        hole.Object.Put<Picture>("Lirra", picture => picture.Sprite = lirra).Rect.Pin(new(0.5f), new(0, -36), new(230));

        Texture(grid, "A texture", photo, new(0, 0, 1, 1));
        // The part is given as start and size in fractions of the texture: this one starts a
        // quarter across and half way up, and takes half of each side.
        Texture(grid, "A part of it", photo, new(0.25f, 0.5f, 0.5f, 0.5f));
        // Starts at the far edge with a negative height, so the rows are read in reverse.
        Texture(grid, "Upside down", photo, new(0, 1, 1, -1));
    }

    private static Sprite Find(string name) => global::Engine.Content.Packaged.Load<Sprite>(name)!;

    /// <summary>
    /// Sets the sprite before fill runs, so that fill can rely on it or replace it.
    /// </summary>
    private static Picture Card(SceneObject grid, string name, Sprite? sprite, Action<Picture> fill)
    {
        var room = Room(grid, name);
        var picture = room.Put<Picture>(name, picture =>
        {
            picture.Sprite = sprite;
            fill(picture);
        });
        picture.Rect.Fill(16, 16, 16, 48);
        return picture;
    }

    private static void Texture(SceneObject grid, string name, Texture texture, Vector4 part) =>
        Room(grid, name).Put<TexturePicture>(name, picture => (picture.Texture, picture.Part) = (texture, part)).Rect.Fill(16, 16, 16, 48);

    /// <summary>
    /// The label takes up 14 + 24 = 38 at the top, within the 48 that Card and Texture leave free
    /// there.
    /// </summary>
    private static SceneObject Room(SceneObject grid, string name)
    {
        var card = grid.Put<Shape>(name, shape => (shape.Corners, shape.Shadow, shape.Tint) = (24, 4, Color.Hex("F5F5F5"))).Object;
        var label = card.PutLabel("Name", name, 16, 700);
        label.Align = TextAlign.Centre;
        label.Rect.Pin(new(0.5f, 1), new(0, -14), new(170, 24));
        return card;
    }

    /// <summary>Creates a texture pixel by pixel: a sky, which shows whether it is upright.</summary>
    private static Texture Photo()
    {
        var texture = new Texture(64, 64);
        texture.Edit(pixels =>
        {
            for (var i = 0; i < pixels.Length; i++)
            {
                // Pixels are stored row by row: index 70 is x 6, y 1.
                var (x, y) = (i % 64, i / 64);
                // The hill's edge waves between 12 and 28, well below the sun, whose lowest point
                // is at 40.
                var hill = 20 + 8 * MathF.Sin(x / 9f);
                var sun = Vector2.Distance(new(x, y), new(46, 48)) < 8;
                // Low rows are ground, so y counts upwards here. Dividing by 90 and not by 63 ends
                // the sky at 0.7 of the way to blue.
                pixels[i] = Pixel.From(y < hill ? ColorLibrary.Green
                    : sun ? ColorLibrary.Yellow
                    : Color.Blend(ColorLibrary.PaleBlue, ColorLibrary.Blue, y / 90f));
            }
        });
        return texture;
    }
}
