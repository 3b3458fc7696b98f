using System.Net;
using LocalServices.Content;
using LocalServices.Hosting;

namespace LocalServices.Tests;

public sealed class ContentServiceTests
{
    [Fact]
    public async Task Serves_only_what_lies_in_its_folders_and_protected_content_only_with_a_key()
    {
        var folder = Directory.CreateTempSubdirectory("services").FullName;
        await using (var host = await ServiceHost.Start(folder))
        {
            var content = host.Find<ContentService>();
            File.WriteAllText(Path.Combine(content.FilesFolder, "a.json"), "{}");
            using var client = new HttpClient();
            var files = host.AddressOf("content") + "/files/";
            using var answer = await client.GetAsync(files + "a.json");
            Assert.Equal("application/json", answer.Content.Headers.ContentType?.MediaType);
            foreach (var outside in (string[])["..%2faccess-keys.json", "%2e%2e/%2e%2e/address", "%2fetc%2fpasswd", "missing"])
                Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(files + outside)).StatusCode);

            var video = host.AddressOf("content") + "/videos/trainingvideos/81201_pond.webm";
            using (var head = await client.SendAsync(new(HttpMethod.Head, video)))
                Assert.Equal(head.Content.Headers.ContentLength, (await client.GetByteArrayAsync(video)).Length);
            foreach (var none in (string[])["trainingvideos/none.webm", "bricks.json", "..%2fbricks.json"])
                Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(host.AddressOf("content") + "/videos/" + none)).StatusCode);

            var locked = host.AddressOf("content") + "/protected/api/v1/bricks/110402";
            Assert.Equal(HttpStatusCode.Unauthorized, (await client.GetAsync(locked)).StatusCode);
            client.DefaultRequestHeaders.Add("X-ZEKO-EdgeAuth", content.Keys.Issue());
            Assert.Equal(HttpStatusCode.OK, (await client.GetAsync(locked)).StatusCode);

            var posts = host.AddressOf("content") + "/posts/";
            using var page = new StringContent("<script>", null, "text/html");
            Assert.Equal(HttpStatusCode.Created, (await client.PostAsync(posts + "bricks.json", page)).StatusCode);
            // The table of bricks does not belong to the protected content.
            Assert.Equal(HttpStatusCode.OK, (await client.GetAsync(locked)).StatusCode);
            using var post = await client.GetAsync(posts + "bricks.json");
            Assert.Equal(("attachment", "application/octet-stream", "<script>"),
                (post.Content.Headers.ContentDisposition?.DispositionType, post.Content.Headers.ContentType?.MediaType,
                    await post.Content.ReadAsStringAsync()));
            using var fromPage = new HttpRequestMessage(HttpMethod.Post, posts + "a")
            {
                Content = page,
                Headers = { { "Origin", "http://example.com" } },
            };
            Assert.Equal(HttpStatusCode.Forbidden, (await client.SendAsync(fromPage)).StatusCode);

            content.Keys.RevokeAll();
            Assert.Equal(HttpStatusCode.Unauthorized, (await client.PostAsync(posts + "a", page)).StatusCode);
            Assert.Equal(HttpStatusCode.Unauthorized, (await client.GetAsync(locked)).StatusCode);
        }
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("81304", "de-de", "Wiese")]
    [InlineData("81304", "en-gb", "meadow")]
    [InlineData("81304", "../81304.81304M.1.de-de", "meadow")]
    [InlineData("81202", "de-de", "StepRange")] // a story without texts is the same for all languages
    public async Task A_story_is_told_in_the_language_that_is_asked_for(string set, string language, string told)
    {
        var folder = Directory.CreateTempSubdirectory("services").FullName;
        await using (var host = await ServiceHost.Start(folder))
        {
            using var client = new HttpClient();
            Assert.Contains(told, await client.GetStringAsync($"{host.AddressOf("content")}/api/v1/buildinginstructions/enrichment"
                + $"?productNumber={set}&buildingInstructionId={set}M&revision=1&language={Uri.EscapeDataString(language)}"));
        }
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task Takes_what_was_added_to_a_model_by_hand_only_for_models_that_there_are()
    {
        var folder = Directory.CreateTempSubdirectory("services").FullName;
        await using (var host = await ServiceHost.Start(folder))
        {
            var content = host.Find<ContentService>();
            using var client = new HttpClient();
            Assert.Equal(HttpStatusCode.Unauthorized, await Save("81201", "81201M", "{}"));
            client.DefaultRequestHeaders.Add("X-ZEKO-EdgeAuth", content.Keys.Issue());
            Assert.Equal(HttpStatusCode.NotFound, await Save("81201", "other", "{}"));
            var outside = Path.Combine(Path.GetDirectoryName(content.FilesFolder)!, "secret_1.json");
            File.WriteAllText(outside, "secret");
            foreach (var (set, model, revision) in ((string, string, string)[])
                [("../..", "secret", "1"), ("81201", "../../../secret", "1"), ("81201", "", "/../../../../secret_1"),
                    ("..", "../secret", "1"), (Path.GetDirectoryName(outside)!, "secret", "1")])
                Assert.Equal(HttpStatusCode.NotFound, await Save(set, model, "{}", revision));
            Assert.Equal("secret", File.ReadAllText(outside));
            Assert.Equal(HttpStatusCode.BadRequest, await Save("81201", "81201M", "no document"));
            Assert.Empty(Directory.GetFiles(content.FilesFolder, "*", SearchOption.AllDirectories));
            Assert.Equal(HttpStatusCode.OK, await Save("81201", "81201M", """{"version":"2"}"""));
            Assert.Equal("""{"version":"2"}""",
                await client.GetStringAsync(host.AddressOf("content")
                    + "/protected/api/v1/Misc?ProductNumber=81201&ModelId=81201M&Revision=1"));

            async Task<HttpStatusCode> Save(string set, string model, string body, string revision = "1")
            {
                using var sent = new StringContent(System.Text.Json.JsonSerializer.Serialize(new
                {
                    productNumber = set,
                    modelId = model,
                    revision,
                    body,
                }), null, "application/json");
                using var answer = await client.PostAsync(host.AddressOf("content") + "/protected/api/v1/Misc/save-misc", sent);
                return answer.StatusCode;
            }
        }
        Directory.Delete(folder, recursive: true);
    }
}
