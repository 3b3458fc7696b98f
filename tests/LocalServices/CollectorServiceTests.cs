using System.Net;
using System.Text;
using LocalServices.Analytics;
using LocalServices.Hosting;

namespace LocalServices.Tests;

public sealed class CollectorServiceTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("services").FullName;
    private readonly HttpClient client = new();

    public void Dispose()
    {
        client.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private static string Event(string id, string more = "") =>
        $$"""{"e":"ue","eid":"{{id}}","dtm":"1","stm":"2","p":"pc","tv":"0.8.0"{{more}}}""";

    private async Task<HttpStatusCode> Send(ServiceHost host, string data)
    {
        var batch = $$"""{"schema":"iglu:com.snowplowanalytics.snowplow/payload_data/jsonschema/1-0-3","data":{{data}}}""";
        using var body = new StringContent(batch, Encoding.UTF8, "application/json");
        using var answer = await client.PostAsync(host.AddressOf("collector") + "/com.snowplowanalytics.snowplow/tp2", body);
        return answer.StatusCode;
    }

    [Fact]
    public async Task Events_are_kept_once_also_when_they_come_again_after_a_restart()
    {
        var (first, second) = (Guid.NewGuid().ToString(), Guid.NewGuid().ToString());
        await using (var host = await ServiceHost.Start(folder))
            Assert.Equal(HttpStatusCode.OK, await Send(host, $"[{Event(first)},{Event(first)}]"));
        await using (var host = await ServiceHost.Start(folder))
        {
            Assert.Equal(HttpStatusCode.OK, await Send(host, $"[{Event(first)},{Event(second)}]"));
            Assert.Equal(second, (string?)Assert.Single(host.Find<CollectorService>().Events)["eid"]);
            var text = await client.GetStringAsync(host.AddressOf("collector") + "/events");
            Assert.Equal([first, second], text.Split('\n').Where(line => line.StartsWith("event "))
                .Select(line => line["event ".Length..]));
        }

        // Over the years the events would fill the disk, so the previous file is deleted when a new one is begun.
        var file = Path.Combine(folder, "collector", "events.txt");
        for (var year = 0; year < 3; year++)
        {
            File.AppendAllText(file, new string('\n', 12_000_000));
            await using var host = await ServiceHost.Start(folder);
            Assert.Equal(HttpStatusCode.OK, await Send(host, $"[{(year == 0 ? Event(first) : Event(Guid.NewGuid().ToString()))}]"));
            if (year == 0) Assert.Empty(host.Find<CollectorService>().Events);
        }
        Assert.InRange(Directory.GetFiles(Path.GetDirectoryName(file)!).Sum(static one => new FileInfo(one).Length), 12_000_000,
            13_000_000);
    }

    [Fact]
    public async Task Invalid_events_are_refused()
    {
        await using var host = await ServiceHost.Start(folder);
        var id = Guid.NewGuid().ToString();
        foreach (var data in (string[])["7", "[]", "[{}]", $"[{Event("")}]", $$"""[{{Event("1\\nevent 2")}}]""",
            $$"""[{{Event(id, ",\"tv\":{}")}}]""",
            $"[{Event(id, ",\"ue_px\":\"no base64\"")}]", $"[{Event(id, ",\"ue_px\":{}")}]",
            $"[{Event(id, ",\"cx\":\"bm8ganNvbg==\"")}]", "[{"])
            Assert.Equal((data, HttpStatusCode.BadRequest), (data, await Send(host, data)));
        Assert.Empty(host.Find<CollectorService>().Events);
    }
}
