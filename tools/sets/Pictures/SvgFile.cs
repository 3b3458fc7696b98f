using System.Numerics;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Sets.Pictures;

/// <summary>Drawings of other files, to be put into one.</summary>
internal static partial class SvgFile
{
    /// <summary>Where the program's content lies.</summary>
    public static string Content { get; set; } = "";

    /// <summary>A drawing with its upper left corner there; the ways say where one unit to the right and one down lead.</summary>
    public static string Placed(string name, Vector2 corner, Vector2 right, Vector2 down)
    {
        static string Text(float value) => value.ToString("0.####", System.Globalization.CultureInfo.InvariantCulture);
        return $"<g transform=\"matrix({Text(right.X)} {Text(right.Y)} {Text(down.X)} {Text(down.Y)} {Text(corner.X)} {Text(corner.Y)})\">{Inner(name)}</g>\n";
    }

    /// <summary>One group of the outermost ones.</summary>
    public static string Group(string name, string id) =>
        XElement.Parse($"<svg xmlns=\"\">{Inner(name)}</svg>").Elements().FirstOrDefault(group => (string?)group.Attribute("id") == id)?.ToString() ?? "";

    /// <summary>What stands between the file's outermost tags.</summary>
    public static string Inner(string name)
    {
        var file = Directory.EnumerateFiles(Content, name + ".svg", SearchOption.AllDirectories).First();
        return Frame().Replace(File.ReadAllText(file), "").Trim();
    }

    public static void WritePicture(string file, int width, int height, string drawing)
    {
        using var svg = new SKSvg();
        using var bitmap = new SKBitmap(width, height);
        using (var canvas = new SKCanvas(bitmap)) canvas.DrawPicture(svg.FromSvg(drawing));
        using var packed = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, packed.ToArray());
    }

    [GeneratedRegex(@"<svg[^>]*>|</svg>|<title>.*?</title>")]
    private static partial Regex Frame();
}
