using System.Numerics;
using System.Text.Json;

namespace Sets.Pictures;

/// <summary>Draws the pictures of a set from its bricks and its biome: the model, the box and the exercises.</summary>
/// <param name="draw">Draws the model for a picture of the given width; null for a tutorial.</param>
/// <param name="drawPath">Draws the model that an instruction builds.</param>
/// <param name="drawPlan">Draws the stages of a sub-build with the given name; empty if there is none.</param>
internal sealed class SetPictures(SetFolder folder, Func<int, Drawing>? draw, Func<string, Drawing> drawPath,
    Func<string, IReadOnlyList<Drawing>> drawPlan)
{
    /// <summary>The size of a stud on the home field.</summary>
    private const float FieldScale = 20 / Paper.Unit;

    private static readonly Vector2 icon = new(198, 162), idea = new(1040, 585), opening = new(960, 540);
    private static readonly string[] figures = ["pelto", "varno", "lirra"];

    /// <summary>The figure that an exercise shows: another one for each exercise, but always its own for a starter course.</summary>
    public static string FigureOf(SetFolder folder, int exercise) => figures[IndexOf(folder, exercise)];

    private static int IndexOf(SetFolder folder, int exercise) => folder.Figure ?? (exercise + folder.Number[^1]) % figures.Length;

    private readonly Drawing? small = draw?.Invoke(200);

    public void Write()
    {
        if (draw is not null && small is not null)
        {
            var model = draw(350);
            var margin = model.Size * 0.04f;
            var size = model.Size + 2 * margin;
            folder.Write($"{folder.Identifier}_Model.svg", Svg(size * FieldScale, size, model.Within(margin, model.Size)));
            folder.Write($"{folder.Identifier}_Box.svg",
                BoxPicture.Draw(folder.Biome, small, folder.Figure is { } figure ? Drawing.Figure(figures[figure]) : null));
        }
        foreach (var (i, exercise) in folder.Exercises.Index())
            if (exercise.TryGetProperty("iconAddress", out var name)) WriteExercise(name.GetString()!, exercise, IndexOf(folder, i));
    }

    /// <summary>
    /// Writes the picture with which a story begins. Phones cut a strip off its top and its bottom, and show a headline below the upper
    /// one: the model and the figure stand between them.
    /// </summary>
    public void WriteOpening(string name) => folder.Write(name, SvgFile.Picture((int)opening.X, (int)opening.Y,
        Scene(opening, draw?.Invoke(600), IndexOf(folder, 0), top: 0.2f, height: 0.76f)));

    private void WriteExercise(string name, JsonElement exercise, int figure)
    {
        var type = exercise.GetProperty("exerciseType").GetString();
        if (type == "BuildingInstruction")
        {
            var path = exercise.GetProperty("zorvAddress").GetString()!.Split(';')[2];
            folder.Write(name + ".svg", Svg(icon, icon,
                $"<rect width=\"198\" height=\"162\" fill=\"#E3F2FB\"/>\n" +
                    $"{drawPath(path).Within(new(24, 12), icon - new Vector2(48, 24))}"));
            return;
        }
        if (type == "Blueprint")
        {
            var plan = drawPlan(name.Split('_')[^1]);
            folder.Write(name + "_idea.svg", plan.Count > 0 ? Plan(idea, plan) : Scene(idea, draw?.Invoke(600), figure));
            if (plan.Count > 0)
            {
                folder.Write(name + ".svg", Plan(icon, [plan[^1]]));
                return;
            }
        }
        folder.Write(name + ".svg", Scene(icon, small, figure));
    }

    /// <summary>Draws each stage on a sheet of squared paper.</summary>
    private static string Plan(Vector2 size, IReadOnlyList<Drawing> stages)
    {
        var step = size.Y / 15;
        var lines = string.Concat(Enumerable.Range(1, 14).Select(i => $"M0 {Paper.Number(i * step)}h{Paper.Number(size.X)}"))
            + string.Concat(Enumerable.Range(1, (int)(size.X / step)).Select(i => $"M{Paper.Number(i * step)} 0v{Paper.Number(size.Y)}"));
        var text = $"<path fill=\"#5B9BCB\" d=\"M0 0h{Paper.Number(size.X)}v{Paper.Number(size.Y)}H0z\"/>\n" +
            $"<path fill=\"none\" stroke=\"#7FB2D3\" stroke-width=\"{Paper.Number(size.Y / 290)}\" d=\"{lines}\"/>\n";
        var room = new Vector2(size.X / stages.Count, size.Y);
        var sheet = new Vector2(MathF.Min(room.X * 0.86f, size.Y * 0.8f), size.Y * (stages.Count > 1 ? 0.6f : 0.8f));
        for (var i = 0; i < stages.Count; i++)
        {
            var corner = new Vector2(room.X * i, 0) + (room - sheet) / 2;
            text += $"<rect x=\"{Paper.Number(corner.X)}\" y=\"{Paper.Number(corner.Y)}\" " +
                $"width=\"{Paper.Number(sheet.X)}\" height=\"{Paper.Number(sheet.Y)}\" " +
                $"rx=\"{Paper.Number(size.Y / 24)}\" fill=\"#E3F2FB\"/>\n" +
                stages[i].Within(corner + sheet * 0.12f, sheet * 0.76f);
        }
        return Svg(size, size, text);
    }

    /// <summary>
    /// Draws the model in its biome with a figure in front of it; without a model, two figures. They stand in a part of the picture's
    /// height.
    /// </summary>
    private string Scene(Vector2 size, Drawing? model, int figure, float top = 0, float height = 1)
    {
        var unit = MathF.Max(size.X / 160, size.Y / 120);
        var one = model ?? Drawing.Figure(figures[(figure + 1) % figures.Length]);
        var other = folder.Type == "Costume" ? null : Drawing.Figure(figures[figure]);
        var (corner, stage) = (new Vector2(0, size.Y * top), size with { Y = size.Y * height });
        var room = stage * new Vector2(other is null ? 0.92f : 0.58f, model is null ? 0.62f : 0.84f);
        return Svg(size, size,
            SvgFile.Placed($"Scenery-{folder.Biome}", new((size.X - 160 * unit) / 2, size.Y - 120 * unit), new(unit, 0), new(0, unit)) +
                one.Within(corner + new Vector2(stage.X * 0.04f, stage.Y * 0.94f - room.Y), room) +
                other?.Within(corner + stage * new Vector2(0.6f, 0.4f), stage * new Vector2(0.36f, 0.56f)));
    }

    private static string Svg(Vector2 shown, Vector2 size, string drawing) =>
        $"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{Paper.Number(shown.X)}\" height=\"{Paper.Number(shown.Y)}\" " +
            $"viewBox=\"0 0 {Paper.Number(size.X)} {Paper.Number(size.Y)}\">\n{drawing}</svg>\n";
}
