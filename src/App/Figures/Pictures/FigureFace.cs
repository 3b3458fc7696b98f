using System.Globalization;
using System.Xml.Linq;
using App.Toys;
using Engine.Content;
using Engine.Pictures;

namespace App.Figures.Pictures;

internal enum FigureMood { Friendly, Happy, Laughing, Sad }

/// <summary>Draws a figure's face for a mood: eyes and mouth change their shape, not their place.</summary>
internal static class FigureFace
{
    private const string Ink = "#00273F";
    private static readonly XNamespace svg = "http://www.w3.org/2000/svg";

    public static Sprite? Draw(FigureType figure, FigureMood mood)
    {
        if (Packaged.Load<XElement>($"figures/{figure.ToString().ToLowerInvariant()}") is not { } packaged) return null;
        var drawing = new XElement(packaged);
        var face = drawing.Elements().First(group => (string?)group.Attribute("id") == "face");
        if (mood == FigureMood.Happy) CloseEyes(face);
        if (mood is FigureMood.Laughing or FigureMood.Sad) ChangeMouth(face, mood);
        return Sprite.FromSvg(drawing.ToString(SaveOptions.DisableFormatting));
    }

    private static void CloseEyes(XElement face)
    {
        foreach (var eye in face.Elements(svg + "ellipse").Where(static eye => (string?)eye.Attribute("fill") == Ink).ToList())
        {
            var (x, y) = ((float)eye.Attribute("cx")!, (float)eye.Attribute("cy")!);
            eye.ReplaceWith(Line($"M{x - 16} {y + 6} Q{x} {y - 18} {x + 16} {y + 6}"));
        }
        face.Elements(svg + "circle").Remove(); // the highlights in the eyes
    }

    /// <summary>The mouth is a line from one corner to the other.</summary>
    private static void ChangeMouth(XElement face, FigureMood mood)
    {
        var mouth = face.Elements(svg + "path").Last();
        var numbers = ((string)mouth.Attribute("d")!).Split([' ', 'M', 'Q'], StringSplitOptions.RemoveEmptyEntries);
        var (left, y) = (float.Parse(numbers[0], CultureInfo.InvariantCulture), float.Parse(numbers[1], CultureInfo.InvariantCulture));
        var (middle, right) = (left + 24, left + 48);
        if (mood == FigureMood.Sad)
        {
            mouth.ReplaceWith(Line($"M{left} {y + 14} Q{middle} {y - 10} {right} {y + 14}"));
            return;
        }
        mouth.ReplaceWith(
            new XElement(svg + "path", new XAttribute("fill", Ink), new XAttribute("stroke", Ink), new XAttribute("stroke-width", 6),
                new XAttribute("stroke-linejoin", "round"),
                new XAttribute("d",
                    $"M{left - 2} {y - 2} Q{middle} {y + 6} {right + 2} {y - 2} "
                    + $"Q{middle + 20} {y + 30} {middle} {y + 30} Q{middle - 20} {y + 30} {left - 2} {y - 2} Z")),
            new XElement(svg + "path", new XAttribute("fill", "#EA3021"),
                new XAttribute("d",
                    $"M{middle - 12} {y + 24} Q{middle} {y + 12} {middle + 12} {y + 24} Q{middle} {y + 31} {middle - 12} {y + 24} Z")));
    }

    private static XElement Line(string path) => new(svg + "path", new XAttribute("d", path), new XAttribute("fill", "none"),
        new XAttribute("stroke", Ink), new XAttribute("stroke-width", 8), new XAttribute("stroke-linecap", "round"));
}
