using System.Globalization;
using SkiaSharp;

namespace Journeys.Films;

/// <summary>Frames of a film side by side, each with its number.</summary>
internal static class FilmStrip
{
    private const int Columns = 4, Most = 32, Gap = 4, Title = 20;

    /// <param name="folder">The film's.</param>
    /// <param name="begin">The first frame; of many, only some are drawn.</param>
    public static void Draw(string folder, int begin, int end, string name)
    {
        var frames = (from picture in Directory.GetFiles(folder, "?????.jpg").Order()
                      let frame = int.Parse(Path.GetFileNameWithoutExtension(picture), CultureInfo.InvariantCulture)
                      where frame >= begin && frame <= end
                      select (frame, picture)).ToArray();
        var step = (frames.Length + Most - 1) / Most;
        frames = [.. frames.Where((_, index) => index % step == 0)];
        if (frames.Length == 0) return;

        using var sample = SKBitmap.Decode(frames[0].picture);
        var (width, height) = (sample.Width + Gap, sample.Height + Title);
        var columns = Math.Min(Columns, frames.Length);
        using var strip = new SKBitmap(columns * width, (frames.Length + columns - 1) / columns * height);
        using var canvas = new SKCanvas(strip);
        using var ink = new SKPaint { Color = SKColors.Black, IsAntialias = true };
        using var font = new SKFont(SKTypeface.Default, Title * 0.7f);
        canvas.Clear(SKColors.White);
        for (var i = 0; i < frames.Length; i++)
        {
            using var picture = SKBitmap.Decode(frames[i].picture);
            var (x, y) = (i % columns * width, i / columns * height);
            canvas.DrawText($"{frames[i].frame}", x, y + Title * 0.75f, SKTextAlign.Left, font, ink);
            canvas.DrawBitmap(picture, x, y + Title, SKSamplingOptions.Default);
        }
        using var stream = File.Create(Path.Combine(folder, name + ".strip.jpg"));
        strip.Encode(stream, SKEncodedImageFormat.Jpeg, 88);
    }
}
