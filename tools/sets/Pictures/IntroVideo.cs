using SkiaSharp;

namespace Sets.Pictures;

/// <summary>
/// The first film that a child sees: a gate opens on the meadow, and the three friends come out of it and dance. Then they hop off towards
/// the button that leads into the app, and the gate closes: the film can begin again. Everybody hops on the beat of its music.
/// </summary>
internal sealed class IntroVideo : Film
{
    private const float Beat = 0.6f, Leave = 15 * Beat, Closes = 9.9f, End = 18 * Beat;

    private readonly SKPicture meadow;
    private readonly (SKPicture Picture, float Begins, float X, float Ground, float Size)[] friends;

    public IntroVideo() : base(End)
    {
        // Phones cut the film off at top and bottom: the clouds keep clear of that. Above the meadow, its sky goes on.
        meadow = Picture($"<rect width=\"{Width}\" height=\"{Height}\" fill=\"#8FCBEE\"/>" +
            SvgFile.Placed("Background-Grass", new(0, 12), new(0.5f, 0), new(0, 0.48f)));
        friends = [(Figure("varno", 150), 3 * Beat, 170, 296, 1), (Figure("lirra", 150), 5 * Beat, 474, 300, 1),
            (Figure("pelto", 150), 7 * Beat, 320, 334, 1.15f)];
    }

    protected override string Sound => "IntroFilm";

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.DrawPicture(meadow);
        ShrinkToSafeArea(canvas);
        var open = Ease(1 - Math.Clamp((time - Closes) * 2, 0, 1));
        if (time > Beat && open > 0) DrawGate(canvas, time - Beat, open);
        foreach (var (picture, begins, x, ground, size) in friends)
        {
            if (time < begins) continue;
            var way = Ease(MathF.Min((time - begins) / (2 * Beat), 1));
            Hop(canvas, picture, float.Lerp(320, x, way) + 420 * MathF.Max(0, time - Leave), float.Lerp(262, ground, way),
                (time - begins) / Beat, size * MathF.Sqrt(way));
        }
    }

    private static void DrawGate(SKCanvas canvas, float since, float size)
    {
        canvas.Save();
        canvas.Translate(320, 160);
        canvas.Scale(size * Pop(since * 0.7f));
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
