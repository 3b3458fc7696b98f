using SkiaSharp;

namespace Sets.Pictures;

/// <summary>
/// A film of a set: its bricks come one after the other, then a figure hops in and finds a coin. With a starter course,
/// the figure hops along it.
/// </summary>
internal sealed class TrainingVideo : Film
{
    private const int Stages = 18;
    private const float Built = 3.6f, End = 6.5f;

    private readonly bool isCourse;
    private readonly SKPicture scenery, hero, coin;
    private readonly SKPicture[] stages;

    public TrainingVideo(SetFolder folder, BuildingSet set, string figure) : base(End)
    {
        isCourse = folder.Figure is not null;
        scenery = Picture(SvgFile.Placed($"Scenery-{folder.Biome}", new(0, Height - 480), new(4, 0), new(0, 4)));
        var whole = ModelPicture.Draw(set.Shown, 360 * Fineness);
        stages = [.. Enumerable.Range(isCourse ? Stages : 1, isCourse ? 1 : Stages).Select(stage =>
            Picture((whole with { Text = ModelPicture.Draw(set.Shown.Take(set.Shown.Count * stage / Stages), 360 * Fineness).Text })
                .Within(new(60, 20), new(360, 316))))];
        hero = Figure(figure, 150);
        coin = Picture(SvgFile.Placed("coin", new(-32, -32), new(1, 0), new(0, 1)));
    }

    protected override void Draw(SKCanvas canvas, float time)
    {
        var closer = 1 + 0.06f * Ease(time / End);
        canvas.Scale(closer, closer, Width / 2f, Height * 0.7f);
        canvas.DrawPicture(scenery);
        ShrinkToSafeArea(canvas);
        var built = MathF.Min(time / Built * stages.Length, stages.Length - 1);
        canvas.DrawPicture(stages[(int)built]);
        if (built < stages.Length - 1) Fade(canvas, built % 1, () => canvas.DrawPicture(stages[(int)built + 1]));
        // The figure hops in from the side, then on the spot for joy.
        var (from, begins, lasts, hops) = isCourse ? (-90f, 0.4f, 4.2f, 8) : (Width + 100f, Built, 1.2f, 3);
        if (time >= begins)
        {
            var way = Math.Clamp((time - begins) / lasts, 0, 1);
            Hop(canvas, hero, float.Lerp(from, 520, way), Height - 18, way < 1 ? way * hops : (time - begins - lasts) * 1.6f);
        }
        var since = time - Built - 1.2f;
        if (since <= 0) return;
        canvas.Translate(520, 112 - 10 * MathF.Sin(since * 4));
        canvas.Scale(Pop(since));
        canvas.DrawPicture(coin);
    }
}
