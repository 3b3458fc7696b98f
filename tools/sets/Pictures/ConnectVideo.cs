using SkiaSharp;

namespace Sets.Pictures;

/// <summary>How to find a figure: it stands near the tablet, calls, and the tablet answers. The end leads into the beginning.</summary>
internal sealed class ConnectVideo : Film
{
    private const float Length = 5;
    private static readonly SKColor green = SKColor.Parse("009344");

    private readonly SKPicture meadow, figure, portrait;

    public ConnectVideo() : base(Length)
    {
        meadow = Picture(SvgFile.Placed("Background-Grass", new(0, -40), new(0.5f, 0), new(0, 0.5f)));
        figure = Figure("pelto", 170);
        portrait = Figure("pelto", 96);
    }

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.DrawPicture(meadow);
        using var paint = new SKPaint { IsAntialias = true };
        DrawTablet(canvas, paint, time);
        Hop(canvas, figure, 170, 320, time < 1 || time > 3 ? time * 2 : 0);
        if (time is < 1 or > 3.2f) return;
        (paint.Style, paint.StrokeWidth, paint.StrokeCap) = (SKPaintStyle.Stroke, 9, SKStrokeCap.Round);
        for (var wave = 0; wave < 3; wave++)
        {
            var way = (time - 1) * 1.2f - wave * 0.3f;
            if (way is < 0 or > 1) continue;
            paint.Color = SKColors.White.WithAlpha((byte)(230 * (1 - way)));
            var reach = 60 + 150 * way;
            canvas.DrawArc(new(170 - reach, 230 - reach, 170 + reach, 230 + reach), -32, 64, false, paint);
        }
    }

    private void DrawTablet(SKCanvas canvas, SKPaint paint, float time)
    {
        Fill(new(386, 106, 606, 266), 20, SKColor.Parse("00273F"));
        Fill(new(398, 118, 594, 254), 10, SKColor.Parse("B9DDF4"));
        var since = time - 2.2f;
        if (since < 0 || time > Length - 0.3f) return;
        canvas.Save();
        canvas.Translate(496, 186);
        canvas.Scale(Pop(since));
        Fill(new(-56, -58, 56, 58), 14, SKColors.White);
        canvas.Save();
        canvas.Translate(0, 46);
        canvas.DrawPicture(portrait);
        canvas.Restore();
        if (since > 0.7f)
        {
            canvas.Translate(52, -52);
            canvas.Scale(Pop(since - 0.7f));
            Fill(new(-20, -20, 20, 20), 20, green);
            using var check = SKPath.ParseSvgPathData("M-9 0l6 7 12-13");
            (paint.Color, paint.Style, paint.StrokeWidth, paint.StrokeCap, paint.StrokeJoin) = (SKColors.White, SKPaintStyle.Stroke, 5, SKStrokeCap.Round, SKStrokeJoin.Round);
            canvas.DrawPath(check, paint);
            paint.Style = SKPaintStyle.Fill;
        }
        canvas.Restore();

        void Fill(SKRect place, float corner, SKColor colour)
        {
            paint.Color = colour;
            canvas.DrawRoundRect(place, corner, corner, paint);
        }
    }
}
