/*
 * Turns JSON lists of bricks into SVG pictures saved beside them. The top-level code checks the
 * requested names, then hands each chosen file to Photo.Draw, which reads the lines into Brick
 * records, fits the scene to the picture and paints it from back to front, so that nearer bricks
 * cover farther ones. Brick.IsBefore tells which of two bricks hides the other, and Photo.Order
 * turns this into a painting order. Draw's local functions share its StringBuilder, scale and
 * offsets.
 */
#:project ../src/Engine/Engine.csproj
#:package Newtonsoft.Json
#:property PublishAot=false
// Draws the photos of the posts that come with the program, from the bricks in their "post.json": dotnet run tools/posts.cs [NAME...]
//
// A post is a folder in content/community. Its "bricks" are lines "colour x y z width depth height [round] [smooth]": studs, and
// plates upwards. "room" names the colours behind it. The same bricks always make the same picture.

using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using Newtonsoft.Json.Linq;

// Numbers are parsed and formatted with the current culture below; a decimal comma would misread
// "0.5" and break the SVG coordinates.
CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
var home = Path.Combine(Path.GetDirectoryName(SourceFile())!, "..", "content", "community");
var files = Directory.GetFiles(home, "*.json", SearchOption.AllDirectories).Order(StringComparer.Ordinal).ToArray();
// Names are checked before the first picture is written, so a misspelt one changes no file.
// Without arguments nothing can fail here.
if (args.FirstOrDefault(word => !files.Any(file => IsCalled(file, word))) is { } unknown)
{
    Console.Error.WriteLine($"No post is called \"{unknown}\".");
    return 2;
}
foreach (var file in files)
{
    if (args.Length > 0 && !args.Any(word => IsCalled(file, word))) continue;
    var (folder, name) = (Path.GetDirectoryName(file)!, Path.GetFileNameWithoutExtension(file));
    var post = JObject.Parse(File.ReadAllText(file));
    File.WriteAllText(Path.Combine(folder, name == "post" ? "photo.svg" : name + ".svg"), Photo.Draw(post));
}
return 0;

// A word may name the folder or the file, so "post" matches every post.json.
static bool IsCalled(string file, string word) =>
    word == Path.GetFileName(Path.GetDirectoryName(file)) || word == Path.GetFileNameWithoutExtension(file);

static string SourceFile([CallerFilePath] string path = "") => path;

/// <summary>
/// Records compare by value, so two bricks with equal fields count as one in Photo.Order and are
/// drawn once.
/// </summary>
internal sealed record Brick(string Colour, double X, double Y, double Z, double Width, double Depth, double Height, bool IsRound,
    bool IsSmooth)
{
    public double EndX => X + Width;
    public double EndY => Y + Depth;
    public double Top => Z + Height;

    /// <summary>
    /// "red 0 0 0 2 4 3 smooth" gives 2 by 4 studs, 3 plates high. Fewer than six numbers after the
    /// colour throw.
    /// </summary>
    public static Brick Read(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        var at = words[1..7].Select(double.Parse).ToArray();
        return new(words[0], at[0], at[1], at[2], at[3], at[4], at[5], words.Contains("round"), words.Contains("smooth"));
    }

    /// <summary>Whether this brick hides the other one where both cover the same spot of the picture.</summary>
    public bool IsBefore(Brick other) => !Hides(other, this) && Hides(this, other) && Overlaps(other);

    /// <summary>
    /// The viewer looks from large x, large y and above, so a brick lies behind if it ends where
    /// the other starts, or earlier, on one of these axes. Two bricks may hide each other by
    /// different axes; no line of sight then meets both, and IsBefore rightly gives no order.
    /// </summary>
    private static bool Hides(Brick front, Brick back) => back.EndX <= front.X || back.EndY <= front.Y || back.Top <= front.Z;

    /// <summary>
    /// Compares the rectangles around both bricks in the picture, before scaling. A brick of 2 by 4
    /// studs and 3 plates at the origin spans -4 to 2 across and -1.47 to 3 down. The 0.3 adds room
    /// above for knobs, which rise 0.24.
    /// </summary>
    private bool Overlaps(Brick other) => X - EndY < other.EndX - other.Y && other.X - other.EndY < EndX - Y
        && (X + Y) / 2 - Top * Photo.Plate - 0.3 < (other.EndX + other.EndY) / 2 - other.Z * Photo.Plate
        && (other.X + other.Y) / 2 - other.Top * Photo.Plate - 0.3 < (EndX + EndY) / 2 - Z * Photo.Plate;
}

internal static class Photo
{
    public const double Plate = 0.49;
    /// <summary>
    /// The SVG text in Draw repeats 960 and 540, so a new size has to be set there too.
    /// </summary>
    private const double Width = 960, Height = 540, Table = 310;

    private static readonly Dictionary<string, uint> colours = new()
    {
        ["red"] = 0xEA3021,
        ["blue"] = 0x0070B4,
        ["sky"] = 0x38B6E1,
        ["yellow"] = 0xFFD237,
        ["green"] = 0x009344,
        ["lime"] = 0x8ACF99,
        ["white"] = 0xFFFFFF,
        ["grey"] = 0x98A2AA,
        ["dark"] = 0x004D7E,
        ["black"] = 0x333333,
        ["brown"] = 0x8A5A34,
        ["tan"] = 0xF2CF93,
        ["orange"] = 0xF27524,
        ["purple"] = 0x6F42C6,
        ["lilac"] = 0xC9B5EF, ["pink"] = 0xF7A8B8, ["ice"] = 0xCDE6F7,
    };

    private static readonly Dictionary<string, (string Wall, string Table)> rooms = new()
    {
        ["sand"] = ("FFF4DC", "F2CF93"),
        ["sky"] = ("E6F5FD", "B9DDF4"),
        ["lilac"] = ("E9DFF9", "C9B5EF"),
        ["meadow"] = ("F1F8DF", "BFDEC4"),
        ["peach"] = ("FFE3CC", "E8B98E"), ["night"] = ("5CA3CF", "388FC4"),
    };

    public static string Draw(JObject post)
    {
        Brick[] bricks = [.. post["bricks"]!.Select(line => Brick.Read((string)line!))];
        var (left, right) = (bricks.Min(one => one.X - one.EndY), bricks.Max(one => one.EndX - one.Y));
        var top = bricks.Min(one => (one.X + one.Y) / 2 - one.Top * Plate) - 0.2;
        var bottom = bricks.Max(one => (one.EndX + one.EndY) / 2 - one.Z * Plate);
        // The tighter limit wins. One brick of 2 by 4 by 3 allows 633.6 / 6 = 105.6 across and
        // 453.6 / 4.67 = 97.1 down, so unit is 97.1.
        var unit = Math.Min(Width * 0.66 / (right - left), Height * 0.84 / (bottom - top));
        var (offsetX, offsetY) = (Width / 2 - (left + right) / 2 * unit, Height * 0.93 - bottom * unit);

        var (wall, table) = rooms[(string)post["room"]!];
        var svg = new StringBuilder($"""
            <svg xmlns="http://www.w3.org/2000/svg" width="960" height="540" viewBox="0 0 960 540">
            <path fill="#{wall}" d="M0 0H960V540H0Z"/><path fill="#{table}" d="M0 {Table}H960V540H0Z"/>

            """);
        svg.AppendLine(((string)post["title"]!["en-GB"]!).Length % 2 == 0
            ? """<path fill="#FFF" opacity="0.5" d="M60 60h76v76h-76zM144 60h76v76h-76zM60 144h76v76h-76zM144 144h76v76h-76z"/>"""
            : """<path fill="#FFF" opacity="0.5" d="M700 190h220v12h-220zM730 120h34v70h-34zM768 90h30v100h-30zM802 130h40v60h-40z"/>""");
        // Adding 0.6 to x and taking it from y moves a footprint 1.2 units straight to the right.
        // One path holds them all, so overlapping shadows do not darken twice.
        var shadow = string.Concat(bricks.Where(one => one.Z == 0)
            .Select(one => Face((one.X + 0.6, one.Y - 0.6, 0), (one.EndX + 0.6, one.Y - 0.6, 0), (one.EndX + 0.6, one.EndY - 0.6, 0),
                (one.X + 0.6, one.EndY - 0.6, 0))));
        svg.AppendLine($"""<path opacity="0.14" fill="#00273F" d="{shadow}"/>""");
        foreach (var brick in Order(bricks)) Show(brick);
        return svg.Append("</svg>\n").ToString();

        string Point(double x, double y, double z) => $"{offsetX + (x - y) * unit:0.#} {offsetY + ((x + y) / 2 - z * Plate) * unit:0.#}";
        string Face(params (double X, double Y, double Z)[] corners) =>
            "M" + string.Join('L', corners.Select(at => Point(at.X, at.Y, at.Z))) + "Z";

        void Show(Brick brick)
        {
            var x = brick.X;
            var y = brick.Y;
            var z = brick.Z;
            var endX = brick.EndX;
            var endY = brick.EndY;
            var above = brick.Top;
            var (lit, shaded) = (Mix(brick.Colour, 0xFFFFFF, 0.22), Mix(brick.Colour, 0, 0.2));
            if (brick.IsRound) Cylinder(x + brick.Width / 2, y + brick.Depth / 2, z, above, brick.Width / 2, brick.Colour);
            else
            {
                svg.Append(
                    $"""<path fill="{Mix(brick.Colour, 0, 0.03)}" """ +
                    $"""d="{Face((x, endY, z), (endX, endY, z), (endX, endY, above), (x, endY, above))}"/>""");
                svg.Append($"""<path fill="{shaded}" d="{Face((endX, y, z), (endX, endY, z), (endX, endY, above), (endX, y, above))}"/>""");
                svg.AppendLine(
                    $"""<path fill="{lit}" d="{Face((x, y, above), (endX, y, above), (endX, endY, above), (x, endY, above))}"/>""");
            }
            if (brick.IsSmooth) return;
            for (var row = 0.5; row < brick.Width; row++)
            {
                for (var column = 0.5; column < brick.Depth; column++)
                {
                    var (atX, atY) = (x + row, y + column);
                    // At width 4 the limit is 1.75² = 3.06: a corner knob has 1.5² + 1.5² = 4.5
                    // and is dropped, its neighbour with 2.5 stays.
                    if (brick.IsRound
                        && Math.Pow(row - brick.Width / 2, 2) + Math.Pow(column - brick.Depth / 2, 2) > Math.Pow(brick.Width / 2 - 0.25, 2))
                        continue;
                    if (bricks.Any(other => Math.Abs(other.Z - above) < 0.01 && other.X < atX && other.EndX > atX && other.Y < atY
                        && other.EndY > atY)) continue;
                    Cylinder(atX, atY, above, above + 0.24 / Plate, 0.3, brick.Colour);
                }
            }
        }

        void Cylinder(double x, double y, double from, double to, double radius, string colour)
        {
            // A flat circle of radius r reaches r√2 in x - y but half that in (x + y) / 2, hence
            // an ellipse twice as wide as high.
            var (wide, high) = (radius * Math.Sqrt(2) * unit, radius * Math.Sqrt(2) / 2 * unit);
            var centre = offsetX + (x - y) * unit;
            var low = offsetY + ((x + y) / 2 - from * Plate) * unit;
            var up = offsetY + ((x + y) / 2 - to * Plate) * unit;
            svg.Append($"""<path fill="{Mix(colour, 0, 0.03)}" d="M{centre - wide:0.#} {up:0.#}V{low:0.#}""" +
                $"""A{wide:0.#} {high:0.#} 0 0 0 {centre + wide:0.#} {low:0.#}V{up:0.#}Z"/>""");
            // At 0.3 of the half width an ellipse has √(1 - 0.3²) = 0.95 of its half height, so
            // the shade starts on the lower rim.
            svg.Append($"""<path fill="#000" opacity="0.16" d="M{centre + wide * 0.3:0.#} {up:0.#}V{low + high * 0.95:0.#}""" +
                $"""A{wide:0.#} {high:0.#} 0 0 0 {centre + wide:0.#} {low:0.#}V{up:0.#}Z"/>""");
            svg.AppendLine(
                $"""<ellipse fill="{Mix(colour, 0xFFFFFF, 0.22)}" cx="{centre:0.#}" cy="{up:0.#}" rx="{wide:0.#}" ry="{high:0.#}"/>""");
        }
    }

    /// <summary>Sorts the bricks from back to front.</summary>
    private static List<Brick> Order(Brick[] bricks)
    {
        var (done, order) = (new HashSet<Brick>(), new List<Brick>());
        foreach (var brick in bricks.OrderBy(one => one.X + one.Y + one.Z)) Visit(brick);
        return order;

        void Visit(Brick brick)
        {
            // Marking a brick on entry ends the recursion even where bricks hide one another in a
            // circle.
            if (!done.Add(brick)) return;
            foreach (var hidden in bricks.Where(brick.IsBefore)) Visit(hidden);
            order.Add(brick);
        }
    }

    /// <summary>
    /// Moves each channel by the share towards the other colour: red with white at 0.22 turns EA,
    /// 30, 21 into EF, 5E, 52.
    /// </summary>
    private static string Mix(string colour, uint with, double share)
    {
        var from = colours[colour];
        if (colour == "white" && with == 0) share *= 0.7;
        return "#" + string.Concat(new[] { 16, 8, 0 }
            .Select(shift => ((int)Math.Round((from >> shift & 255) * (1 - share) + (with >> shift & 255) * share)).ToString("X2",
                CultureInfo.InvariantCulture)));
    }
}
