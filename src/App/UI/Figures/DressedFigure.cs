using System.Globalization;
using System.Text;
using System.Xml.Linq;
using App.Figures;
using Engine.Content;
using Engine.Pictures;

namespace App.UI.Figures;

/// <summary>
/// Puts a figure's drawing and its clothes together. Clothes are drawn once, for Pelto: those on the body are cut to each
/// figure's shape, hats are moved to its head, and what hangs on its back comes closer to a slim one.
/// </summary>
internal static class DressedFigure
{
    private const float Middle = 256, Ground = 456;

    private static readonly Build pelto = new("pelto", BrimY: 160, BrimWidth: 172, Girth: 1);

    private readonly record struct Build(string Name, float BrimY, float BrimWidth, float Girth);

    /// <param name="clothes">None for the bare figure.</param>
    public static Sprite? Draw(FigureType figure, string? clothes)
    {
        var build = figure switch
        {
            FigureType.Varno => new("varno", BrimY: 132, BrimWidth: 148, Girth: 0.76f),
            FigureType.Lirra => new("lirra", BrimY: 136, BrimWidth: 144, Girth: 1),
            _ => pelto,
        };
        if (clothes is null) return Packaged.Load<Sprite>($"figures/{build.Name}");
        if (Read($"figures/{build.Name}") is not { } drawing || Read($"figures/outfits/{clothes}") is not { } outfit) return null;

        Put("back", "costume-back", Moved(Ground, Ground, build.Girth));
        Put("loose", "costume");
        Put("clothes", "costume", new("clip-path", $"url(#{build.Name}-shape)"));
        if (figure == FigureType.Lirra) Group(drawing, "costume")?.Add(drawing.Descendants().First(part => (string?)part.Attribute("id") == "ornament")); // her wings stay free
        Put("hat", "costume", Moved(pelto.BrimY, build.BrimY, build.BrimWidth / pelto.BrimWidth));
        return Sprite.FromSvg(drawing.ToString(SaveOptions.DisableFormatting));

        void Put(string part, string place, XAttribute? how = null)
        {
            if (Group(outfit, part) is { } worn) Group(drawing, place)?.Add(new XElement(worn.Name, how, worn.Elements()));
        }
    }

    private static XAttribute Moved(float from, float to, float size) =>
        new("transform", string.Create(CultureInfo.InvariantCulture, $"translate({Middle} {to}) scale({size}) translate({-Middle} {-from})"));

    private static XElement? Read(string name) =>
        Packaged.Load<byte[]>(name) is { } bytes ? XElement.Parse(Encoding.UTF8.GetString(bytes)) : null;

    private static XElement? Group(XElement drawing, string id) => drawing.Elements().FirstOrDefault(group => (string?)group.Attribute("id") == id);
}
