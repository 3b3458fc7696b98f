using App.Field.Scanning;
using App.Sets.Links;
using Engine;
using Engine.Content;
using Engine.Injection;
using Engine.Media;
using Engine.Pictures;
using Engine.Storage;

namespace Desktop.Bench;

/// <summary>
/// What the device's camera sees where the machine has none: a child's table with toys, or with a set's box and its code.
/// </summary>
public static class CameraScene
{
    private const int Width = 1280, Height = 720, CodeSize = 176, CodeEdge = 12;
    private static readonly Pixel white = new(255, 255, 255);

    /// <summary>Shows what the machine's own camera sees, or the table without a box if it has none.</summary>
    public static void Clear()
    {
        CameraFeed.PictureFile = null;
        if (CameraFeed.Devices.Count == 0) CameraFeed.PictureFile = Packaged.File("camera-toys.svg");
    }

    public static void Hold(string sku) =>
        Show(sku, sku + "_Box", Services.Current!.Get<UrlParser>().MakeUrl(sku, UrlContentType.BuildingInstructions));

    /// <summary>Shows a code that belongs to no set.</summary>
    public static void HoldAnotherCode() => Show("other", null, "0 12345 67890 5");

    private static void Show(string name, string? box, string code)
    {
        using var picture = Packaged.Load<Sprite>("camera-room")!.ToTexture(Width, Height);
        picture.Edit(pixels =>
        {
            if (box is not null && Packaged.Load<Sprite>(box) is { } sprite)
                using (var drawn = sprite.ToTexture(620, 473)) Put(pixels, drawn, 210, 120);
            using var printed = QrPicture.Draw(code, CodeSize);
            var (left, low) = ((Width - printed.Width) / 2, (Height - printed.Height) / 2);
            for (var y = low - CodeEdge; y < low + printed.Height + CodeEdge; y++)
                pixels.AsSpan(y * Width + left - CodeEdge, printed.Width + 2 * CodeEdge).Fill(white);
            Put(pixels, printed, left, low);
        });
        try
        {
            var file = Path.Combine(Folders.Passing, $"camera-{name}.png");
            SafeFile.WriteReplaceable(file, picture.ToPng());
            CameraFeed.PictureFile = file;
        }
        catch (Exception error) when (SafeFile.IsOutOfReach(error))
        {
            // On a full disk the camera sees what it saw before, or is missing.
            EngineLog.Warning($"The camera's picture cannot be written: {error.Message}");
        }
    }

    private static void Put(Pixel[] pixels, Texture thing, int left, int low)
    {
        var shown = thing.Pixels();
        for (var y = 0; y < thing.Height; y++)
            for (var x = 0; x < thing.Width; x++)
            {
                var (pixel, place) = (shown[y * thing.Width + x], (low + y) * Width + left + x);
                pixels[place] = pixel.A == 255 ? pixel
                    : pixel.A == 0 ? pixels[place]
                    : Pixel.From(Engine.Maths.Color.Blend(pixels[place].ToColor(), pixel.ToColor() with { A = 1 }, pixel.A / 255f));
            }
    }
}
