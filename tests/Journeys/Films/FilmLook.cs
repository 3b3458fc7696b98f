using Engine.Objects;
using SkiaSharp;

namespace Journeys.Films;

/// <summary>Something that a person would notice in a film, from one frame to another.</summary>
internal sealed record FilmRemark(string What, int From, int To, string Where)
{
    public override string ToString() => $"{What,-9} {From}-{To} {Where}";
}

/// <summary>Names what a person would notice between the frames of a film.</summary>
internal static class FilmLook
{
    public const string Black = "black", Empty = "empty", Flashed = "flashed", Cut = "cut", Jumped = "jumped", WentBack = "went back",
        Blinked = "blinked";

    /// <summary>In frames: what stays longer was meant to be seen.</summary>
    private const int Brief = 12;

    public static List<FilmRemark> At(Film film) =>
        [.. Spans(film, Black, IsBlack).Concat(Spans(film, Empty, IsEmpty)).Concat(Flashes(film)).Concat(Cuts(film)).Concat(Moves(film))
            .OrderBy(static remark => remark.From)];

    private static FilmRemark Remark(Film film, string what, int from, int to, string where = "") =>
        new(what, film.Shots[from].Frame, to + 1 < film.Shots.Count ? film.Shots[to + 1].Frame - 1 : film.Shots[to].Frame,
            $"{where} {film.Shots[from].Moment}".Trim());

    private static IEnumerable<FilmRemark> Spans(Film film, string what, Func<SKColor[], bool> isSo)
    {
        for (var i = 0; i < film.Shots.Count; i++)
        {
            var from = i;
            while (i < film.Shots.Count && isSo(film.Shots[i].Cells)) i++;
            if (i > from && !(IsFaint(from - 1, from) && IsFaint(i, i - 1))) yield return Remark(film, what, from, i - 1);
        }

        // Between the halves of a fade nobody misses a picture.
        bool IsFaint(int shot, int beside) => shot >= 0 && shot < film.Shots.Count
            && film.Shots[shot].Cells.Zip(film.Shots[beside].Cells, Difference).Average() < 25;
    }

    /// <summary>Nothing of the app is as black as the ground behind it.</summary>
    private static bool IsBlack(SKColor[] cells) =>
        cells.Count(static cell => cell is { Red: < 6, Green: < 6, Blue: < 6 }) > cells.Length * 0.06;

    private static bool IsEmpty(SKColor[] cells)
    {
        var middle = cells[cells.Length / 2 + Film.Columns / 2];
        return cells.Count(cell => Difference(cell, middle) < 4) > cells.Length * 0.97;
    }

    /// <summary>A part of the picture changes briefly, and is then as before, while the rest stands still.</summary>
    private static IEnumerable<FilmRemark> Flashes(Film film)
    {
        var shots = film.Shots;
        for (var i = 1; i < shots.Count; i++)
            for (var end = i + 1; end < shots.Count && shots[end].Frame - shots[i].Frame <= Brief; end++)
            {
                var (flashed, changed) = (0, 0);
                for (var cell = 0; cell < shots[i].Cells.Length; cell++)
                {
                    var (before, after) = (shots[i - 1].Cells[cell], shots[end].Cells[cell]);
                    if (Difference(before, after) > 8) changed++;
                    else if (Difference(before, shots[i].Cells[cell]) > 22 && Difference(after, shots[end - 1].Cells[cell]) > 22) flashed++;
                }
                if (flashed < shots[i].Cells.Length * 0.03 || changed > flashed * 0.7) continue;
                yield return Remark(film, Flashed, i, end - 1, $"{flashed * 100 / shots[i].Cells.Length}%");
                i = end;
                break;
            }
    }

    /// <summary>A large part of the picture changes within one frame, and stands still before and after.</summary>
    private static IEnumerable<FilmRemark> Cuts(Film film)
    {
        var shots = film.Shots;
        for (var i = 2; i + 1 < shots.Count; i++)
        {
            var cut = 0;
            for (var cell = 0; cell < shots[i].Cells.Length; cell++)
                if (Change(i, cell) > 26 && Change(i - 1, cell) < 4 && Change(i + 1, cell) < 4) cut++;
            if (cut > shots[i].Cells.Length * 0.05) yield return Remark(film, Cut, i, i, $"{cut * 100 / shots[i].Cells.Length}%");
        }

        int Change(int shot, int cell) => Difference(shots[shot].Cells[cell], shots[shot - 1].Cells[cell]);
    }

    /// <summary>What single elements do wrong, by moments: a page may have many that do the same.</summary>
    private static IEnumerable<FilmRemark> Moves(Film film) =>
        from course in film.Courses
        from seen in FilmCourse.Look(film, course.Value)
        group (seen.Place, Element: course.Key) by (seen.What, seen.Place.Shot) into all
        let largest = all.MaxBy(static one => one.Place.Size.X * one.Place.Size.Y)
        select Remark(film, all.Key.What, all.Key.Shot, all.Key.Shot,
            $"{PathOf(largest.Element.Object)}{(all.Count() > 1 ? $" and {all.Count() - 1} more" : "")}");

    private static string PathOf(SceneObject at) =>
        at.Parent is { Parent: { } } above ? $"{above.Parent.Name}/{above.Name}/{at.Name}" : at.Name;

    internal static int Difference(SKColor one, SKColor other) =>
        Math.Max(Math.Abs(one.Red - other.Red), Math.Max(Math.Abs(one.Green - other.Green), Math.Abs(one.Blue - other.Blue)));
}
