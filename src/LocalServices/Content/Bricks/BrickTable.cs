using System.Text.Json;

namespace LocalServices.Content.Bricks;

internal sealed record BrickUnits(float Stud, float Plate);

/// <summary>A brick as the house's table has it: its size in studs along x and z, and in plates upwards.</summary>
internal sealed record BrickDesign(int Design, string Kind, string Shape, int[] Studs, int Plates, string Knobs, string[]? Surfaces);

internal sealed record BrickTable(BrickUnits Units, BrickDesign[] Bricks)
{
    public static BrickTable Read(string file) => JsonSerializer.Deserialize<BrickTable>(File.ReadAllBytes(file), JsonSerializerOptions.Web)!;
}
