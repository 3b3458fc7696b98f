/*
 * Keeps each sent photo as WebP files, one per entry of the size table, and hands them out as a
 * response or as a data address. The drawing argument chooses the path: with one, the SVG is
 * rendered to PNG and the bytes stay in memory; without one, the files that Keep wrote for the id
 * are read from the service's folder. Both paths take their widths from the same table.
 */
using System.Collections.Concurrent;
using LocalServices.Hosting;
using Microsoft.AspNetCore.Http;
using SkiaSharp;
using Svg.Skia;

namespace LocalServices.Community;

/// <summary>The photos of posts in two sizes, drawn anew from what was sent: nothing else that a file may hold is kept.</summary>
internal sealed class PostPictures(ServiceContext context)
{
    public const string Medium = "medium", Small = "small";
    private const int MostPixels = 8000;
    private static readonly IReadOnlyDictionary<string, int> widths = new Dictionary<string, int> { [Medium] = 1280, [Small] = 480 };

    private readonly Lock gate = new();
    /// <summary>
    /// An entry stays as long as this object, so later requests for a drawing and size reuse the
    /// bytes.
    /// </summary>
    private readonly ConcurrentDictionary<(string File, string Size), byte[]> drawn = [];

    /// <summary>Changes with the drawing.</summary>
    public static string VersionOf(string drawing) => $"{File.GetLastWriteTimeUtc(drawing).Ticks:x}";

    /// <summary>False when the data are no picture.</summary>
    public bool Keep(string id, byte[] photo)
    {
        using var codec = SKCodec.Create(new MemoryStream(photo));
        // The codec gives the dimensions before any pixels are decoded, so an oversized picture is
        // refused before memory is taken for it. Unreadable data give a null codec and fail the
        // same pattern.
        if (codec is not { Info: { Width: <= MostPixels and > 0, Height: <= MostPixels and > 0 } }) return false;
        using var picture = SKBitmap.Decode(codec);
        if (picture is null) return false;
        foreach (var (size, width) in widths)
        {
            // The limit of 1 keeps small pictures from being enlarged. A photo of 2560 by 1920
            // gets 0.5 for medium, so 1280 by 960, and 0.1875 for small, so 480 by 360. A very
            // flat one could round down to a height of 0, hence the minimum of 1 below.
            var scale = Math.Min(1, (float)width / picture.Width);
            using var resized = picture.Resize(new SKSizeI(Math.Max(1, (int)(picture.Width * scale)),
                Math.Max(1, (int)(picture.Height * scale))), new SKSamplingOptions(SKCubicResampler.Mitchell));
            using var file = resized.Encode(SKEncodedImageFormat.Webp, 88);
            lock (gate) Engine.Storage.SafeFile.Write(FileOf(id, size), file.ToArray()); // the same photo may come twice at once
        }
        return true;
    }

    public void Remove(string id)
    {
        foreach (var size in widths.Keys) File.Delete(FileOf(id, size));
    }

    /// <param name="drawing">The drawing of a packaged post; null for others.</param>
    public IResult Show(string id, string size, string? drawing)
    {
        // Drawn looks the width up by this key and would throw on an unknown size.
        if (!widths.ContainsKey(size)) return Results.NotFound();
        if (drawing is not null) return Results.Bytes(Drawn(drawing, size), "image/png");
        // The id becomes part of a file name, so only the hyphenated GUID form gets that far.
        return Guid.TryParseExact(id, "D", out _) && File.Exists(FileOf(id, size))
            ? Results.File(FileOf(id, size), "image/webp")
            : Results.NotFound();
    }

    /// <summary>An address that holds the picture itself.</summary>
    /// <inheritdoc cref="Show"/>
    public string Embed(string id, string size, string? drawing) =>
        drawing is not null ? "data:image/png;base64," + Convert.ToBase64String(Drawn(drawing, size))
        : File.Exists(FileOf(id, size)) ? "data:image/webp;base64," + Convert.ToBase64String(File.ReadAllBytes(FileOf(id, size)))
        : "";

    private byte[] Drawn(string drawing, string size) =>
        drawn.GetOrAdd((drawing, size), static wanted => Draw(wanted.File, widths[wanted.Size]));

    private static byte[] Draw(string file, int width)
    {
        using var svg = new SKSvg();
        var drawing = svg.Load(file) ?? throw new IOException($"{file} cannot be drawn.");
        // The width is fixed and the height follows: a drawing of 640 by 480 is scaled by 2 to
        // 1280 by 960. Unlike photos, drawings are enlarged too.
        var scale = width / drawing.CullRect.Width;
        using var surface = SKSurface.Create(new SKImageInfo(width, (int)(drawing.CullRect.Height * scale)));
        surface.Canvas.Scale(scale);
        surface.Canvas.DrawPicture(drawing);
        using var image = surface.Snapshot();
        using var png = image.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    private string FileOf(string id, string size) => Path.Combine(context.Folder, $"{id}-{size}.webp");
}
