using System.Diagnostics;
using SkiaSharp;
using Svg.Skia;

namespace Sets.Pictures;

/// <summary>
/// A short video, drawn frame by frame. Needs ffmpeg with libsvtav1: in AV1 such drawings take half as much room as in VP9, and are
/// decoded as fast.
/// </summary>
internal abstract class Film(float seconds)
{
    protected const int Width = 640, Height = 360;

    /// <summary>Pictures a second. The device draws 60, each of which then shows a picture for as long as the others.</summary>
    private const int Rate = 30;

    /// <summary>Pixels per unit of the coordinates in which films are drawn: together as many as the largest device has.</summary>
    protected const int Fineness = 4;

    /// <summary>In seconds.</summary>
    private const float Return = 0.5f;

    /// <summary>The height of a hop.</summary>
    private const float Highest = 34;

    private readonly List<SKSvg> drawings = [];

    /// <summary>The name of the sound that is played with the film; empty for a silent one.</summary>
    protected virtual string Sound => "";

    /// <summary>Whether the film is played again and again: its end then dissolves into its first picture.</summary>
    protected virtual bool Loops => true;

    /// <summary>The texts in each language, as WebVTT.</summary>
    protected virtual IReadOnlyList<(string Language, string Text)> Subtitles => [];

    public void Write(string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        var encoder = new ProcessStartInfo("ffmpeg") { RedirectStandardInput = true };
        var texts = Subtitles.Select(static subtitles => (subtitles.Language, File: Path.GetTempFileName(), subtitles.Text)).ToList();
        texts.ForEach(static text => File.WriteAllText(text.File, text.Text));
        string[] inputs = [.. Sound == "" ? [] : new[] { Path.Combine(SvgFile.Content, "sounds", Sound + ".ogg") },
            .. texts.Select(static text => text.File)];
        foreach (var word in (string[])["-v", "error", "-y", "-f", "rawvideo", "-pix_fmt", "rgba", "-s",
            $"{Width * Fineness}x{Height * Fineness}", "-r", $"{Rate}", "-i", "-",
            .. inputs.SelectMany(static input => new[] { "-i", input }),
            .. Enumerable.Range(0, inputs.Length + 1).SelectMany(static input => new[] { "-map", $"{input}" }),
            .. texts.SelectMany(static (text, i) => new[] { $"-metadata:s:s:{i}", $"language={text.Language}" }),
            "-c:v", "libsvtav1", "-preset", "4", "-crf", "50", "-g", $"{3 * Rate}", "-pix_fmt", "yuv420p",
            "-c:a", "libopus", "-b:a", "64k", "-c:s", "webvtt", "-t", FormattableString.Invariant($"{seconds}"), "-bitexact", file])
            encoder.ArgumentList.Add(word);
        encoder.Environment["SVT_LOG"] = "1"; // errors only
        using var process = Process.Start(encoder)!;
        using (var frames = process.StandardInput.BaseStream)
        using (var bitmap = new SKBitmap(new(Width * Fineness, Height * Fineness, SKColorType.Rgba8888)))
        using (var canvas = new SKCanvas(bitmap))
            for (var frame = 0; frame < seconds * Rate; frame++)
            {
                var time = (float)frame / Rate;
                DrawPicture(canvas, time);
                if (Loops && time > seconds - Return) Fade(canvas, Ease(1 - (seconds - time) / Return), () => DrawPicture(canvas, 0));
                frames.Write(bitmap.GetPixelSpan());
            }
        process.WaitForExit();
        texts.ForEach(static text => File.Delete(text.File));
        drawings.ForEach(drawing => drawing.Dispose());
        if (process.ExitCode != 0) throw new InvalidOperationException($"{file} could not be encoded");
    }

    /// <summary>Draws the first picture, as a PNG file.</summary>
    public byte[] DrawCover()
    {
        using var bitmap = new SKBitmap(Width * Fineness, Height * Fineness);
        using (var canvas = new SKCanvas(bitmap)) DrawPicture(canvas, 0);
        using var packed = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return packed.ToArray();
    }

    protected abstract void Draw(SKCanvas canvas, float time);

    /// <summary>Lays what <paramref name="draw"/> draws over the picture, as a whole with this opacity.</summary>
    protected static void Fade(SKCanvas canvas, float opacity, Action draw)
    {
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * opacity)) };
        var count = canvas.SaveLayer(paint);
        draw();
        canvas.RestoreToCount(count);
    }

    private void DrawPicture(SKCanvas canvas, float time)
    {
        canvas.SetMatrix(SKMatrix.CreateScale(Fineness, Fineness));
        Draw(canvas, time);
    }

    protected SKPicture Picture(string drawing)
    {
        var svg = new SKSvg();
        drawings.Add(svg);
        return svg.FromSvg($"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{Width}\" height=\"{Height}\">{drawing}</svg>")!;
    }

    /// <summary>A figure with its feet at the origin.</summary>
    protected SKPicture Figure(string name, float height) =>
        Picture(Drawing.Figure(name).Within(new(-height / 2, -height), new(height, height)));

    /// <param name="hops">The number of hops since the start; the fraction is the progress of the current one.</param>
    protected static void Hop(SKCanvas canvas, SKPicture figure, float x, float ground, float hops, float size = 1) =>
        Put(canvas, figure, x, ground, Highest * MathF.Abs(MathF.Sin(hops * MathF.PI)), size);

    /// <param name="height">Of its feet above the ground.</param>
    protected static void Put(SKCanvas canvas, SKPicture figure, float x, float ground, float height, float size = 1)
    {
        var air = MathF.Min(height / Highest, 1);
        using (var shadow = new SKPaint { Color = new(0, 0x27, 0x3F, 46), IsAntialias = true })
            canvas.DrawOval(x, ground, (52 - 16 * air) * size, (8 - 2 * air) * size, shadow);
        canvas.Save();
        canvas.Translate(x, ground - height * size);
        // The figure is squashed when it lands, and stretched in the air.
        canvas.Scale((1.06f - 0.1f * air) * size, (0.92f + 0.12f * air) * size);
        canvas.DrawPicture(figure);
        canvas.Restore();
    }

    /// <summary>Moves what is drawn next away from the edges, which are cut off on a screen of another shape.</summary>
    protected static void ShrinkToSafeArea(SKCanvas canvas) => canvas.Scale(0.85f, 0.85f, Width / 2f, Height / 2f);

    /// <summary>A scale that grows from 0 to 1 and overshoots a little.</summary>
    protected static float Pop(float time) => MathF.Min(1, time * 4) * (1 + 0.25f * MathF.Max(0, 1 - time * 3));

    protected static float Ease(float share) => share * share * (3 - 2 * share);
}
