using System.Numerics;
using System.Text.Json;

namespace Sets;

/// <summary>A kind of brick from the program's table.</summary>
internal sealed record Kind(int Design, string Name, string Shape, int Width, int Depth, int Plates, string Knobs)
{
    public static readonly Kind Sticker = new(900201, "Sticker 2 × 1", "sticker", 0, 0, 0, "none");
    private static Dictionary<string, Kind> all = [];
    private static Dictionary<int, (string Hex, string Material)> colours = [];

    public static IEnumerable<Kind> All => all.Values;

    /// <summary>The names of the surfaces that can bear a print.</summary>
    public string[] Prints { get; private init; } = [];

    public bool IsFoil => Shape == "flag";

    /// <summary>The size in centimetres.</summary>
    public Vector3 Size => new(Width * Place.Stud, Plates * Place.Plate, Depth * Place.Stud);

    public static Kind Find(string name) =>
        all.TryGetValue(name, out var kind) ? kind : throw new ArgumentException($"There is no \"{name}\"");

    /// <summary>The colour as six hexadecimal digits, or eight if it is transparent.</summary>
    public static string Colour(int id) => colours[id].Hex;

    public static string Material(int colour) => colours[colour].Material;

    public static void Read(string table)
    {
        var root = JsonDocument.Parse(File.ReadAllText(table)).RootElement;
        all = root.GetProperty("bricks").EnumerateArray().Select(brick => new Kind(
            brick.GetProperty("design").GetInt32(), brick.GetProperty("kind").GetString()!, brick.GetProperty("shape").GetString()!,
            brick.GetProperty("studs")[0].GetInt32(),
            brick.GetProperty("studs")[1].GetInt32(), brick.GetProperty("plates").GetInt32(), brick.GetProperty("knobs").GetString()!)
        {
            Prints = brick.TryGetProperty("prints", out var prints)
                ? [.. prints.EnumerateArray().Select(surface => surface.GetString()!)]
                : [],
        }).ToDictionary(kind => kind.Name);
        colours = root.GetProperty("colours").EnumerateArray().ToDictionary(colour => colour.GetProperty("id").GetInt32(),
            colour => (colour.GetProperty("hex").GetString()!,
                colour.TryGetProperty("material", out var material) ? material.GetString()! : "ShinyPlastic"));
    }

    /// <summary>
    /// The place of a print in the brick's coordinates of the file: its middle, and the vectors to its right and upper edge.
    /// </summary>
    public (Vector3 Middle, Vector3 Right, Vector3 Up) PrintPlace(string surface) => surface switch
    {
        "Top" => (new(0, Size.Y, 0), new(Size.X / 2 - 0.06f, 0, 0), new(0, 0, 0.06f - Size.Z / 2)),
        "Front" => (new(0, Size.Y / 2, Size.Z / 2), new(Size.X / 2 - 0.06f, 0, 0), new(0, Size.Y / 2 - 0.06f, 0)),
        "Cloth_Front_1" => (new(Cloth.X, Cloth.Y, 0.012f), new(Cloth.Z, 0, 0), new(0, 0.4f, 0)),
        "Cloth_Back_1" => (new(Cloth.X, Cloth.Y, -0.012f), new(-Cloth.Z, 0, 0), new(0, 0.4f, 0)),
        _ => throw new ArgumentException($"No print is made for \"{surface}\""),
    };

    /// <summary>The offset of a flag's middle to the side and up, and half its length.</summary>
    public static readonly Vector3 Cloth = new(0.18f, 1.45f, 0.52f);
}
