using System.Numerics;
using System.Text;

namespace Sets.Pictures;

/// <summary>Draws bricks as a flat picture: only what is visible, and with few paths, so that the file stays small.</summary>
internal static class ModelPicture
{
    /// <summary>The width of a stud in pixels below which knobs are left out, as they would only blur the colours.</summary>
    private const float SmallestStud = 6;

    /// <summary>The width from which on the corners of round bricks would be seen.</summary>
    private const int Large = 1000;

    /// <param name="shownWidth">The width in pixels at which the picture will be shown; details that would be too small are left
    /// out.</param>
    public static Drawing Draw(IEnumerable<Piece> pieces, int shownWidth)
    {
        var sides = shownWidth < Large ? 16 : 48;
        var solids = pieces.SelectMany(piece => BrickSolids.Of(piece, sides)).ToList();
        var places = solids.SelectMany(solid => solid.Marks).SelectMany(mark => mark.Outline).Select(at => at.X).ToList();
        if (shownWidth * Paper.Unit / (places.Max() - places.Min()) < SmallestStud) solids.RemoveAll(solid => solid.Knob is not null);
        var marks = Seen([.. Sorted(solids).SelectMany(solid => solid.Marks)], shownWidth);
        var all = marks.SelectMany(mark => mark.Outline).ToList();
        var low = all.Aggregate(Vector2.Min);
        return new(low, all.Aggregate(Vector2.Max) - low, Write(marks));
    }

    /// <summary>Writes marks as paths. Marks of one colour are combined where no other mark lies between them.</summary>
    private static string Write(List<Mark> marks)
    {
        var groups = new List<(string Colour, StringBuilder Path, List<(Vector2 Low, Vector2 High)> Places)>();
        foreach (var mark in marks)
        {
            var place = (Low: mark.Outline.Aggregate(Vector2.Min), High: mark.Outline.Aggregate(Vector2.Max));
            var at = -1;
            for (var i = groups.Count - 1; i >= 0 && at < 0; i--)
            {
                if (mark.Inset is null && groups[i].Colour == mark.Colour) at = i;
                else if (groups[i].Places.Exists(other =>
                    Vector2.Min(other.High, place.High) - Vector2.Max(other.Low, place.Low) is { X: > 0, Y: > 0 })) break;
            }
            if (at < 0)
            {
                at = groups.Count;
                groups.Add((mark.Colour, new(), []));
            }
            groups[at].Path.Append(mark.Inset ?? mark.Path);
            groups[at].Places.Add(place);
        }
        return string.Join('\n', groups.Select(group => group.Colour.Length == 0 ? group.Path.ToString()
            : $"""<path fill="#{group.Colour}" stroke="#{Paper.Mix(group.Colour, 0, 0.07f)}" d="{group.Path}"/>"""));
    }

    private static IEnumerable<Solid> Sorted(List<Solid> solids)
    {
        solids.RemoveAll(solid => solid.Marks.Count == 0
            || solid.Knob is { } knob && solids.Exists(other => other != solid && other.Holds(knob)));
        var behind = solids.ToDictionary(solid => solid, solid => new List<Solid>());
        for (var i = 0; i < solids.Count; i++)
            for (var j = i + 1; j < solids.Count; j++)
            {
                if (solids[i].IsBehind(solids[j])) behind[solids[j]].Add(solids[i]);
                else if (solids[j].IsBehind(solids[i])) behind[solids[i]].Add(solids[j]);
            }
        var done = new HashSet<Solid>();
        var order = new List<Solid>();
        foreach (var solid in solids.OrderBy(solid => solid.Depth)) Draw(solid);
        return order;

        void Draw(Solid solid)
        {
            if (!done.Add(solid)) return;
            foreach (var other in behind[solid]) Draw(other);
            order.Add(solid);
        }
    }

    /// <summary>Draws all marks on a fine grid, and returns those that remain visible.</summary>
    private static List<Mark> Seen(List<Mark> marks, float shownWidth)
    {
        const float fine = 1.5f;
        var all = marks.SelectMany(mark => mark.Outline).ToList();
        var (low, high) = (all.Aggregate(Vector2.Min), all.Aggregate(Vector2.Max));
        var (width, height) = ((int)((high.X - low.X) * fine) + 2, (int)((high.Y - low.Y) * fine) + 2);
        var owners = new int[width * height];
        var areas = new int[marks.Count + 1];
        for (var i = 0; i < marks.Count; i++)
        {
            var outline = marks[i].Outline.Select(at => (at - low) * fine).ToArray();
            for (var y = (int)outline.Min(at => at.Y); y <= outline.Max(at => at.Y); y++)
            {
                var crossings = Crossings(outline, y + 0.5f);
                for (var j = 0; j + 1 < crossings.Count; j += 2)
                    for (var x = (int)MathF.Ceiling(crossings[j] - 0.5f); x + 0.5f <= crossings[j + 1]; x++) owners[y * width + x] = i + 1;
            }
        }
        foreach (var owner in owners) areas[owner]++;
        var speck = MathF.Max(3, MathF.Pow(width / shownWidth, 2));
        return [.. marks.Where((_, i) => areas[i + 1] > speck)];

        static List<float> Crossings(Vector2[] outline, float y)
        {
            var found = new List<float>();
            for (var i = 0; i < outline.Length; i++)
            {
                var (a, b) = (outline[i], outline[(i + 1) % outline.Length]);
                if (a.Y <= y != b.Y <= y) found.Add(a.X + (y - a.Y) / (b.Y - a.Y) * (b.X - a.X));
            }
            found.Sort();
            return found;
        }
    }
}
