using SkiaSharp;

namespace Sets.Pictures;

/// <summary>
/// A figure sneaks past a guard who sleeps and wakes, or behind bushes out of which somebody looks: meanwhile it stands still, or ducks.
/// </summary>
internal sealed class HidingVideo : Film
{
    private const float Length = 8, Looks = 2.6f, LooksAway = 5, Turn = 0.25f;

    /// <summary>Whole ones: the figure stands on the ground when it has to keep still.</summary>
    private const int HopsBefore = 5;

    private readonly bool isGuard;
    private readonly SKColor ground;
    private readonly SKPicture behind, asleep, looking, front, hero, coin;

    public HidingVideo(bool isGuard) : base(Length)
    {
        this.isGuard = isGuard;
        ground = SKColor.Parse(isGuard ? "5A36AE" : "8FCF9E");
        behind = Picture(isGuard ? Strip("gnarlok-sky", -20, 400) : Strip("vumble-trees", 150, 210));
        front = Picture(isGuard ? Strip("gnarlok-ground", 300, 60) : Strip("vumble-bushes", 250, 110));
        var guard = SvgFile.Inner("gnarlok-body");
        asleep = Picture(Moved(guard + SvgFile.Inner("gnarlok-asleep"), 1.3f));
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
        var up = Ease(Math.Clamp(MathF.Min(time - Looks, LooksAway - time) / Turn, 0, 1));
        canvas.Translate(330, !isGuard ? float.Lerp(480, 260, up)
            : 312 - (isSeen ? 18 * MathF.Max(0, MathF.Sin((time - Looks) * 8)) * MathF.Max(0, 1 - (time - Looks)) : 0));
        canvas.DrawPicture(isGuard && !isSeen ? asleep : looking);
        canvas.Restore();
        var walked = time < Looks ? time : time < LooksAway ? Looks : time - (LooksAway - Looks);
        if (isGuard) canvas.DrawPicture(front);
        Hop(canvas, hero, 60 + walked * 95, isGuard ? 346 : float.Lerp(318, 404, up), walked * HopsBefore / Looks);
        if (!isGuard) canvas.DrawPicture(front);
        var since = time - LooksAway - 0.3f;
        if (since <= 0) return;
        canvas.Translate(60 + walked * 95, (isGuard ? 160 : 130) - 8 * MathF.Sin(since * 4));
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
    private const float Stay = 2, Change = 0.3f, Found = 6.6f;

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
        DrawCountry(place);
        var walked = time - place * Stay;
        if (place < countries.Length - 1 && walked > Stay - Change)
            Fade(canvas, (walked - Stay + Change) / Change, () => DrawCountry(place + 1));
        if (place == countries.Length - 1)
            Hop(canvas, hero, Math.Min(-90 + walked * 165, 240), 346, Math.Min(walked, Stay) * 2 + Math.Max(0, time - Found) * 1.6f);
        else Hop(canvas, hero, -90 + walked * 415, 346, walked * 3);

        void DrawCountry(int number)
        {
            canvas.Clear(SKColor.Parse("DDF3FC"));
            canvas.DrawPicture(countries[number]);
            if (number < countries.Length - 1) return;
            canvas.Save();
            canvas.Translate(440, 330);
            if (time < Found) canvas.RotateDegrees(4 * MathF.Sin((time - Found) * 24));
            else canvas.Scale(1 + 0.2f * MathF.Sin(MathF.Min((time - Found) * 3, 1) * MathF.PI));
            canvas.DrawPicture(time < Found ? closed : open);
            canvas.Restore();
        }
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
        hero = Figure("pelto", 145);
        coin = Picture(SvgFile.Placed("coin", new(-32, -32), new(1, 0), new(0, 1)));
    }

    protected override void Draw(SKCanvas canvas, float time)
    {
        canvas.Clear(SKColor.Parse("00A2D9"));
        canvas.DrawPicture(start);
        if (time < Down)
        {
            Put(canvas, hero, 320, 280, 160 * (1 - Ease(time / Down)));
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
