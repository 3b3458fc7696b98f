using SkiaSharp;

namespace Sets.Pictures;

/// <summary>Shows how a figure is found: it stands near the tablet and calls, and the tablet answers. The film can be looped.</summary>
internal sealed class ConnectVideo : Film
{
    private const float Length = 6, Gone = Length - 0.3f;
    private static readonly SKColor green = SKColor.Parse("009344");

    private readonly SKPicture room, figure;

    public ConnectVideo() : base(Length) => (room, figure) = (Part("room"), Part("figure"));

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.DrawPicture(room);
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 9 };
        for (var wave = 0; wave < 4; wave++)
        {
            // Waves leave the figure's display one after the other; all have faded before the film starts again.
            var way = (time - 0.5f - wave * 0.6f) / 3;
            if (way is <= 0 or >= 1) continue;
            paint.Color = SKColors.White.WithAlpha((byte)(190 * (1 - way) * MathF.Min(1, way * 6)));
            canvas.DrawCircle(131, 286, 50 + 210 * way, paint);
        }
        canvas.DrawPicture(figure);
        if (time is > 2.6f and < Gone) Answer(canvas, paint, Pop(time - 2.6f) * Ease(MathF.Min(1, (Gone - time) * 4)));
    }

    /// <summary>Draws a check mark on the tablet, which lies flat.</summary>
    private static void Answer(SKCanvas canvas, SKPaint paint, float size)
    {
        canvas.Save();
        canvas.Translate(412, 321.5f);
        canvas.Scale(0.75f * size, 0.4f * size);
        (paint.Style, paint.Color) = (SKPaintStyle.Fill, green);
        canvas.DrawCircle(0, 0, 28, paint);
        using var check = SKPath.ParseSvgPathData("M-13 0l9 10 17-19");
        paint.Color = SKColors.White;
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = 7;
        paint.StrokeCap = SKStrokeCap.Round;
        paint.StrokeJoin = SKStrokeJoin.Round;
        canvas.DrawPath(check, paint);
        canvas.Restore();
    }

    /// <summary>A part of the drawing that the app shows until the film starts.</summary>
    private SKPicture Part(string id) =>
        Picture($"<g transform=\"scale({Height / SvgFile.SizeOf("connect").Y})\">{SvgFile.Group("connect", id)}</g>");
}
