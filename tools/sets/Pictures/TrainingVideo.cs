using System.Diagnostics;
using System.Numerics;
using SkiaSharp;
using Svg.Skia;

namespace Sets.Pictures;

/// <summary>
/// A short film of a set: its bricks come one after the other, then a figure hops in and finds a coin. With a starter
/// course, the figure hops along it.
/// </summary>
internal sealed class TrainingVideo(SetFolder folder, BuildingSet set, string figure)
{
    private const int Width = 640, Height = 360, Rate = 20, Stages = 18;
    private const float Built = 3.6f, End = 6.5f;

    private readonly List<SKSvg> drawings = [];

    /// <summary>Needs ffmpeg.</summary>
    public void Write(string name)
    {
        var file = Path.Combine(folder.Folder, name + ".webm");
        var encoder = new ProcessStartInfo("ffmpeg") { RedirectStandardInput = true };
        foreach (var word in (string[])["-v", "error", "-y", "-f", "rawvideo", "-pix_fmt", "rgba", "-s", $"{Width}x{Height}", "-r", $"{Rate}", "-i", "-",
            "-c:v", "libvpx-vp9", "-crf", "40", "-b:v", "0", "-pix_fmt", "yuv420p", "-g", "60", "-row-mt", "1", "-bitexact", file]) encoder.ArgumentList.Add(word);
        using var process = Process.Start(encoder)!;
        using (var frames = process.StandardInput.BaseStream) Draw(frames);
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"{name} could not be encoded");
    }

    private void Draw(Stream frames)
    {
        var scenery = Picture(SvgFile.Placed($"Scenery-{folder.Biome}", new(0, Height - 480), new(4, 0), new(0, 4)));
        var whole = ModelPicture.Draw(set.Shown, 400);
        var stages = Enumerable.Range(1, Stages).Select(stage => folder.Figure is not null && stage < Stages ? null : Picture(
            (whole with { Text = ModelPicture.Draw(set.Shown.Take(set.Shown.Count * stage / Stages), 400).Text }).Within(new(60, 20), new(360, 316)))).ToArray();
        var hero = Picture(Drawing.Figure(figure).Within(new(-75, -150), new(150, 150)));
        var coin = Picture(SvgFile.Placed("coin", new(-32, -32), new(1, 0), new(0, 1)));

        using var bitmap = new SKBitmap(new(Width, Height, SKColorType.Rgba8888));
        using var canvas = new SKCanvas(bitmap);
        for (var frame = 0; frame < End * Rate; frame++)
        {
            var time = (float)frame / Rate;
            var closer = 1 + 0.06f * Ease(time / End);
            canvas.ResetMatrix();
            canvas.Scale(closer, closer, Width / 2f, Height * 0.7f);
            canvas.DrawPicture(scenery);
            var stage = folder.Figure is null ? Math.Min((int)(time / Built * Stages), Stages - 1) : Stages - 1;
            canvas.DrawPicture(stages[stage]);
            Hop(canvas, hero, time);
            if (time > Built + 1.2f) Pop(canvas, coin, time - Built - 1.2f);
            frames.Write(bitmap.GetPixelSpan());
        }
        drawings.ForEach(drawing => drawing.Dispose());
    }

    /// <summary>In from the side, five hops, then on the spot for joy.</summary>
    private void Hop(SKCanvas canvas, SKPicture hero, float time)
    {
        var (from, to, begins) = folder.Figure is null ? (Width + 100f, 520f, Built) : (-90f, 520f, 0.4f);
        var way = Math.Clamp((time - begins) / (folder.Figure is null ? 1.2f : 4.2f), 0, 1);
        if (time < begins) return;
        var hops = way < 1 ? way * (folder.Figure is null ? 3 : 8) : (time - begins) * 1.6f;
        var air = MathF.Abs(MathF.Sin(hops * MathF.PI));
        var (x, ground) = (float.Lerp(from, to, way), Height - 18f);
        using (var shadow = new SKPaint { Color = new(0, 0x27, 0x3F, 46), IsAntialias = true })
            canvas.DrawOval(x, ground, 52 - 16 * air, 8 - 2 * air, shadow);
        canvas.Save();
        canvas.Translate(x, ground - air * 34);
        // Soft when it lands, long when it flies.
        canvas.Scale(1.06f - 0.1f * air, 0.92f + 0.12f * air);
        canvas.DrawPicture(hero);
        canvas.Restore();
    }

    private static void Pop(SKCanvas canvas, SKPicture coin, float time)
    {
        var size = MathF.Min(1, time * 4) * (1 + 0.25f * MathF.Max(0, 1 - time * 3));
        canvas.Save();
        canvas.Translate(520, 112 - 10 * MathF.Sin(time * 4));
        canvas.Scale(size);
        canvas.DrawPicture(coin);
        canvas.Restore();
    }

    private SKPicture Picture(string drawing)
    {
        var svg = new SKSvg();
        drawings.Add(svg);
        return svg.FromSvg($"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{Width}\" height=\"{Height}\">{drawing}</svg>")!;
    }

    private static float Ease(float share) => share * share * (3 - 2 * share);
}
