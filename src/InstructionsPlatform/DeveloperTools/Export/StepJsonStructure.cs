using System.Globalization;
using InstructionsLibrary.Bricks;
using InstructionsPlatform.Steps;
using ModelToolkit.Model;

namespace InstructionsPlatform.DeveloperTools.Export;

// The exported data of a step. The keys in the file have the names and the order of the members; unknown values are left out.

public sealed record StepJsonStructure
{
    public int ChronologicalIndex { get; init; }
    public string? ScreenshotFilePath { get; init; }
    public string? StepName { get; init; }
    public string? BagNumber { get; init; }
    public List<BrickJsonStructure> Bricks { get; init; } = [];
    public string? StepId { get; init; }
    public string? ParentName { get; init; }
    public List<string?> ChildSubBuilds { get; init; } = [];
    public string? ParentId { get; init; }

    /// <param name="bag">The bag that is opened for this step, or null.</param>
    public static StepJsonStructure Of(QbxfStep step, string picture, int? bag, BricksCsvStorage? names) => new()
    {
        ChronologicalIndex = step.ChronologicalIndex, ScreenshotFilePath = picture, StepName = step.Name, StepId = step.Id,
        BagNumber = (bag + 1)?.ToString(CultureInfo.InvariantCulture), // the file format uses numbers that are higher by one
        Bricks = [.. step.EopBricks.Select(brick => BrickJsonStructure.Of(brick, names))],
        ParentName = step.Parent?.Name, ParentId = step.Parent?.Id, ChildSubBuilds = [.. step.SubBuilds.Select(static one => one.Name)],
    };
}

public sealed record BrickJsonStructure(string Id, string? Name, int MaterialId, List<PartJsonStructure> Parts)
{
    public static BrickJsonStructure Of(SceneBrick brick, BricksCsvStorage? names) =>
        new(brick.Id, names?.GetBrickNameFromId(brick.Id), 0, [.. brick.Brick.Parts.Select(PartJsonStructure.Of)]);
}

public sealed record PartJsonStructure(
    string Id, string PartType, int ShapeId, StickerJsonStructure StickerDescription, List<SurfaceJsonStructure> Surfaces,
    List<DecorationJsonStructure> Decorations, int DesignId)
{
    public static PartJsonStructure Of(Part part) => new(
        part.PersistentId, $"{part.PartType}", part.Shape.Id,
        new(part.Sticker.PartStuckTo?.PersistentId, part.Sticker.Decoration.SurfaceName, part.Sticker.StickerSheet.Id),
        [.. part.Surfaces.Select(static surface => new SurfaceJsonStructure($"{surface.ShaderId}", surface.ColorId))],
        [.. part.Decorations.Select(static print => new DecorationJsonStructure(print.Name, print.SurfaceName, print.ImageId))],
        part.Design.Id);
}

public sealed record StickerJsonStructure(string? PartStuckTo, string? Decoration, int StickerSheet);

public sealed record SurfaceJsonStructure(string ShaderId, int ColorId);

public sealed record DecorationJsonStructure(string? Name, string? SurfaceName, string? ImageId);

/// <summary>Reads the names of bricks from a CSV file with a header line. The first column is the design, the third one the name.</summary>
public sealed class BricksCsvStorage(string path)
{
    private readonly Dictionary<string, string> names = File.ReadLines(path).Skip(1).Select(static line => line.Split(','))
        .DistinctBy(static cells => cells[0])
        .ToDictionary(static cells => cells[0], static cells => cells[2]);

    public string GetBrickNameFromId(string designId) => names.GetValueOrDefault(designId, "");
}
