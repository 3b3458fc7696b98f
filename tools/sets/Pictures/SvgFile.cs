using System.Globalization;
using System.Numerics;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using SkiaSharp;
using Svg.Skia;

namespace Sets.Pictures;

/// <summary>Reads drawings from SVG files, to be combined into one.</summary>
internal static partial class SvgFile
{
    /// <summary>The folder with the program's content.</summary>
    public static string Content { get; set; } = "";

    /// <summary>
    /// A drawing with its upper left corner at <paramref name="corner"/>; the vectors are its units to the right and down.
    /// </summary>
    public static string Placed(string name, Vector2 corner, Vector2 right, Vector2 down)
    {
        static string Text(float value) => value.ToString("0.####", CultureInfo.InvariantCulture);
        return $"<g transform=\"matrix({Text(right.X)} {Text(right.Y)} {Text(down.X)} {Text(down.Y)} " +
            $"{Text(corner.X)} {Text(corner.Y)})\">" +
            $"{Inner(name)}</g>\n";
    }

    /// <summary>A top-level group of the file.</summary>
    public static string Group(string name, string id) =>
        XElement.Parse($"<svg xmlns=\"\">{Inner(name)}</svg>").Elements().FirstOrDefault(group => (string?)group.Attribute("id") == id)
            ?.ToString() ?? "";

    /// <summary>The contents of the file's root element.</summary>
    public static string Inner(string name) => Frame().Replace(Text(name), "").Trim();

    private static string Text(string name) =>
        File.ReadAllText(Directory.EnumerateFiles(Content, name + ".svg", SearchOption.AllDirectories).First());

    /// <summary>The width and height that the file states.</summary>
    public static Vector2 SizeOf(string name)
    {
        var size = ViewBox().Match(Text(name)).Groups;
        return new(float.Parse(size[1].Value, CultureInfo.InvariantCulture), float.Parse(size[2].Value, CultureInfo.InvariantCulture));
    }

    public static byte[] Picture(string name, int width)
    {
        var size = SizeOf(name);
        return Picture(width, (int)(width * size.Y / size.X), Text(name), width / size.X);
    }

    public static byte[] Picture(int width, int height, string drawing, float scale = 1)
    {
        using var svg = new SKSvg();
        using var bitmap = new SKBitmap(width, height);
        using (var canvas = new SKCanvas(bitmap))
        {
            canvas.Scale(scale);
            canvas.DrawPicture(svg.FromSvg(drawing));
        }
        using var packed = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return packed.ToArray();
    }

    [GeneratedRegex("viewBox=\"0 0 ([0-9.]+) ([0-9.]+)\"")]
    private static partial Regex ViewBox();

    [GeneratedRegex(@"<svg[^>]*>|</svg>|<title>.*?</title>")]
    private static partial Regex Frame();
}
