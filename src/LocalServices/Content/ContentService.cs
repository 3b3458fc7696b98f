using System.Security.Cryptography;
using System.Text.Json;
using Engine.Content;
using Engine.Storage;
using LocalServices.Hosting;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Microsoft.AspNetCore.StaticFiles;

namespace LocalServices.Content;

/// <summary>
/// Configuration, bundle manifests, bundles, and the documents, pictures and sounds that they name. What lies in the
/// service's own folder "files" comes before what is packaged with the program.
/// </summary>
public sealed class ContentService : ILocalService
{
    private const string TokenHeader = "X-ZEKO-EdgeAuth", BundleEnding = ".assetbundle";

    private const int LongestMiscData = 16_000_000;
    private static readonly (string Path,
        string Kind)[] bundleKinds = [("bricks", "BrickGeometryAsset"), ("decorations", "DecorationAsset"),
            ("stickersheets", "StickerSheetAsset")];

    private static readonly FileExtensionContentTypeProvider types = new();
    private static readonly JsonSerializerOptions namesAsWritten = new();
    private ServiceContext context = null!;

    public string Name => "content";

    public AccessKeys Keys { get; private set; } = null!;
    private InstructionDocuments Instructions => new(Find, context.Address);

    /// <summary>Files put here are served at once.</summary>
    public string FilesFolder => Path.Combine(context.Folder, "files");

    /// <summary>Files that makers of content have sent. They never replace a file that the service works with.</summary>
    private string PostsFolder => Path.Combine(context.Folder, "posts");

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        this.context = context;
        Keys = new(context);
        Directory.CreateDirectory(FilesFolder);
        Directory.CreateDirectory(PostsFolder);

        routes.MapGet("/go/313/{version:int}/{platform}", (int version, string platform) =>
            Results.Redirect($"{context.Address}/configuration/{version}/{Uri.EscapeDataString(platform)}"));
        routes.MapGet("/configuration/{version:int}/{platform}", () => Results.Json(Configuration()));
        routes.MapGet("/files/{**path}", (string path) => Find(path) is { } file ? Results.File(file, TypeOf(file)) : Results.NotFound());
        // Players ask for the size first. Videos lie in the folders of their sets, whatever folder the address names.
        routes.MapMethods("/videos/{**path}", ["GET", "HEAD"],
            (string path) =>
                (Find("videos/" + path) ?? Packaged.File(Path.GetFileName(path))) is { } file && TypeOf(file).StartsWith("video/")
                    ? Results.File(file, TypeOf(file), enableRangeProcessing: true) : Results.NotFound());

        routes.MapPost("/posts/{name}", Keep).AddEndpointFilter(OnlyWithKey);
        // Served only as downloads: a page shown from here could act for the services that share the address.
        routes.MapGet("/posts/{name}", (string name) => Folders.Inside(PostsFolder, name) is { } file && File.Exists(file)
            ? Results.File(file, "application/octet-stream", name) : Results.NotFound());

        MapContent(routes.MapGroup("/api/v1"));
        var edited = routes.MapGroup("/protected/api/v1").AddEndpointFilter(OnlyWithKey);
        MapContent(edited);
        edited.MapPost("/Misc/save-misc", SaveMiscData);
    }

    private void MapContent(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/SpecialMaterials", () =>
            Find("ZEKOMaterials/SpecialBricks.json") is { } file
                ? Results.File(file, TypeOf(file))
                : Results.Json(new { bricks = Array.Empty<string>() })).AddEndpointFilter(OnlyWithKey);
        routes.MapGet("/assetbundles/specificmanifest", Manifest);
        Instructions.Map(routes);
        foreach (var (path, kind) in bundleKinds)
            routes.MapGet($"/{path}/{{id}}", (string id, string? revision) =>
                Find($"{FolderOf(kind)}/{id}_{revision ?? "1"}{BundleEnding}") is { } file
                    ? Results.File(file, TypeOf(file))
                    : Results.NotFound());
    }

    private async Task<IResult> Keep(string name, HttpRequest request)
    {
        // Makers of content use programs of their own. Only browsers send an origin, and web pages must not write here.
        if (request.Headers.Origin.Count > 0) return Results.StatusCode(StatusCodes.Status403Forbidden);
        if (Folders.Inside(PostsFolder, name) is not { } file) return Results.BadRequest();
        var body = new MemoryStream();
        await request.Body.CopyToAsync(body);
        SafeFile.Write(file, body.ToArray());
        return Results.Created($"{context.Address}/posts/{Uri.EscapeDataString(name)}", null);
    }

    /// <summary>
    /// Stores what makers of content have added by hand to the steps of a sub-model. From then on it replaces the packaged
    /// document.
    /// </summary>
    private async Task<IResult> SaveMiscData(HttpRequest request) =>
        request.Headers.Origin.Count > 0 ? Results.StatusCode(StatusCodes.Status403Forbidden)
            : await JsonBody.Read(request, LongestMiscData, sent =>
            {
                var (path, document) = ($"sets/{sent["productNumber"]}/{sent["modelId"]}_{sent["revision"]}.json", $"{sent["body"]}");
                // Only existing documents can be replaced.
                if (Find(path) is null || Folders.Inside(FilesFolder, path) is not { } file) return Results.NotFound();
                try { JsonDocument.Parse(document).Dispose(); }
                catch (JsonException) { return Results.BadRequest(); }
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                SafeFile.Write(file, document);
                return Results.Json(new { saved = true });
            });

    /// <summary>The bundles that a set's instruction may need; no content for an unknown set.</summary>
    private IResult Manifest(string productNumber) =>
        Find($"sets/{productNumber}/set.json") is null ? Results.NoContent() : Results.Json(new
        {
            Bricks = Bundles("BrickGeometryAsset"),
            Decorations = Bundles("DecorationAsset"),
            StickerSheets = Bundles("StickerSheetAsset"),
        }, namesAsWritten);

    private static IEnumerable<object> Bundles(string kind)
    {
        var folder = Path.Combine(Folders.Packaged, FolderOf(kind));
        if (!Directory.Exists(folder)) yield break;
        foreach (var file in Directory.EnumerateFiles(folder, "*" + BundleEnding).Order(StringComparer.Ordinal))
        {
            var name = Path.GetFileNameWithoutExtension(file);
            var end = name.LastIndexOf('_');
            yield return new
            {
                Id = name[..end],
                Revision = name[(end + 1)..],
                Platform = new { Name = "android", Checksum = Convert.ToHexStringLower(MD5.HashData(File.ReadAllBytes(file))) },
            };
        }
    }

    private static string FolderOf(string kind) => $"AssetBundles/{kind}/android";

    private object Configuration() => new
    {
        configuration = new
        {
            name = "Companion",
            version = "2",
            platform = "android",
            zorvservices = new[]
            {
                new { environment = "production", url = context.Address },
                new { environment = "protected", url = context.Address + "/protected" },
                new { environment = "qa", url = context.Address },
                new { environment = "dev", url = context.Address },
            },
            assets = Instructions.Endpoints.Append(("zorv-content-post-service", context.Address + "/posts"))
                .Select(static asset => new { name = asset.Item1, url = asset.Item2 }),
            customvalues = new { },
            abTests = Array.Empty<string>(),
        },
    };

    private ValueTask<object?> OnlyWithKey(EndpointFilterInvocationContext call, EndpointFilterDelegate next) =>
        Keys.Opens(call.HttpContext.Request.Headers[TokenHeader]) ? next(call) : ValueTask.FromResult<object?>(Results.Unauthorized());

    private string? Find(string path) =>
        new[] { FilesFolder, Folders.Packaged }.Select(root => Folders.Inside(root, path)).FirstOrDefault(File.Exists);

    private static string TypeOf(string file) => types.TryGetContentType(file, out var type) ? type : "application/octet-stream";
}
