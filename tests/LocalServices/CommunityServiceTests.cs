using System.Globalization;
using System.Net;
using System.Net.Http.Headers;
using System.Text;
using LocalServices.Hosting;
using LocalServices.Identity;
using Newtonsoft.Json.Linq;
using SkiaSharp;

namespace LocalServices.Tests;

public sealed class CommunityServiceTests : IAsyncLifetime
{
    /// <summary>Seems to hold a phone number. Only a grown-up approves such a photo, however slow the machine is.</summary>
    private const string Unsure = "My bridge 0171 234 5678";

    private readonly string folder = Directory.CreateTempSubdirectory("services").FullName;
    private readonly HttpClient client = new(new SocketsHttpHandler { AllowAutoRedirect = false });
    private ServiceHost host = null!;
    private string mika = "", noor = "", noorId = "", mikaId = "";

    public async ValueTask InitializeAsync()
    {
        host = await ServiceHost.Start(folder);
        var accounts = host.Find<IdentityService>().Accounts;
        foreach (var account in accounts.All) accounts.Save(account with { Consents = [Account.SharePhotos] });
        var visitor = new Visitor(host, client);
        (mikaId, noorId) = (accounts.All[0].Id, accounts.All[1].Id);
        mika = (string)(await visitor.Tokens(("code", await visitor.Code(accounts.All[0]))))["access_token"]!;
        noor = (string)(await visitor.Tokens(("code", await visitor.Code(accounts.All[1]))))["access_token"]!;
    }

    public async ValueTask DisposeAsync()
    {
        client.Dispose();
        await host.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("community/community.json")]
    [InlineData("identity/accounts.json")]
    public async Task A_deletion_that_was_cut_short_can_be_repeated_and_leaves_nothing(string file)
    {
        var post = await Share("My bridge", challenge: null);
        var (accounts, inTheWay) = (host.Find<IdentityService>().Accounts, Path.Combine(folder, file + ".new"));
        var owner = accounts.Find(mikaId)!;
        Directory.CreateDirectory(inTheWay);
        Assert.ThrowsAny<Exception>(() => accounts.Delete(owner));
        Assert.NotNull(await Progress(post)); // no device is told that the account was deleted
        Directory.Delete(inTheWay);
        accounts.Delete(accounts.Find(mikaId)!);
        Assert.Null(accounts.Find(mikaId));
        Assert.Empty(Directory.GetFiles(folder, post + "*", SearchOption.AllDirectories));
        Assert.DoesNotContain(post, File.ReadAllText(Path.Combine(folder, "community", "community.json")));
    }

    [Fact]
    public async Task A_photo_is_shown_once_approved_but_not_to_users_who_blocked_or_reported_it()
    {
        var post = await Share(Unsure, "bridges_en-gb");
        Assert.NotEqual("Approved", (string?)(await Progress(post))!["status"]);
        Assert.DoesNotContain(post, await Posts(noor));
        await Judge(post, "yes");
        Assert.Equal("Approved", (string?)(await Progress(post))!["status"]);
        Assert.Contains(post, await Posts(noor));
        var entries = await Ask("api/v1/weekly/challenge/contributions?pageSize=20&challengeId=bridges_de-de", null);
        var entry = entries!.Single(one => (string?)one["id"] == post);
        Assert.Matches("^bridges-[0-9]+_en-gb$", (string?)entry["systemTags"]![0]);
        var old = await Share("My first bridge", "bridges-2700_en-gb"); // the same challenge, some years ago
        await Judge(old, "yes");
        entries = await Ask("api/v1/weekly/challenge/contributions?pageSize=20&challengeId=" + entry["systemTags"]![0], null);
        Assert.Equal([post], entries!.Select(one => (string?)one["id"]).Intersect([post, old]));
        using (var picture = SKBitmap.Decode(await client.GetByteArrayAsync((string?)entry.SelectToken("images[0].imageUrls.small.url"))))
            Assert.Equal(480, picture.Width);

        Assert.Equal(1, (int)(await Ask("api/v1/reactions/add", noor, new { postId = post, reactionType = "LIKE" }))!["reactionsCount"]!);
        Assert.Equal(1, (int)(await Ask("api/v1/reactions/add", noor, new { postId = post, reactionType = "WOW" }))!["reactionsCount"]!);
        Assert.False((bool)(await Ask("api/v1/reactions/my/" + post, mika))!["isReacted"]!);
        await Ask("api/v1/reactions/remove", noor, new { postId = post });
        Assert.Equal(0, (int)(await Ask("api/v1/reactions/" + post, null))!["reactionsCount"]!);

        await Ask("api/v1/user/block", noor, new { userId = mikaId, userName = "Mika" });
        Assert.DoesNotContain(post, await Posts(noor));
        Assert.Equal("Mika", (string?)(await Ask("api/v1/user/blocked-users", noor))![0]!["userName"]);
        await Ask("api/v1/user/unblock", noor, new { userId = mikaId });
        Assert.Contains(post, await Posts(noor));
        Assert.DoesNotContain("somebody has reported it", await PhotosPage.Open(host, client));
        // Reported by a user who is signed out.
        Assert.NotNull(await Ask("api/v1/posts/report", null, new { reportedObjectId = post, reportReason = "Other" }));
        Assert.Contains("somebody has reported it", await PhotosPage.Open(host, client));
        Assert.Contains(post, await Posts(noor));
        await Ask("api/v1/posts/report", noor, new { reportedObjectId = post, reportReason = "Other" });
        Assert.DoesNotContain(post, await Posts(noor));

        host.Find<IdentityService>().Accounts.Delete(host.Find<IdentityService>().Accounts.Find(mikaId)!);
        Assert.Empty(await Ask("api/v1/albums/batch", null, new { albumIds = new[] { post } }) ?? new JArray());
        Assert.DoesNotContain(Directory.EnumerateFiles(Path.Combine(folder, "community")),
            file => file.Contains(post, StringComparison.Ordinal));
    }

    [Fact]
    public async Task Blocked_people_are_listed_by_their_present_names_the_latest_first()
    {
        foreach (var (id, name) in new[] { ("pixi", "Pixi"), (mikaId, "Mika"), ("tilda", "Tilda") })
            await Ask("api/v1/user/block", noor, new { userId = id, userName = name });
        var accounts = host.Find<IdentityService>().Accounts;
        accounts.Save(accounts.Find(mikaId)! with { Nickname = "Captain Mika" });
        Assert.Equal(["Tilda", "Captain Mika", "Pixi"],
            (await Ask("api/v1/user/blocked-users", noor))!.Select(static person => (string?)person["userName"]));
    }

    [Fact]
    public async Task Photos_are_hidden_while_their_account_may_not_share_any()
    {
        var post = await Share("My bridge", "bridges_en-gb");
        await Judge(post, "yes");
        var picture = $"{host.AddressOf("community")}/pictures/{post}/small";
        Assert.Equal((true, HttpStatusCode.OK), ((await Posts(noor)).Contains(post), (await client.GetAsync(picture)).StatusCode));

        var accounts = host.Find<IdentityService>().Accounts;
        accounts.Save(accounts.Find(mikaId)! with { MaySharePhotos = false });
        Assert.Equal((false, HttpStatusCode.NotFound), ((await Posts(noor)).Contains(post), (await client.GetAsync(picture)).StatusCode));
        Assert.Empty((await Ask("api/v1/albums/batch", null, new { albumIds = new[] { post } }))!);
        Assert.DoesNotContain(post, await PhotosPage.Open(host, client));
        Assert.Equal("Hidden", (string?)(await Progress(post))!["status"]); // which is no verdict on the photo

        accounts.Save(accounts.Find(mikaId)! with { MaySharePhotos = true });
        Assert.Contains(post, await Posts(noor));
        Assert.Equal("Approved", (string?)(await Progress(post))!["status"]);
    }

    [Fact]
    public async Task A_rejected_photo_tells_why_and_is_looked_at_once_more()
    {
        var post = await Share("A tower", null);
        await Judge(post, "no");
        var told = await Progress(post);
        Assert.Equal("Rejected", (string?)told!["status"]);
        // Grown-ups still see it on their page, but it has no address that a child could find in the browser.
        var seen = (await PhotosPage.Open(host, client)).Split(post)[^1];
        Assert.StartsWith("data:image/webp;base64,", seen.Split("<img src=\"")[1]);
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync($"{host.AddressOf("community")}/pictures/{post}/small")).StatusCode);
        Assert.Contains("person", (string?)told["rejectionReasons"]![0]);
        Assert.Null(await Ask("api/v1/posts/appeal", noor, new { albumId = post })); // the post belongs to another user
        Assert.NotNull(await Ask("api/v1/posts/appeal", mika, new { albumId = post }));
        told = await Progress(post);
        Assert.Equal(("PendingModeration", true), ((string?)told!["status"], (bool)told["isAppealed"]!));
        Assert.Contains("asks for another look", await PhotosPage.Open(host, client));
        await Judge(post, "no");
        Assert.Null(await Ask("api/v1/posts/appeal", mika, new { albumId = post }));
    }

    [Fact]
    public async Task A_photo_that_is_sent_again_because_the_answer_was_lost_is_shared_once()
    {
        var id = $"{Guid.NewGuid()}";
        var post = Post("Mill", Photo(), null, id);
        for (var i = 0; i < 2; i++)
            Assert.All(await Task.WhenAll(Enumerable.Range(0, 4).Select(_ => Ask("api/v1/posts", mika, post))), // one may still be under way
                answer => Assert.Equal(id, (string?)answer?["id"]));
        Assert.Single((await PhotosPage.Open(host, client)).Split(id + "\">")[1..]);
        Assert.NotNull((string?)(await Progress(id))!["status"]);
        // Others learn only that it is there, and cannot replace it.
        Assert.Null((string?)(await Ask($"api/v1/posts/{id}/moderation-progress", noor))!["status"]);
        Assert.Equal(HttpStatusCode.Conflict, (await Send("api/v1/posts", noor, Post("Mine", Photo(), null, id))).StatusCode);
        Assert.Equal("Gone", (string?)(await Progress($"{Guid.NewGuid()}"))!["status"]);
    }

    [Fact]
    public async Task While_the_clock_stands_back_photos_are_shown_and_wait_no_longer_than_usual_and_later_they_keep_their_date()
    {
        var begun = DateTime.UtcNow;
        var (post, sharedAt) = (await Share("Mill", null), begun.AddYears(2));
        var file = Path.Combine(folder, "community", "community.json");
        var stored = JObject.Parse(await File.ReadAllTextAsync(file));
        stored["Posts"]![0]!["SharedAt"] = sharedAt;
        await File.WriteAllTextAsync(file, $"{stored}");
        await Posts(noor);
        var kept = JObject.Parse(await File.ReadAllTextAsync(file))["Posts"]![0]!;
        Assert.Equal(sharedAt, (DateTime)kept["SharedAt"]!);
        Assert.InRange((DateTime)kept["WaitingSince"]!, begun, DateTime.UtcNow);

        await Judge(post, "yes");
        var until = Uri.EscapeDataString(DateTime.Now.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture));
        Assert.Contains(await Ask($"api/v1/posts?pageSize=100&dateTo={until}", noor) ?? new JArray(), one => (string?)one["id"] == post);
    }

    [Fact]
    public async Task A_reported_photo_stays_hidden_for_the_child_even_if_a_grown_up_finds_nothing_wrong()
    {
        var (own, packaged) = (await Share("A tower", null), (await Posts(noor))[0]!);
        await Judge(own, "yes");
        var accounts = host.Find<IdentityService>().Accounts;
        accounts.Save(accounts.Find(mikaId)! with { MaySharePhotos = false }); // nobody sees the tower when the report arrives
        foreach (var post in new[] { own, packaged, $"{Guid.NewGuid()}" }) // the last one is gone by now
            Assert.NotNull(await Ask("api/v1/posts/report", noor, new { reportedObjectId = post, reportReason = "Other" }));
        accounts.Save(accounts.Find(mikaId)! with { MaySharePhotos = true });
        Assert.Equal(2, (await PhotosPage.Open(host, client)).Split("somebody has reported it").Length - 1);
        await Judge(own, "yes");
        await Judge(packaged, "no");
        await Ask("api/v1/posts/report", noor, new { reportedObjectId = own, reportReason = "Other" }); // the first answer was lost
        Assert.DoesNotContain("somebody has reported it", await PhotosPage.Open(host, client));
        Assert.Equal(new[] { own, packaged }.Order(StringComparer.Ordinal),
            (await Ask("api/v1/user/reported-posts", noor))!.Select(post => (string?)post).Order(StringComparer.Ordinal));
        Assert.DoesNotContain(own, await Posts(noor));
        var (seen, picture) = (await Posts(mika), $"{host.AddressOf("community")}/pictures/{packaged}/small");
        Assert.Equal((true, false), (seen.Contains(own), seen.Contains(packaged)));
        Assert.Equal(HttpStatusCode.NotFound, (await client.GetAsync(picture)).StatusCode);
        await Judge(packaged, "yes");
        Assert.Contains(packaged, await Posts(mika));
    }

    [Fact]
    public async Task Nothing_goes_out_without_consent_or_that_is_no_picture()
    {
        Assert.Equal(HttpStatusCode.Unauthorized, (await Send("api/v1/posts", null, Post("A", Photo(), null))).StatusCode);
        Assert.Equal(HttpStatusCode.BadRequest,
            (await Send("api/v1/posts", mika, Post("A", "<svg onload='x'>"u8.ToArray(), null))).StatusCode);
        var accounts = host.Find<IdentityService>().Accounts;
        accounts.Save(accounts.Find(noorId)! with { Consents = [] });
        Assert.False((bool)(await Ask("api/v1/user/permissions", noor))!["canPost"]!);
        Assert.Equal(HttpStatusCode.Forbidden, (await Send("api/v1/posts", noor, Post("A", Photo(), null))).StatusCode);

        // A child finds the page in the browser, and guesses.
        var page = host.AddressOf("community") + "/";
        Assert.DoesNotContain("name=\"key\"", await client.GetStringAsync(page));
        var post = await Share(Unsure, null);
        using var form = new FormUrlEncodedContent([new("key", "guessed"), new("post", post), new("decision", "yes")]);
        using var answer = await client.PostAsync(page, form);
        Assert.DoesNotContain("name=\"key\"", await answer.Content.ReadAsStringAsync());
        Assert.NotEqual("Approved", (string?)(await Progress(post))!["status"]);
    }

    [Theory]
    [InlineData("community", "api/v1/posts")]
    [InlineData("community", "api/v1/user/block")]
    [InlineData("community", "api/v1/reactions/add")]
    [InlineData("states", "api/v1/state")]
    public async Task What_still_arrives_while_its_account_is_deleted_leaves_nothing(string service, string path)
    {
        var post = await Share("My bridge", null);
        await Judge(post, "yes");
        var files = Directory.GetFiles(folder, "*.webp", SearchOption.AllDirectories);
        var accounts = host.Find<IdentityService>().Accounts;
        var body = JObject.FromObject(Post("My tower", Photo(), null));
        body.Merge(JObject.FromObject(new { userId = mikaId, postId = post, reactionType = "LIKE", experience = "a" }));
        body.Merge(JObject.FromObject(new { stateType = "b", content = new { } }));
        // The service asks for the body once it knows whose it is.
        using var patient = new HttpClient(new SocketsHttpHandler { Expect100ContinueTimeout = TimeSpan.FromMinutes(1) });
        using var request = new HttpRequestMessage(HttpMethod.Post, $"{host.AddressOf(service)}/{path}");
        request.Content = new LateContent(body, () => accounts.Delete(accounts.Find(noorId)!));
        (request.Headers.Authorization, request.Headers.ExpectContinue) = (new("Bearer", noor), true);
        using (await patient.SendAsync(request))
        {
            Assert.Null(accounts.Find(noorId));
            Assert.Equal(files, Directory.GetFiles(folder, "*.webp", SearchOption.AllDirectories));
            foreach (var file in Directory.GetFiles(folder, "*.json", SearchOption.AllDirectories))
                if (Path.GetFileName(file) != "sign-ins.json") Assert.DoesNotContain(noorId, file + await File.ReadAllTextAsync(file));
        }
    }

    [Fact]
    public void A_photo_without_a_decision_is_shown_after_a_while_unless_its_title_tells_too_much()
    {
        var shared = new DateTime(2026, 5, 1, 12, 0, 0, DateTimeKind.Utc);
        var cases = new[] { ("Tower 81201", "Approved"), ("Call 0171 234 5678", "Rejected"), ("mail me@example.com", "Rejected"),
            ("look at www.example.com", "Rejected") };
        foreach (var (title, status) in cases)
        {
            var post = new Community.Post("1", "2", title, shared, null);
            Assert.Equal("PendingModeration", post.Judge(shared.AddSeconds(4)).Status);
            Assert.Equal("InModeration", post.Judge(shared.AddSeconds(19)).Status);
            Assert.Equal(status, post.Judge(shared.AddSeconds(21)).Status);
            // Once it was refused, only a grown-up can decide.
            Assert.Equal("PendingModeration", (post with { AppealedAt = shared.AddSeconds(30) }).Judge(shared.AddYears(1)).Status);
        }
    }

    [Fact]
    public async Task Sample_posts_lie_in_the_last_week_in_the_readers_language_with_pictures_of_their_makers()
    {
        var now = DateTime.Now;
        client.DefaultRequestHeaders.Add("Accept-Language", "de-de");
        var posts = (await Ask(FormattableString.Invariant(
            $"api/v1/posts?pageSize=100&dateFrom={now.AddHours(-168):yyyy-MM-dd HH:mm:ss}&dateTo={now:yyyy-MM-dd HH:mm:ss}"), null))!;
        Assert.True(posts.Count() > 24);
        Assert.Contains(posts, post => (string?)post["title"] == "Leuchtturm");
        foreach (var post in posts)
        {
            Assert.True(Guid.TryParse((string?)post["id"], out _));
            Assert.Equal(HttpStatusCode.OK,
                (await client.GetAsync($"{host.AddressOf("avatars")}/api/avatar/{post["userData"]!["puid"]}/Head")).StatusCode);
        }
        Assert.NotEmpty(await client.GetByteArrayAsync((string?)posts[0]!.SelectToken("images[0].imageUrls.medium.url")));
        Assert.StartsWith("Bau ", (string?)(await Ask("api/v1/weekly/challenge", null))!["title"]);
    }

    [Fact]
    public void Each_week_has_another_challenge_with_a_picture_and_posts()
    {
        var all = Community.Challenge.ReadAll();
        var monday = new DateTime(2026, 5, 4);
        var weeks = all.Select((_, week) => Community.Challenge.OfWeek(all, monday.AddDays(7 * week))!).ToArray();
        Assert.Equal(all.Count, weeks.Distinct().Count());
        Assert.Equal(weeks[0], Community.Challenge.OfWeek(all, monday.AddDays(6.9)));
        Assert.All(weeks, static one => Assert.True(File.Exists(one.Photo)));
        Assert.NotEqual(Community.Challenge.InWeek("bridges", monday), Community.Challenge.InWeek("bridges", monday.AddDays(7 * all.Count)));
        Assert.Empty(weeks.Select(static one => one.Id).Except(Community.SamplePost.ReadAll().Select(static post => post.Challenge)!));
    }

    /// <summary>Something happens before it is sent.</summary>
    private sealed class LateContent(JObject body, Action before) : HttpContent
    {
        private readonly byte[] bytes = Encoding.UTF8.GetBytes($"{body}");

        protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context)
        {
            before();
            await stream.WriteAsync(bytes);
        }

        protected override bool TryComputeLength(out long length)
        {
            length = bytes.Length;
            return true;
        }
    }

    private static byte[] Photo()
    {
        using var picture = new SKBitmap(1600, 900);
        picture.Erase(SKColors.Tomato);
        using var file = picture.Encode(SKEncodedImageFormat.Jpeg, 90);
        return file.ToArray();
    }

    private static object Post(string title, byte[] photo, string? challenge, string? id = null) =>
        new
        {
            Title = title,
            Description = "",
            CoinScore = 1,
            GameMetadata = Array.Empty<string>(),
            File = Convert.ToBase64String(photo),
            PostType = "generic",
            ChallengeId = challenge,
            PostId = id,
        };

    private async Task<string> Share(string title, string? challenge) =>
        (string)(await Ask("api/v1/posts", mika, Post(title, Photo(), challenge)))!["id"]!;
    private Task<JToken?> Progress(string post) => Ask($"api/v1/posts/{post}/moderation-progress", mika);
    private async Task<List<string?>> Posts(string token) =>
        [.. (await Ask("api/v1/posts?pageSize=100", token))!.Select(post => (string?)post["id"])];

    private async Task<JToken?> Ask(string path, string? token, object? body = null)
    {
        using var answer = await Send(path, token, body);
        return answer.IsSuccessStatusCode ? JObject.Parse(await answer.Content.ReadAsStringAsync())["data"] : null;
    }

    private Task<HttpResponseMessage> Send(string path, string? token, object? body)
    {
        var request = new HttpRequestMessage(body is null ? HttpMethod.Get : HttpMethod.Post, $"{host.AddressOf("community")}/{path}");
        if (token is not null) request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token);
        if (body is not null) request.Content = new StringContent(JObject.FromObject(body).ToString(), Encoding.UTF8, "application/json");
        return client.SendAsync(request);
    }

    /// <summary>Approves or rejects a post, as a grown-up does on the service's page.</summary>
    private Task Judge(string post, string decision) =>
        PhotosPage.Judge(host, client, post, reason: decision == "yes" ? null : "ReasonPerson");
}
