using System.Text.Json;
using Engine.Storage;

namespace Journeys.Walks.Building;

/// <summary>A path of a set that can be built, and the exercise that counts it.</summary>
internal sealed record Way(string Content, string Set, string Model, string Path, int Exercise, string Link)
{
    public string Key => $"{Set} {Path}";

    /// <summary>From the sets' own files.</summary>
    public static IReadOnlyList<Way> All { get; } =
    [
        .. Directory.GetFiles(System.IO.Path.Combine(Folders.Packaged, "sets"), "set.json", SearchOption.AllDirectories).Order()
            .SelectMany(Read),
    ];

    private static IEnumerable<Way> Read(string file)
    {
        using var set = JsonDocument.Parse(File.ReadAllText(file));
        if (!set.RootElement.TryGetProperty("lessons", out var lessons)) yield break;
        // The parts of a bundle lie in its folder, and are called like both.
        var folder = new DirectoryInfo(System.IO.Path.GetDirectoryName(file)!);
        var content = folder.Parent!.Name == "sets" ? folder.Name : $"{folder.Parent.Name}_{folder.Name}";
        foreach (var exercise in lessons.EnumerateArray().SelectMany(static lesson => lesson.GetProperty("exercises").EnumerateArray()))
        {
            if (exercise.GetProperty("exerciseType").ToString() != "BuildingInstruction") continue;
            var address = exercise.GetProperty("zorvAddress").GetString()!.Split(';');
            yield return new(content, address[0], address[1], address[2], exercise.GetProperty("exerciseId").GetInt32(),
                exercise.GetProperty("deepLinkingId").GetString()!);
        }
    }
}
