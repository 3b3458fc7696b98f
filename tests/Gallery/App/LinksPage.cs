using App.Configuration;
using App.Field.Scanning;
using App.Sets;
using App.Sets.Links;
using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace Gallery.App;

/// <summary>QR codes as a camera sees them, the text read from them, and how all forms of links are parsed.</summary>
public sealed class LinksPage : GalleryPage
{
    private readonly QrDecoder decoder = new();
    private UrlParser parser = null!;
    private TexturePicture picture = null!;
    private Label read = null!;

    public override string Title => "Links and codes";
    public override double BestAfter => 0.6;

    public override IEnumerable<PageState> States =>
    [
        new("Upright", () => Show(0, 1)), new("Turned", () => Show(25, 1)), new("Small", () => Show(90, 0.35f)),
        new("Too small", () => Show(0, 0.05f)),
    ];

    public override void Build(SceneObject root)
    {
        var contents = new ContentIndex();
        parser = new(contents, new(contents), new BuildConfiguration());
        decoder.OnDecoded += text => read.Text = $"{text}\n{Describe(text)}";
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var scroll = root.PutScrollView("Page");
        scroll.Rect.Fill();
        var page = scroll.Content!.Get<Column>()!;
        (page.Padding, page.Spacing) = (24, 16);

        var scan = page.Object.Put<Row>("Scan", row => (row.Spacing, row.Align) = (24, Align.Left)).Object;
        picture = scan.Put<TexturePicture>("Camera");
        picture.Object.Add<SizeHints>(hints => (hints.Width, hints.Height) = (320, 240));
        read = scan.PutLabel("Read", "", 18);
        read.Object.Add<SizeHints>(hints => (hints.FlexibleWidth, hints.Height) = (1, 96));
        scan.Add<Scanner>(scanner => scanner.Scan = () => decoder.Decode(() => (Texture)picture.Texture!));

        var start = parser.MakeUrl("81201", UrlContentType.BuildingInstructions)[..^"/81201/build/".Length];
        foreach (var link in new[] { "/81201/build", "/0081201/BUILD/pond", "/81101/update", "/81201/update", "/99999/build",
            "/81201", "" })
            page.Object.PutLabel("Link", $"{start}{link}\n{Describe(start + link)}", 18);
        Show(0, 1);
    }

    private string Describe(string url) => parser.ParseUrl(url) is var result && result is InvalidUrlParseResult
        ? $"refused: {result}"
        : $"{result.ContentType} {result.ContentIdentifier} {result.DeepLinkingId}";

    /// <summary>Shows the code on a table, turned by some degrees, to the decoder.</summary>
    private void Show(float turned, float size)
    {
        read.Text = "";
        var code = QrPicture.Draw(parser.MakeUrl("81201", UrlContentType.BuildingInstructions, "pond"), 180);
        var (sine, cosine) = MathF.SinCos(float.DegreesToRadians(turned));
        var photo = new Texture(640, 480);
        photo.Edit(pixels =>
        {
            for (var y = 0; y < 480; y++)
                for (var x = 0; x < 640; x++)
                {
                    var (across, up) = ((x - 320) / (2 * size), (y - 240) / (2 * size));
                    var (u, v) = ((across * cosine + up * sine) / code.Width + 0.5f, (up * cosine - across * sine) / code.Height + 0.5f);
                    pixels[y * 640 + x] = Pixel.From(u is > 0 and < 1 && v is > 0 and < 1 ? code.Sample(u, v) : ColorLibrary.Grey);
                }
        });
        picture.Texture = photo;
    }

    private sealed class Scanner : Component
    {
        public Action Scan { get; set; } = null!;

        protected override void EachFrame() => Scan();
    }
}
