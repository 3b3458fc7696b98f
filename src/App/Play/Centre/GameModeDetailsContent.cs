using App.UI.Buttons;
using App.Utility;
using Engine.Controls;
using Engine.Devices;
using Engine.Layout;
using Engine.Objects;
using Engine.Pictures;

namespace App.Play.Centre;

/// <summary>A preview picture that opens a video about a game mode.</summary>
public sealed class GameModeDetailsContent : Component
{
    private string contentAddress = "";

    [field: Designed] public Picture Thumbnail { get; set; } = null!;

    public void SetContentAddress(string address) => contentAddress = address;
    public string GetContentAddress() => contentAddress;
    public void SetThumbnail(Sprite thumbnail) => Thumbnail.Sprite = thumbnail;
    public Picture GetThumbnail() => Thumbnail;
}

[Template]
internal static class GameModeDetailsContentTemplate
{
    private const float Ratio = 284 / 312f;

    private static readonly ButtonLook look = new(ColorLibrary.PaleBlue, ColorLibrary.WhiteLip, ColorLibrary.Blue);

    internal static GameModeDetailsContent Make()
    {
        var (height, corner, play) = Device.IsTablet ? (312, 20, 56) : (150, 14, 40);
        var root = SceneObject.NewUi("Media");
        root.Add<SizeHints>(hints => (hints.Width, hints.Height) = (height * Ratio, height));
        var face = root.Add<Shape>(shape => shape.Corners = corner);
        var content = new SceneObject("Content", root);
        content.Rect.Fill();
        var frame = content.Put<Shape>("Frame", shape => shape.Corners = corner);
        frame.Rect.Fill();
        frame.Object.Add<Mask>();
        var thumbnail = frame.Object.Put<Picture>("Thumbnail");
        thumbnail.Object.Add<KeepAspect>(keep => (keep.Kind, keep.Ratio) = (AspectKind.Around, Ratio));
        var mark = content.Put<Shape>("Play", shape => shape.Corners = Corners.Pill);
        mark.Rect.Pin(default, new(height / 16f), new(play));
        var icon = mark.Object.Put<LineIcon>("Icon", line => line.Path = LineIcon.Play);
        icon.Rect.Fill(play / 4f, play / 4f, play / 4f, play / 4f);
        foreach (var element in content.AllBelow<Element>(Inactive.Include)) element.CatchesTouches = false;
        root.Add<Button>(button => (button.Face, button.Content, button.Look) = (face, content, look));
        root.Add<ButtonAudio>();
        return root.Add<GameModeDetailsContent>(made => made.Thumbnail = thumbnail);
    }
}
