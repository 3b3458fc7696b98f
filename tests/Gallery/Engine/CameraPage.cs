using App.Utility;
using Engine.Controls;
using Engine.Layout;
using Engine.Media;
using Engine.Objects;
using Engine.Pictures;
using Engine.Storage;

namespace Gallery.Engine;

public sealed class CameraPage : GalleryPage
{
    /// <summary>The picture that stands in for the camera: a card on a table.</summary>
    private const string Card = """
        <svg xmlns="http://www.w3.org/2000/svg" width="1280" height="720">
          <rect width="1280" height="720" fill="#9C7A5B"/>
          <g transform="rotate(-6 640 360)">
            <rect x="390" y="130" width="500" height="460" rx="32" fill="#00273F" opacity="0.2"/>
            <rect x="390" y="120" width="500" height="460" rx="32" fill="#fff"/>
            <rect x="470" y="200" width="160" height="80" rx="8" fill="#EA3021"/>
            <rect x="650" y="200" width="160" height="80" rx="8" fill="#FFD237"/>
            <rect x="560" y="310" width="160" height="80" rx="8" fill="#009344"/>
            <rect x="470" y="420" width="340" height="80" rx="8" fill="#0070B4"/>
          </g>
        </svg>
        """;

    private CameraFeed feed = null!;

    public override string Title => "Pictures of a camera; a file plays it here";

    public override IEnumerable<PageState> States =>
    [
        new("Start", () => feed.Start()),
        new("Pause", () => feed.Pause()),
        new("Stop", () => feed.Stop()),
    ];

    public override void Build(SceneObject root)
    {
        root.Add<Shape>(ground => ground.Tint = ColorLibrary.PaleBlue);
        var file = Path.Combine(Folders.Cache, "camera.png");
        File.WriteAllBytes(file, Sprite.FromSvg(Card)!.ToTexture(1280, 720).ToPng());
        CameraFeed.PictureFile = file;
        feed = new CameraFeed();
        feed.Start();

        var frame = new SceneObject("Frame", root);
        frame.Rect.Fill(24, 80, 24, 24);
        var glass = frame.Put<Shape>("Glass", shape => shape.Corners = 16).Object;
        glass.Add<KeepAspect>(keep => keep.Ratio = (float)feed.Width / feed.Height);
        glass.Add<Mask>();
        var picture = glass.Put<TexturePicture>("Picture", picture => picture.Texture = feed.Texture);
        picture.Rect.Fill();
        picture.Own(feed);

        var facts = root.PutLabel("Facts", $"{feed.Device}, {feed.Width} × {feed.Height}", 20, 700);
        (facts.Rect.AnchorLow, facts.Rect.AnchorHigh, facts.Align) = (new(0, 0), new(1, 0), TextAlign.Centre);
        (facts.Rect.OffsetLow, facts.Rect.OffsetHigh) = (new(24, 16), new(-24, 72));
    }
}
