using SkiaSharp;

namespace Sets.Pictures;

/// <summary>The first film that a child sees: a gate opens on the meadow, and the three friends come out of it.</summary>
internal sealed class IntroVideo : Film
{
    private readonly SKPicture meadow;
    private readonly (SKPicture Picture, float Begins, float X, float Ground, float Size)[] friends;

    public IntroVideo() : base(9)
    {
        meadow = Picture(SvgFile.Placed("Background-Grass", new(0, -40), new(0.5f, 0), new(0, 0.5f)));
        friends = [(Figure("varno", 150), 1.8f, 170, 296, 1), (Figure("lirra", 150), 3, 474, 300, 1),
            (Figure("pelto", 150), 4.2f, 320, 334, 1.15f)];
    }

    protected override string Sound => "IntroFilm";

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.DrawPicture(meadow);
        ShrinkToSafeArea(canvas);
        if (time > 0.6f) DrawGate(canvas, time - 0.6f);
        foreach (var (picture, begins, x, ground, size) in friends)
        {
            if (time < begins) continue;
            var way = Ease(Math.Clamp((time - begins) / 1.1f, 0, 1));
            Hop(canvas, picture, float.Lerp(320, x, way), float.Lerp(262, ground, way), way < 1 ? way * 2 : (time - begins) * 1.3f,
                size * (0.3f + 0.7f * way));
        }
    }

    private static void DrawGate(SKCanvas canvas, float since)
    {
        canvas.Save();
        canvas.Translate(320, 160);
        canvas.Scale(Pop(since * 0.7f));
        using var paint = new SKPaint { IsAntialias = true };
        Oval(8, 76, 118, "004D7E");
        Oval(0, 76, 118, "5AC0E8");
        using var opening = SKPath.ParseSvgPathData("M-56 0a56 94 0 1 0 112 0a56 94 0 1 0 -112 0z");
        canvas.ClipPath(opening, antialias: true);
        Oval(0, 56, 94, "7B52C9");
        canvas.RotateDegrees(since * 70);
        using var arm = SKPath.ParseSvgPathData("M0 0C30-10 60-50 40-120L90-110C84-50 50-4 0 0z");
        paint.Color = SKColor.Parse("C9B3F2");
        for (var i = 0; i < 7; i++)
        {
            canvas.DrawPath(arm, paint);
            canvas.RotateDegrees(360f / 7);
        }
        paint.Color = SKColors.White;
        canvas.DrawCircle(0, 0, 10 + 2 * MathF.Sin(since * 6), paint);
        canvas.Restore();

        void Oval(float x, float wide, float high, string colour)
        {
            paint.Color = SKColor.Parse(colour);
            canvas.DrawOval(x, 0, wide, high, paint);
        }
    }
}
