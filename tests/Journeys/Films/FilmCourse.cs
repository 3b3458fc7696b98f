using System.Numerics;
using Place = Journeys.Films.Film.Sighting;

namespace Journeys.Films;

/// <summary>Finds where a single element jumps, goes back or blinks.</summary>
internal static class FilmCourse
{
    /// <summary>In frames.</summary>
    private const int Blink = 8;

    public static IEnumerable<(string What, Place Place)> Look(Film film, List<Place> course)
    {
        var shown = course[0];
        for (var i = 1; i < course.Count; i++)
        {
            var (before, now) = (course[i - 1], course[i]);
            if (before.Opacity == 0)
            {
                if (Frames(before, now) <= Blink && i > 1 && MathF.Min(course[i - 2].Opacity, now.Opacity) > 0.3f && IsSeen(film, before))
                    yield return (FilmLook.Blinked, before);
                shown = now;
            }
            else if (now.Opacity == 0)
            {
                if (Frames(shown, now) <= Blink && before.Opacity > 0.3f && IsSeen(film, shown)) yield return (FilmLook.Blinked, shown);
            }
            else
            {
                var (last, step, next) = (Step(i - 1, now), Step(i, now), Step(i + 1, now));
                var length = step.Length();
                if (length > 3 && length > 3 * MathF.Max(last.Length(), next.Length()) + 2 && IsSeen(film, now))
                    yield return (FilmLook.Jumped, now);
                else if (MathF.Min(length, next.Length()) > 1.5f && Vector2.Dot(step, next) < -0.5f * length * next.Length()
                    && IsSeen(film, now))
                    yield return (FilmLook.WentBack, now);
            }
        }

        int Frames(Place from, Place to) => film.Shots[to.Shot].Frame - film.Shots[from.Shot].Frame;

        // Nothing if the element stands still in the shot before or after the one at hand.
        Vector2 Step(int change, Place now) =>
            change < 1 || change >= course.Count || Math.Abs(course[change].Shot - now.Shot) > 1
                || course[change].Opacity == 0 || course[change - 1].Opacity == 0
                ? default
                : course[change].Middle - course[change - 1].Middle;
    }

    /// <summary>Whether the picture changes where the element is: otherwise it lies behind others.</summary>
    private static bool IsSeen(Film film, Place place)
    {
        if (place.Shot == 0) return false;
        var (before, now) = (film.Shots[place.Shot - 1].Cells, film.Shots[place.Shot].Cells);
        var rows = now.Length / Film.Columns;
        var (low, high) = ((place.Middle - place.Size / 2) / Film.Cell, (place.Middle + place.Size / 2) / Film.Cell);
        var (all, changed) = (0, 0);
        for (var y = Math.Max((int)low.Y, 0); y < Math.Min(high.Y, rows); y++)
            for (var x = Math.Max((int)low.X, 0); x < Math.Min(high.X, Film.Columns); x++)
            {
                var cell = (rows - 1 - y) * Film.Columns + x;
                all++;
                if (FilmLook.Difference(before[cell], now[cell]) > 10) changed++;
            }
        return changed > all / 4;
    }
}
