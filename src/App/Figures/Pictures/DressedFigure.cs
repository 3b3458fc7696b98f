using System.Globalization;
using System.Xml.Linq;
using App.Toys;
using Engine.Content;
using Engine.Pictures;

namespace App.Figures.Pictures;

/// <summary>
/// Combines the drawings of a figure and its costume. Costumes are drawn once, for Pelto: clothes on the body are clipped to each figure's
/// shape, hats are moved to its head, and parts on the back are moved closer to slim figures.
/// </summary>
internal static class DressedFigure
{
    private const float Middle = 256, Ground = 456;

    private static readonly Build pelto = new("pelto", BrimY: 160, BrimWidth: 172, Girth: 1);

    private readonly record struct Build(string Name, float BrimY, float BrimWidth, float Girth);

    /// <param name="clothes">The costume's name; null for the undressed figure.</param>
    public static Sprite? Draw(FigureType figure, string? clothes)
    {
        var build = figure switch
        {
            FigureType.Varno => new("varno", BrimY: 132, BrimWidth: 148, Girth: 0.76f),
            FigureType.Lirra => new("lirra", BrimY: 136, BrimWidth: 144, Girth: 1),
            _ => pelto,
        };
        if (clothes is null) return Packaged.Load<Sprite>($"figures/{build.Name}");
        var (drawing, outfit) = (Read($"figures/{build.Name}"), Read($"figures/outfits/{clothes}"));
        if (drawing is null || outfit is null) return null;

        Put("back", "costume-back", Moved(Ground, Ground, build.Girth));
        Put("loose", "costume");
        Put("clothes", "costume", new("clip-path", $"url(#{build.Name}-shape)"));
        // her wings stay in front of the costume
        if (figure == FigureType.Lirra)
            Group(drawing, "costume")?.Add(drawing.Descendants().First(part => (string?)part.Attribute("id") == "ornament"));
        Put("hat", "costume", Moved(pelto.BrimY, build.BrimY, build.BrimWidth / pelto.BrimWidth));
        return Sprite.FromSvg(drawing.ToString(SaveOptions.DisableFormatting));

        void Put(string part, string place, XAttribute? how = null)
        {
            if (Group(outfit, part) is { } worn) Group(drawing, place)?.Add(new XElement(worn.Name, how, worn.Elements()));
        }
    }

    private static XAttribute Moved(float from, float to, float size) =>
        new("transform", string.Create(CultureInfo.InvariantCulture,
            $"translate({Middle} {to}) scale({size}) translate({-Middle} {-from})"));

    /// <summary>Returns a copy, which can be changed.</summary>
    private static XElement? Read(string name) => Packaged.Load<XElement>(name) is { } drawing ? new(drawing) : null;

    private static XElement? Group(XElement drawing, string id) =>
        drawing.Elements().FirstOrDefault(group => (string?)group.Attribute("id") == id);
}
