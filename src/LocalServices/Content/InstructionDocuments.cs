using System.Text.Json.Nodes;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Content;

/// <summary>
/// Makes the documents of the building instructions from the packaged ones. Those find files by their names; here the recipe
/// has to give the address of each file.
/// </summary>
/// <param name="find">The file at a path below the content, if there is one.</param>
/// <param name="address">The address of the service.</param>
internal sealed class InstructionDocuments(Func<string, string?> find, string address)
{
    /// <summary>What the configuration names besides the service itself.</summary>
    public (string Name, string Url)[] Endpoints =>
    [
        ("stickersrotation", AddressOf("Text/sticker_rotations.xml")),
        ("sku_performance_configs", AddressOf("Text/sku_performance_config.json")),
    ];

    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/buildinginstructions", (string productNumber) => Recipe(productNumber, static _ => true));
        routes.MapGet("/buildinginstructions/specific", (string productNumber, string buildingInstructionId, string revision) =>
            Recipe(productNumber, one => one == $"{buildingInstructionId}_{revision}"));
        routes.MapGet("/buildinginstructions/batchspecific",
            (string productNumber, string[] instructions) => Recipe(productNumber, instructions.Contains));
        routes.MapGet("/buildinginstructions/enrichment",
            (string productNumber, string buildingInstructionId, string revision, string? language) =>
            {
                var name = $"sets/{productNumber}/{productNumber}.{buildingInstructionId}.{revision}";
                return Document(find($"{name}.{language}.json") is null ? $"{name}.en-us.json" : $"{name}.{language}.json");
            });
        routes.MapGet("/Misc",
            (string productNumber, string modelId, string revision) => Document($"sets/{productNumber}/{modelId}_{revision}.json"));
        routes.MapGet("/conflictingelements", () => Document("Text/ZORVConflictingElements.json"));
    }

    private IResult Document(string path) => find(path) is { } file ? Results.File(file, "application/json") : Results.NotFound();

    /// <summary>No content for an unknown set.</summary>
    /// <param name="isWanted">Asked with the id and revision of each sub-model.</param>
    private IResult Recipe(string setId, Func<string, bool> isWanted)
    {
        if (find($"sets/{setId}/{setId}.json") is not { } file) return Results.NoContent();
        var recipe = JsonNode.Parse(File.ReadAllText(file))!;
        var all = recipe["BuildingInstructions"]!.AsArray();
        foreach (var instruction in all.ToArray())
        {
            if (!isWanted($"{instruction!["Id"]}_{instruction["Revision"]}")) all.Remove(instruction);
            instruction["Url"] = AddressOf($"sets/{setId}/{setId}_{instruction["Name"]}.xml");
            if (instruction["ImageUrl"] is { } image) instruction["ImageUrl"] = AddressOf($"sets/{setId}/{image}");
        }
        return Results.Text(recipe.ToJsonString(), "application/json");
    }

    private string AddressOf(string path) => $"{address}/files/{string.Join('/', path.Split('/').Select(Uri.EscapeDataString))}";
}
