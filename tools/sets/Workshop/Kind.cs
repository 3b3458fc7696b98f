using System.Numerics;
using System.Text.Json;

namespace Sets;

/// <summary>A kind of brick of the house's table.</summary>
internal sealed record Kind(int Design, string Name, string Shape, int Width, int Depth, int Plates, string Knobs)
{
    public static readonly Kind Sticker = new(900201, "Sticker 2 × 1", "sticker", 0, 0, 0, "none");
    private static Dictionary<string, Kind> all = [];
    private static Dictionary<int, string> colours = [];

    public static IEnumerable<Kind> All => all.Values;

    /// <summary>In centimetres.</summary>
    public Vector3 Size => new(Width * Place.Stud, Plates * Place.Plate, Depth * Place.Stud);

    public static Kind Find(string name) => all.TryGetValue(name, out var kind) ? kind : throw new ArgumentException($"There is no \"{name}\"");

    /// <summary>Six hexadecimal digits; what is see-through has two more.</summary>
    public static string Colour(int id) => colours[id];

    public static void Read(string table)
    {
        var root = JsonDocument.Parse(File.ReadAllText(table)).RootElement;
        all = root.GetProperty("bricks").EnumerateArray().ToDictionary(brick => brick.GetProperty("kind").GetString()!, brick => new Kind(
            brick.GetProperty("design").GetInt32(), brick.GetProperty("kind").GetString()!, brick.GetProperty("shape").GetString()!, brick.GetProperty("studs")[0].GetInt32(),
            brick.GetProperty("studs")[1].GetInt32(), brick.GetProperty("plates").GetInt32(), brick.GetProperty("knobs").GetString()!));
        colours = root.GetProperty("colours").EnumerateArray().ToDictionary(colour => colour.GetProperty("id").GetInt32(), colour => colour.GetProperty("hex").GetString()!);
    }
}
