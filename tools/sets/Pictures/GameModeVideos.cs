using SkiaSharp;

namespace Sets.Pictures;

/// <summary>A child sneaks past a guard: it walks while the guard looks away, and stands still otherwise.</summary>
internal sealed class HidingVideo : Film
{
    private const float Length = 8, Looks = 2.6f, LooksAway = 5;

    private readonly bool isGuard;
    private readonly SKColor ground;
    private readonly SKPicture behind, away, looking, front, hero, coin;

    public HidingVideo(bool isGuard) : base(Length)
    {
        this.isGuard = isGuard;
        ground = SKColor.Parse(isGuard ? "5A36AE" : "8FCF9E");
        behind = Picture(isGuard ? Strip("gnarlok-sky", -20, 400) : Strip("vumble-trees", 150, 210));
        front = Picture(isGuard ? Strip("gnarlok-ground", 300, 60) : Strip("vumble-bushes", 250, 110));
        var guard = SvgFile.Inner("gnarlok-body");
        away = Picture(isGuard ? Moved(guard + SvgFile.Inner("gnarlok-asleep"), 1.3f) : Moved(SvgFile.Inner("vumble-away"), 0.8f));
        looking = Picture(isGuard ? Moved(guard + SvgFile.Inner("gnarlok-looks"), 1.3f) : Moved(SvgFile.Inner("vumble-looks"), 0.8f));
        hero = Figure("pelto", 120);
        coin = Picture(SvgFile.Placed("coin", new(-32, -32), new(1, 0), new(0, 1)));
    }

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.Clear(ground);
        canvas.DrawPicture(behind);
        var isSeen = time is > Looks and < LooksAway;
        canvas.Save();
        canvas.Translate(330, isGuard ? 312 - (isSeen ? 18 * MathF.Max(0, MathF.Sin((time - Looks) * 8) * (1 - (time - Looks))) : 0)
            : isSeen ? 300 - 40 * Ease(Math.Min(1, (time - Looks) * 4))
            : 372);
        canvas.DrawPicture(isSeen ? looking : away);
        canvas.Restore();
        var walked = time < Looks ? time : time < LooksAway ? Looks : time - (LooksAway - Looks);
        var isHidden = isSeen && !isGuard; // behind the bushes
        if (!isHidden) canvas.DrawPicture(front);
        Hop(canvas, hero, 60 + walked * 95, isHidden ? 360 : 346, isSeen ? MathF.Round(Looks * 2) : walked * 2);
        if (isHidden) canvas.DrawPicture(front);
        var since = time - LooksAway - 0.3f;
        if (since <= 0) return;
        canvas.Translate(60 + walked * 95, 190 - 8 * MathF.Sin(since * 4));
        canvas.Scale(Pop(since));
        canvas.DrawPicture(coin);
    }

    private static string Strip(string name, float top, float height) =>
        SvgFile.Placed(name, new(0, top), new(Width / SvgFile.SizeOf(name).X, 0), new(0, height / SvgFile.SizeOf(name).Y));

    /// <summary>A drawing with its foot at the origin.</summary>
    private static string Moved(string drawing, float size) =>
        FormattableString.Invariant($"<g transform=\"scale({size}) translate(-128 -200)\">{drawing}</g>");
}

/// <summary>A figure goes over grass, water and sand to a chest, which opens.</summary>
internal sealed class TreasureVideo : Film
{
    private const float Stay = 2, Found = 6.6f;

    private readonly SKPicture[] countries;
    private readonly SKPicture closed, open, hero;

    public TreasureVideo() : base(9)
    {
        countries = [.. ((string[])["treasure-grass", "treasure-water", "treasure-sand"])
            .Select(name => Picture(SvgFile.Placed(name, new(0, 170), new(0.5f, 0), new(0, 0.6f))))];
        closed = Picture(SvgFile.Placed("chest-closed", new(-96, -160), new(0.8f, 0), new(0, 0.8f)));
        open = Picture(SvgFile.Placed("chest-open", new(-96, -160), new(0.8f, 0), new(0, 0.8f)));
        hero = Figure("varno", 140);
    }

    protected override void Draw(SKCanvas canvas, float time)
    {
        var place = Math.Min((int)(time / Stay), countries.Length - 1);
        canvas.Clear(SKColor.Parse("DDF3FC"));
        canvas.DrawPicture(countries[place]);
        var walked = time - place * Stay;
        if (place == countries.Length - 1)
        {
            canvas.Save();
            canvas.Translate(440, 330);
            if (time < Found) canvas.RotateDegrees(4 * MathF.Sin(time * 24));
            else canvas.Scale(Pop(time - Found));
            canvas.DrawPicture(time < Found ? closed : open);
            canvas.Restore();
            Hop(canvas, hero, Math.Min(-60 + walked * 150, 240), 346, Math.Min(walked, Stay) * 2 + Math.Max(0, time - Found) * 1.6f);
        }
        else Hop(canvas, hero, -60 + walked * 400, 346, walked * 3);
    }
}

/// <summary>Shows how a level begins: the figure is put on the start.</summary>
internal sealed class StartVideo : Film
{
    private const float Down = 1.6f;
    private readonly SKPicture start, hero, coin;

    public StartVideo() : base(6)
    {
        start = Picture(SvgFile.Placed("start-portal", new(0, -40), new(0.5f, 0), new(0, 0.5f)));
        hero = Figure("pelto", 170);
        coin = Picture(SvgFile.Placed("coin", new(-32, -32), new(1, 0), new(0, 1)));
    }

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.Clear(SKColor.Parse("00A2D9"));
        canvas.DrawPicture(start);
        var way = Ease(Math.Clamp(time / Down, 0, 1));
        if (way < 1)
        {
            canvas.Save();
            canvas.Translate(320, 120 + 160 * way);
            canvas.DrawPicture(hero);
            canvas.Restore();
            return;
        }
        for (var i = 0; i < 3; i++)
        {
            var since = time - Down - 0.6f - i * 0.4f;
            if (since <= 0) continue;
            canvas.Save();
            canvas.Translate(180 + i * 140, 70 - 8 * MathF.Sin(since * 4));
            canvas.Scale(Pop(since));
            canvas.DrawPicture(coin);
            canvas.Restore();
        }
        Hop(canvas, hero, 320, 280, (time - Down) * 1.4f);
    }
}
