using System.Text;
using System.Text.Json;

namespace Sets;

/// <summary>A set's folder: its hand-written description, and the files that are made from it.</summary>
internal sealed class SetFolder(string path)
{
    private readonly JsonElement description = JsonDocument.Parse(File.ReadAllText(Path.Combine(path, "set.json"))).RootElement;

    public string Folder => path;
    public string Number => NumberOf(path);
    public bool IsInBundle => IsPart(path);

    /// <summary>The beginning of the pictures' names: the set's number, and within a bundle also the number of the part.</summary>
    public string Identifier => IsInBundle ? $"{Number}_{Path.GetFileName(path)}" : Number;

    /// <summary>The name of a model. A set has one; those of a bundle are told apart by the names of their instructions.</summary>
    public string Model(string name) => IsInBundle ? name : "model";

    public string Type => Text("contentType");
    public string Biome => description.TryGetProperty("biomeType", out var biome) ? biome.GetString()! : "Grass";

    /// <summary>The outfit that a figure wears with a costume; both have the same name.</summary>
    public string Clothes => Text("localizationTag").Split('_')[0].ToLowerInvariant();

    /// <summary>The figure that comes with a starter course: Pelto, Varno or Lirra.</summary>
    public int? Figure => Type == "StarterCourse" ? Number[^1] - '1' : null;

    public IEnumerable<JsonElement> Exercises => description.TryGetProperty("lessons", out var lessons)
        ? lessons.EnumerateArray().SelectMany(lesson => lesson.GetProperty("exercises").EnumerateArray()) : [];

    /// <summary>The beginning of the names of prints and stickers, unique for each set and each part of a bundle.</summary>
    public static string SheetOf(string folder) => NumberOf(folder) + (IsPart(folder) ? Path.GetFileName(folder) : "");

    /// <summary>The number of the set, or of the bundle to which it belongs.</summary>
    public static string NumberOf(string folder) => Path.GetFileName(IsPart(folder) ? Path.GetDirectoryName(folder)! : folder);

    /// <summary>The set's own texts in each language that it has; the first is English.</summary>
    public IEnumerable<(string Language, Dictionary<string, string> Words)> Texts() =>
        Directory.EnumerateFiles(Path.Combine(path, "texts"), "*.json")
            .Select(static file => (Path.GetFileNameWithoutExtension(file),
                JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file))!))
            .OrderBy(static texts => texts.Item1 != "en-GB").ThenBy(static texts => texts.Item1, StringComparer.Ordinal);

    public void Write(string name, string text) => Write(name, Encoding.UTF8.GetBytes(text));

    public void Write(string name, byte[] bytes) => Save(Path.Combine(path, name), bytes);

    /// <summary>Writes a file unless its contents are already the same.</summary>
    public static void Save(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        if (!File.Exists(file) || !File.ReadAllBytes(file).AsSpan().SequenceEqual(bytes)) File.WriteAllBytes(file, bytes);
    }

    private string Text(string key) => description.GetProperty(key).GetString()!;

    private static bool IsPart(string folder) => Path.GetFileName(folder).Length < 5;
}
