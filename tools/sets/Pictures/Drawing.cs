using System.Globalization;
using System.Numerics;

namespace Sets.Pictures;

/// <summary>A drawing and its extent.</summary>
internal sealed record Drawing(Vector2 Low, Vector2 Size, string Text)
{
    /// <summary>The drawing fitted into a rectangle: centred, and standing on the lower edge.</summary>
    public string Within(Vector2 corner, Vector2 room)
    {
        var scale = MathF.Min(room.X / Size.X, room.Y / Size.Y);
        var at = corner + new Vector2((room.X - Size.X * scale) / 2, room.Y - Size.Y * scale) - Low * scale;
        return string.Create(CultureInfo.InvariantCulture,
            $"<g transform=\"translate({at.X:0.#} {at.Y:0.#}) scale({scale:0.####})\" stroke-linejoin=\"round\">\n{Text}\n</g>\n");
    }

    // The area of its file that each figure covers.
    private static readonly Dictionary<string, (Vector2 Low, Vector2 Size)> figures = new()
    {
        ["pelto"] = (new(48, 81), new(416, 401)), ["varno"] = (new(104, 23), new(304, 459)), ["lirra"] = (new(15, 44), new(482, 438)),
    };

    /// <summary>A figure in its outfit, if one is given.</summary>
    public static Drawing Figure(string name, string? clothes = null)
    {
        var figure = SvgFile.Inner(name);
        if (clothes is null) return new(figures[name].Low, figures[name].Size, figure);
        var worn = $"<g clip-path=\"url(#{name}-shape)\">{SvgFile.Group(clothes, "clothes")}</g>{SvgFile.Group(clothes, "hat")}";
        return new(new(30, 46), new(452, 440),
            figure.Replace("<g id=\"costume-back\"></g>", SvgFile.Group(clothes, "back")).Replace("<g id=\"costume\"></g>", worn));
    }
}
