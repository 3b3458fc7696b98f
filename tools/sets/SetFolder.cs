using System.Text;
using System.Text.Json;

namespace Sets;

/// <summary>A set's folder: the description that was written by hand, and the files that are made from it.</summary>
internal sealed class SetFolder(string path)
{
    private readonly JsonElement description = JsonDocument.Parse(File.ReadAllText(Path.Combine(path, "set.json"))).RootElement;

    public string Folder => path;
    public string Number => NumberOf(path);
    public bool IsInBundle => IsPart(path);

    /// <summary>What pictures are called after: the number, and for what is in a bundle its place there.</summary>
    public string Identifier => IsInBundle ? $"{Number}_{Path.GetFileName(path)}" : Number;

    /// <summary>The instructions of a set are its model; those of a bundle are told apart by what they build.</summary>
    public string Model(string name) => IsInBundle ? name : "model";

    public string Type => Text("contentType");
    public string Biome => description.TryGetProperty("biomeType", out var biome) ? biome.GetString()! : "Grass";

    /// <summary>What a figure wears with a costume, which is called like that.</summary>
    public string Clothes => Text("localizationTag").Split('_')[0].ToLowerInvariant();

    /// <summary>The one that comes with a starter course: Pelto, Varno or Lirra.</summary>
    public int? Figure => Type == "StarterCourse" ? Number[^1] - '1' : null;

    public IEnumerable<JsonElement> Exercises => description.TryGetProperty("lessons", out var lessons)
        ? lessons.EnumerateArray().SelectMany(lesson => lesson.GetProperty("exercises").EnumerateArray()) : [];

    /// <summary>What tells its prints and stickers from those of others, in a bundle too.</summary>
    public static string SheetOf(string folder) => NumberOf(folder) + (IsPart(folder) ? Path.GetFileName(folder) : "");

    /// <summary>The bundle has the number of what is in it.</summary>
    public static string NumberOf(string folder) => Path.GetFileName(IsPart(folder) ? Path.GetDirectoryName(folder)! : folder);

    public void Write(string name, string text) => Write(name, Encoding.UTF8.GetBytes(text));

    public void Write(string name, byte[] bytes) => Save(Path.Combine(path, name), bytes);

    /// <summary>Leaves files alone that would not change.</summary>
    public static void Save(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (!File.Exists(file) || !File.ReadAllBytes(file).AsSpan().SequenceEqual(bytes)) File.WriteAllBytes(file, bytes);
    }

    private string Text(string key) => description.GetProperty(key).GetString()!;

    private static bool IsPart(string folder) => Path.GetFileName(folder).Length < 5;
}
