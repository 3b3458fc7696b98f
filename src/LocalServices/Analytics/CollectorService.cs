using System.Text;
using Engine.Storage;
using LocalServices.Hosting;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace LocalServices.Analytics;

/// <summary>
/// Takes the app's usage events, checks them, drops duplicates, and keeps the rest as readable text: events.txt in its
/// folder, or the page /events. When that file has grown long, the next start puts it aside and begins a new one.
/// </summary>
public sealed class CollectorService : ILocalService
{
    private const int MostBytes = 1_000_000, MostRemembered = 200;
    private const long LongestFile = 10_000_000;
    private const string BatchSchema = "iglu:com.snowplowanalytics.snowplow/payload_data/jsonschema/1-0-3";
    private static readonly string[] needed = ["e", "eid", "dtm", "stm", "p", "tv"];

    private readonly HashSet<string> known = [];
    private readonly Queue<JObject> events = new();
    private string file = "";

    public string Name => "collector";

    /// <summary>The number of events taken since the start.</summary>
    public int Count { get; private set; }

    /// <summary>The latest events, decoded, in the order of arrival.</summary>
    public IReadOnlyList<JObject> Events
    {
        get { lock (events) return [.. events]; }
    }

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        file = Path.Combine(context.Folder, "events.txt");
        var before = Path.Combine(context.Folder, "events-before.txt");
        if (new FileInfo(file) is { Exists: true, Length: > LongestFile }) File.Move(file, before, overwrite: true);
        foreach (var kept in new[] { before, file }.Where(File.Exists))
        {
            try
            {
                known.UnionWith(File.ReadLines(kept).Where(line => line.StartsWith("event ", StringComparison.Ordinal))
                    .Select(line => line.Split(' ')[1]));
            }
            catch (IOException error) when (SafeFile.IsBroken(error)) { SafeFile.SetAside(kept, error); }
        }

        routes.MapPost("/com.snowplowanalytics.snowplow/tp2", TakeBatch);
        routes.MapGet("/i", (HttpRequest request) =>
            Take([JObject.FromObject(request.Query.ToDictionary(entry => entry.Key, entry => entry.Value.ToString()))]));
        routes.MapGet("/events", () => File.Exists(file) ? File.ReadAllText(file) : "No events yet.");
    }

    private async Task<IResult> TakeBatch(HttpRequest request)
    {
        if (request.ContentLength > MostBytes) return Results.StatusCode(StatusCodes.Status413PayloadTooLarge);
        using var reader = new StreamReader(request.Body, Encoding.UTF8);
        JObject batch;
        try { batch = Parse(await reader.ReadToEndAsync()); }
        catch (JsonException error) { return Results.BadRequest(error.Message); }
        return batch["schema"]?.ToString() == BatchSchema && batch["data"] is JArray data
            ? Take([.. data.OfType<JObject>()]) : Results.BadRequest("This is no batch of events.");
    }

    private IResult Take(IReadOnlyList<JObject> batch)
    {
        if (batch.Count == 0 || batch.Any(entry => needed.Any(key => entry[key] is not JValue { Value: string { Length: > 0 } })))
            return Results.BadRequest($"Every event needs {string.Join(", ", needed)}.");
        if (batch.Any(entry => !Guid.TryParse((string?)entry["eid"], out _))) return Results.BadRequest("An event id is a UUID.");
        JObject[] decoded;
        try { decoded = [.. batch.Select(Decode)]; }
        catch (Exception error) when (error is FormatException or JsonException or ArgumentException)
        {
            return Results.BadRequest(error.Message);
        }
        lock (events)
        {
            // The app sends an event again when an answer was lost on the way.
            JObject[] fresh = [.. decoded.Where(entry => !known.Contains(Id(entry))).DistinctBy(Id)];
            File.AppendAllText(file, string.Concat(fresh.Select(entry => $"event {Id(entry)}\n{entry.ToString(Formatting.Indented)}\n\n")));
            foreach (var entry in fresh)
            {
                known.Add(Id(entry));
                Count++;
                events.Enqueue(entry);
                if (events.Count > MostRemembered) events.Dequeue();
            }
        }
        return Results.Ok();
    }

    private static string Id(JObject entry) => (string)entry["eid"]!;

    /// <summary>Decodes the base64 members.</summary>
    private static JObject Decode(JObject entry)
    {
        var decoded = (JObject)entry.DeepClone();
        foreach (var (key, name) in new[] { ("ue_px", "event"), ("cx", "contexts") })
        {
            if ((string?)decoded[key] is not { } text) continue;
            decoded.Remove(key);
            decoded[name] = Parse(Encoding.UTF8.GetString(Convert.FromBase64String(text)))["data"];
        }
        return decoded;
    }

    private static JObject Parse(string json)
    {
        using var reader = new JsonTextReader(new StringReader(json)) { DateParseHandling = DateParseHandling.None, MaxDepth = 32 };
        return JObject.Load(reader);
    }
}
