using SkiaSharp;

namespace Sets.Pictures;

/// <summary>
/// The film before the step that plants flowers: they open one after the other beside what is built already, a butterfly comes, and a
/// figure hops in. Everything happens on the beat of its music.
/// </summary>
internal sealed class MeadowFilm : Film
{
    private const float End = 10;

    private readonly SKPicture scenery, model, wing, hero;
    private readonly (SKPicture Picture, SKPoint Foot, float Opens)[] flowers;
    private readonly (string, string)[] subtitles;

    public MeadowFilm(SetFolder folder, BuildingSet set, string figure) : base(End)
    {
        var steps = set.Instructions[0].Root.Steps;
        var film = steps.FindIndex(static step => step.HasFilm);
        var built = steps.Take(film).SelectMany(static step => step.AllPieces);
        var planted = steps.Skip(film).Select(static step => step.AllPieces).Where(static pieces => pieces.Any()).Take(2);
        scenery = Picture(SvgFile.Placed($"Scenery-{folder.Biome}", new(-32, Height - 492), new(4.4f, 0), new(0, 4.1f)));

        // The flowers are drawn in the model's own coordinates, so that each stands in its place.
        var drawn = ModelPicture.Draw(built, 360 * Fineness);
        var (corner, room) = (new System.Numerics.Vector2(70, 48), new System.Numerics.Vector2(360, 264));
        var scale = MathF.Min(room.X / drawn.Size.X, room.Y / drawn.Size.Y);
        var origin = corner + (room - drawn.Size * scale) / 2 - drawn.Low * scale;
        model = Picture(drawn.Within(corner, room));
        flowers = [.. planted.Select((pieces, i) =>
        {
            var flower = ModelPicture.Draw(pieces, 80 * Fineness);
            var foot = flower.Low + flower.Size with { X = flower.Size.X / 2 };
            var size = flower.Size * scale;
            return (Picture(flower.Within(new(-size.X / 2, -size.Y), size)), Point(origin + foot * scale), 3f + i);
        })];
        wing = Picture("<path d=\"M0 0C-4-16-26-20-24-6C-23 2-10 4 0 0C-10 4-18 10-13 15C-7 19 0 10 0 0z\" " +
            "fill=\"#FFD237\" stroke=\"#E08A1E\"/>");
        hero = Figure(figure, 140);

        subtitles = [.. folder.Texts().Select(texts => (texts.Language[..2], $"""
            WEBVTT

            00:00.400 --> 00:02.900
            {texts.Words["STORY/FILM_1"]}

            00:03.100 --> 00:06.400
            {texts.Words["STORY/FILM_2"]}

            00:06.800 --> 00:10.000
            {texts.Words["STORY/FILM_3"]}

            """))];

        static SKPoint Point(System.Numerics.Vector2 at) => new(at.X, at.Y);
    }

    protected override string Sound => "MeadowFilm";
    protected override bool Loops => false;
    protected override IReadOnlyList<(string Language, string Text)> Subtitles => subtitles;

    protected override void Draw(SKCanvas canvas, float time)
    {
        var closer = 1 + 0.05f * Ease(time / End);
        canvas.Scale(closer, closer, Width / 2f, Height * 0.6f);
        canvas.DrawPicture(scenery);
        canvas.DrawPicture(model);
        foreach (var (picture, foot, opens) in flowers)
        {
            if (time < opens) continue;
            canvas.Save();
            canvas.Translate(foot);
            canvas.Scale(Pop(time - opens));
            canvas.DrawPicture(picture);
            canvas.Restore();
        }
        if (time > 5) DrawButterfly(canvas, time - 5);
        if (time < 6) return;
        var way = Math.Clamp((time - 6) / 2, 0, 1);
        Hop(canvas, hero, float.Lerp(Width + 90, 520, way), Height - 46, way < 1 ? way * 4 : (time - 8) * 1.5f);
    }

    /// <summary>It comes from the upper left in loops, and rests on the last flower.</summary>
    private void DrawButterfly(SKCanvas canvas, float since)
    {
        var way = Ease(Math.Clamp(since / 3, 0, 1));
        var (flower, round) = (flowers[^1].Foot, (1 - way) * 34);
        canvas.Save();
        canvas.Translate(float.Lerp(-90, flower.X, way) + round * MathF.Sin(since * 4),
            float.Lerp(70, flower.Y - 34, way) + round * MathF.Cos(since * 4));
        canvas.RotateDegrees(12);
        var flap = 0.35f + 0.65f * MathF.Abs(MathF.Sin(since * (way < 1 ? 11 : 3)));
        foreach (var side in (float[])[1, -1])
        {
            canvas.Save();
            canvas.Scale(side * flap, 1);
            canvas.DrawPicture(wing);
            canvas.Restore();
        }
        using var body = new SKPaint { Color = SKColor.Parse("00273F"), IsAntialias = true };
        canvas.DrawRoundRect(-1.6f, -9, 3.2f, 20, 1.6f, 1.6f, body);
        canvas.Restore();
    }
}
