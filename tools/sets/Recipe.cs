using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Sets.Pictures;

namespace Sets;

/// <summary>Writes the file that building instructions read first: the models of a set, and the files that belong to them.</summary>
internal static class Recipe
{
    public const string Revision = "1";

    public static readonly JsonSerializerOptions Readable = new()
    {
        WriteIndented = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
    };

    /// <summary>The id of a model, which contains the set's number. The names of the model's files begin with it.</summary>
    public static string IdOf(SetFolder folder) => folder.Identifier.Replace('_', 'M') + (folder.IsInBundle ? "" : "M");

    /// <param name="models">The set's own model, or those of the sets in the bundle.</param>
    public static void Write(SetFolder folder, IEnumerable<(SetFolder Folder, string Name)> models) =>
        folder.Write($"{folder.Number}.json", JsonSerializer.Serialize(new
        {
            ProductNumber = folder.Number,
            Suitability = new { From = "7" },
            HasDependencyGraph = false,
            BuildingInstructions = models.Select(model => new
            {
                Name = model.Folder.Model(model.Name),
                Id = IdOf(model.Folder),
                Revision,
                HasEnrichment = "false",
                ImageUrl = $"{folder.Number}_{model.Folder.Model(model.Name)}.png",
            }),
        }, Readable) + "\n");

    public static void WriteCover(SetFolder folder, string name, Drawing model)
    {
        folder.Write($"{folder.Number}_{folder.Model(name)}.png",
            SvgFile.Picture(320, 240,
                $"<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"320\" height=\"240\">" +
                    $"<rect width=\"320\" height=\"240\" fill=\"#DAECFB\"/>" +
                    $"{model.Within(new(20, 16), new(280, 208))}</svg>"));
    }
}
