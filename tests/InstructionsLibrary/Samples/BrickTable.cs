using System.Text.Json;

namespace InstructionsLibrary.Tests.Samples;

/// <summary>The kinds of bricks that the sample sets are built of.</summary>
internal static class BrickTable
{
    public const float Stud = 0.8f, Plate = 0.32f;

    private static readonly JsonElement table =
        JsonDocument.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "content", "bricks.json"))).RootElement;

    public static IReadOnlyDictionary<int, Kind> Kinds { get; } = table.GetProperty("bricks").EnumerateArray().ToDictionary(
        brick => brick.GetProperty("design").GetInt32(),
        brick => new Kind(brick.GetProperty("studs")[0].GetInt32(), brick.GetProperty("studs")[1].GetInt32(),
            brick.GetProperty("plates").GetInt32(), brick.GetProperty("knobs").GetString()!));

    public static IReadOnlySet<int> Colours { get; } =
        table.GetProperty("colours").EnumerateArray().Select(colour => colour.GetProperty("id").GetInt32()).ToHashSet();

    public static IReadOnlySet<int> Stickers { get; } =
        table.GetProperty("stickers").EnumerateArray().Select(sticker => sticker.GetProperty("design").GetInt32()).ToHashSet();

    /// <param name="Width">In studs, like the depth; the height is in plates.</param>
    public sealed record Kind(int Width, int Depth, int Height, string Knobs);
}
