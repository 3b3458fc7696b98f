using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using LocalServices.Hosting;
using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace LocalServices.Community;

/// <summary>
/// What people share: posts, the weekly challenge, reactions, and lists of blocked people. Each photo is checked before
/// others see it: by a grown-up on the page at the service's address, or automatically after <see cref="Post.Look"/>.
/// </summary>
public sealed class CommunityService : ILocalService
{
    private const int MostBytes = 20_000_000, SmallBody = 100_000, LongestTitle = 100, MostAsked = 500;
    private const string SignedOut = "somebody";
    private const string TimeFormat = "yyyy-MM-dd HH:mm:ss";
    private static readonly string[] reactions = ["COOL", "LIKE", "LOL", "LOVE", "MAGIC", "PARTY", "WOW", "YOU_ROCK"];

    /// <summary>
    /// Judged photos stay where they are: no other one must come to lie under the pointer. What is decided elsewhere shows here as well.
    /// </summary>
    private static readonly Markup judgeInPlace = new("""
        <script>
        let last; // answers come in their order: an old one must not undo a new one
        const send = (form, submitter) => {
          const body = new URLSearchParams(new FormData(form, submitter));
          if (!submitter) body.append("unasked", "");
          return last = Promise.resolve(last).then(async () => {
            const answer = await fetch(form.action, { method: "POST", body }).then(answer => answer.text());
            const page = new DOMParser().parseFromString(answer, "text/html"), key = page.querySelector(".photo ~ [name=key]");
            if (!key) return "another page";
            for (const photo of document.querySelectorAll(".photo")) {
              const old = photo.querySelector(".verdict"), verdict = page.getElementById(photo.id)?.querySelector(".verdict");
              photo.style.visibility = verdict ? "" : "hidden"; // nobody may see it any more
              if (!verdict) continue;
              if (!submitter || !form.contains(photo)) verdict.lastElementChild.open = old.lastElementChild.open;
              if (verdict.innerHTML !== old.innerHTML) old.replaceWith(verdict);
            }
            for (const field of document.getElementsByName("key")) field.value = key.value;
            const { dataset } = page.querySelector("[data-left]");
            left = dataset.left;
            if (submitter) remember(dataset.typed);
            return "done";
          }).catch(() => "no answer");
        };
        addEventListener("submit", async event => {
          event.preventDefault();
          const { target: form, submitter } = event, { name, value } = submitter;
          if (await send(form, submitter) === "done") {
            localStorage.judged = Date.now(); // tells the other tabs
            return;
          }
          form.append(Object.assign(document.createElement("input"), { type: "hidden", name, value }));
          form.submit();
        });
        const refresh = async () => {
          const [form] = document.forms;
          if (!document.hidden && (!form || await send(form) === "another page")) location.reload();
        };
        addEventListener("storage", refresh);
        addEventListener("visibilitychange", refresh);
        // The browser looks at the top of the photo a frame after all pictures have come. What is to be decided stands below.
        addEventListener("load", () => requestAnimationFrame(() =>
          document.querySelector("[autofocus] .verdict")?.scrollIntoView({ block: "nearest" })));
        // Below the window's edge nobody would see that a photo is refused only with a reason.
        addEventListener("toggle", ({ target: reasons }) => {
          if (reasons.open && reasons.contains(document.activeElement)) reasons.scrollIntoView({ block: "nearest" });
        }, true);
        </script>
        """);

    private readonly Lazy<IReadOnlyList<SamplePost>> samples = new(SamplePost.ReadAll);
    private readonly Lazy<IReadOnlyList<Challenge>> challenges = new(Challenge.ReadAll);
    private ServiceContext context = null!;
    private IdentityService identity = null!;
    private CommunityStore store = null!;
    private PostPictures pictures = null!;

    /// <summary>Here grown-ups judge photos.</summary>
    private GrownUpPage page = null!;

    public string Name => "community";

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        this.context = context;
        identity = context.Other<IdentityService>();
        store = new(context);
        pictures = new(context);
        page = new(identity, context.Address, ShowPhotos, form =>
        {
            Judge(form);
            return false; // there may be further photos
        }, "post", "reason");
        identity.Accounts.Deleted += Forget;

        routes.MapGet("/api/v1/posts",
            (HttpRequest request, int? pageSize, string? dateFrom, string? dateTo) => List(request, pageSize, dateFrom, dateTo, _ => true));
        routes.MapGet("/api/v1/weekly/challenge/contributions",
            (HttpRequest request, int? pageSize, string? dateFrom, string? dateTo, string? challengeId) =>
                List(request, pageSize, dateFrom, dateTo,
                    shown => shown.Challenge is { } one && one == (Challenge.IdOf(challengeId, context.UtcNow) ?? one)));
        routes.MapPost("/api/v1/albums/batch", (HttpRequest request) => JsonBody.Read(request, SmallBody, sent =>
        {
            var all = All(request).ToDictionary(shown => shown.Id);
            return Data(((sent["albumIds"] as JArray)?.Take(MostAsked).Select(id => $"{id}") ?? []).Select(id => all.GetValueOrDefault(id))
                .OfType<Shown>().Select(shown => Describe(shown, Locale(request))));
        }));
        routes.MapGet("/api/v1/weekly/challenge", ShowChallenge);
        routes.MapPost("/api/v1/posts", (HttpRequest request) => Read(request, Share, MostBytes));
        routes.MapGet("/api/v1/posts/{id}/moderation-progress",
            (HttpRequest request, string id) => ForAccount(request, account => TellProgress(account, id, PageTexts.For(request))));
        routes.MapPost("/api/v1/posts/appeal", (HttpRequest request) => Read(request, Appeal));
        routes.MapPost("/api/v1/posts/report",
            (HttpRequest request) => JsonBody.Read(request, SmallBody, sent => Report(identity.AccountOf(request), sent)));

        routes.MapGet("/api/v1/user/permissions",
            (HttpRequest request) => ForAccount(request,
                account => Data(new { canPost = account.MaySharePhotos })));
        routes.MapGet("/api/v1/user/blocked-users", (HttpRequest request) => ForAccount(request, account =>
            Data(store.Read(all => all.Blocked.GetValueOrDefault(account.Id)?.ToArray() ?? []).AsEnumerable().Reverse() // the latest first
                .Select(person => new
                {
                    userId = person.UserId,
                    userName = identity.Accounts.Find(person.UserId)?.Nickname ?? person.UserName,
                }))));
        routes.MapGet("/api/v1/user/reported-posts", (HttpRequest request) => ForAccount(request, account =>
            Data(store.Read(all => all.Reports.Where(pair => pair.Value.Contains(account.Id)).Select(pair => pair.Key).ToArray()))));
        routes.MapPost("/api/v1/user/block", (HttpRequest request) => Read(request, (account, sent) => Block(account, sent, true)));
        routes.MapPost("/api/v1/user/unblock", (HttpRequest request) => Read(request, (account, sent) => Block(account, sent, false)));

        routes.MapPost("/api/v1/reactions/add", (HttpRequest request) => Read(request, React));
        routes.MapPost("/api/v1/reactions/remove", (HttpRequest request) => Read(request, (account, sent) =>
        {
            store.Change(all => all.Reactions.GetValueOrDefault($"{sent["postId"]}")?.Remove(account.Id));
            return Data(new { postId = (string?)sent["postId"] });
        }));
        routes.MapGet("/api/v1/reactions/{id}",
            (string id) => Find(id) is { } post ? Data(new { postId = id, reactionsCount = Count(post) }) : Results.NotFound());
        routes.MapGet("/api/v1/reactions/my/{id}",
            (HttpRequest request, string id) => ForAccount(request, account => Find(id) is not { } post ? Results.NotFound()
                : Data(new
                {
                    postId = id,
                    isReacted = store.Read(all => all.Reactions.GetValueOrDefault(id)?.ContainsKey(account.Id) == true),
                    reactionsCount = Count(post),
                })));

        routes.MapGet("/pictures/{id}/{size}", (string id, string size) =>
            challenges.Value.All(one => one.Id != id) && Find(id) is null ? Results.NotFound() : pictures.Show(id, size, DrawingOf(id)));
        page.Map(routes);
    }

    /// <summary>The picture for the author of a packaged post, who has no account.</summary>
    internal string? AvatarOf(string user) =>
        samples.Value.Any(post => IdOf(post.Author) == user)
            ? AvatarPictures.Names[user.Sum(static letter => letter) % AvatarPictures.Names.Length]
            : null;

    /// <summary>A post as others see it, whether it is packaged or an account has shared it.</summary>
    private sealed record Shown(string Id, Func<string, string> Title, string Owner, string OwnerName, DateTime SharedAt,
        string? Challenge, int Likes);

    private IEnumerable<Shown> All(HttpRequest request)
    {
        var (reader, now) = (identity.AccountOf(request)?.Id ?? "", context.UtcNow);
        var names = NamesOfSharing();
        var (posts, blocked, hidden) = store.Read(all =>
            (all.Posts.ToArray(), all.Blocked.GetValueOrDefault(reader)?.Select(person => person.UserId).ToHashSet() ?? [],
                all.Reports.Where(pair => pair.Value.Contains(reader)).Select(pair => pair.Key).Concat(all.Hidden).ToHashSet()));
        return samples.Value.Select(post => new Shown(post.Id, locale => post.Title.GetValueOrDefault(locale) ?? post.Title["en-GB"],
            IdOf(post.Author), post.Author, now.AddDays(-post.DaysAgo), InWeek(post.Challenge, now), post.Likes))
            .Concat(posts.Where(post => post.Judge(now).Status == "Approved" && names.ContainsKey(post.Owner))
                // A clock that was set back hides no photos, even if the request was long on its way.
                .Select(post => new Shown(post.Id, _ => post.Title, post.Owner, names[post.Owner],
                    post.SharedAt < now ? post.SharedAt : post.BeganWaiting, InWeek(post.Challenge, post.SharedAt), 0)))
            .Where(shown => !blocked.Contains(shown.Owner) && !hidden.Contains(shown.Id));

        static string? InWeek(string? challenge, DateTime time) => challenge is null ? null : Challenge.InWeek(challenge, time);
    }

    /// <summary>The nicknames by account, without the accounts whose photos no others may see any more.</summary>
    private Dictionary<string, string> NamesOfSharing() => identity.Accounts.All.Where(account => account.MaySharePhotos)
        .ToDictionary(account => account.Id, account => account.Nickname);

    private SamplePost? SampleOf(string id) => samples.Value.FirstOrDefault(post => post.Id == id);

    /// <summary>Null for the photos of accounts.</summary>
    private string? DrawingOf(string id) => challenges.Value.FirstOrDefault(one => one.Id == id)?.Photo ?? SampleOf(id)?.Photo;

    /// <summary>What people without an account see.</summary>
    private IEnumerable<Shown> Public() => All(new DefaultHttpContext().Request);

    /// <summary>The post, if others may see it.</summary>
    private Shown? Find(string id) => Public().FirstOrDefault(shown => shown.Id == id);

    private IResult List(HttpRequest request, int? pageSize, string? from, string? to, Func<Shown, bool> isWanted)
    {
        var (begin, end) = (Time(from) ?? DateTime.MinValue, Time(to)?.AddSeconds(1) ?? DateTime.MaxValue);
        return Data(All(request).Where(shown => shown.SharedAt >= begin && shown.SharedAt <= end && isWanted(shown))
            .OrderByDescending(shown => shown.SharedAt)
            .Take(Math.Clamp(pageSize ?? 20, 1, 100)).Select(shown => Describe(shown, Locale(request))));

        // Apps send local times.
        static DateTime? Time(string? text) =>
            DateTime.TryParseExact(text, TimeFormat, CultureInfo.InvariantCulture,
                DateTimeStyles.AssumeLocal | DateTimeStyles.AdjustToUniversal, out var time) ? time : null;
    }

    private object Describe(Shown shown, string locale) => new
    {
        title = shown.Title(locale),
        id = shown.Id,
        images = new[] { new { imageUrls = new
        {
            medium = new { url = PictureOf(shown.Id, PostPictures.Medium) },
            small = new { url = PictureOf(shown.Id, PostPictures.Small) },
        } } },
        userData = new { puid = shown.Owner, displayName = shown.OwnerName },
        systemTags = shown.Challenge is { } id ? new[] { Challenge.NameFor(id, locale) } : [],
    };

    private IResult ShowChallenge(HttpRequest request)
    {
        if (Challenge.OfWeek(challenges.Value, context.UtcNow) is not { } now) return Results.NotFound();
        var locale = Locale(request);
        return Data(new
        {
            challengeId = Challenge.NameFor(Challenge.InWeek(now.Id, context.UtcNow), locale),
            title = now.Title.GetValueOrDefault(locale) ?? now.Title["en-GB"],
            body = now.Body.GetValueOrDefault(locale) ?? now.Body["en-GB"],
            imageUrl = PictureOf(now.Id, PostPictures.Medium),
        });
    }

    /// <summary>
    /// Apps choose the post's id: if an answer is lost, they can ask for the post, and send it again without sharing it twice.
    /// </summary>
    private IResult Share(Account account, JObject sent)
    {
        if (!account.MaySharePhotos) return Results.StatusCode(StatusCodes.Status403Forbidden);
        var id = $"{(Guid.TryParse($"{sent["PostId"]}", out var chosen) ? chosen : Guid.NewGuid())}";
        if (SampleOf(id) is not null) return Results.Conflict();
        if (store.Read(all => all.Posts.Find(post => post.Id == id)) is { } known)
            return known.Owner == account.Id ? Created(id) : Results.Conflict();
        var (title, photo) = ($"{sent["Title"]}".Trim(), new byte[$"{sent["File"]}".Length]);
        if (title.Length is 0 or > LongestTitle || !Convert.TryFromBase64String($"{sent["File"]}", photo, out var length))
            return Results.BadRequest();
        var post = new Post(id, account.Id, title, context.UtcNow, Challenge.IdOf((string?)sent["ChallengeId"], context.UtcNow));
        if (!pictures.Keep(id, photo[..length])) return Results.BadRequest();
        var answer = ChangeFor(account, all =>
        {
            if (!all.Posts.Exists(known => known.Id == id)) all.Posts.Add(post);
            return Created(id);
        });
        if (identity.Accounts.Find(account.Id) is null) pictures.Remove(id);
        return answer;
    }

    /// <summary>Keeps something of an account, unless that was deleted while the request arrived: it would stay for ever.</summary>
    private IResult ChangeFor(Account account, Func<CommunityStore.Document, IResult> change) =>
        store.Change(all => identity.Accounts.Find(account.Id) is null ? Results.Unauthorized() : change(all));

    private static IResult Created(string id) =>
        Results.Text(JsonConvert.SerializeObject(new { data = new { id } }), "application/json", statusCode: StatusCodes.Status201Created);

    /// <summary>Tells of another account's post only that it exists, and says so if there is none.</summary>
    private IResult TellProgress(Account account, string id, PageTexts texts)
    {
        if (store.Read(all => all.Posts.Find(post => post.Id == id)) is not { } post)
            return Data(new { id = (string?)null, status = "Gone" });
        if (post.Owner != account.Id) return Data(new { id });
        // Until a grown-up says yes again, nobody sees any of the account's photos; that is no verdict on this one.
        var (status, reason) = account.MaySharePhotos ? post.Judge(context.UtcNow) : ("Hidden", null);
        return Data(new
        {
            id,
            status,
            rejectionReasons = reason is null ? [] : new[] { texts[reason] },
            isAppealed = post.AppealedAt is not null,
        });
    }

    private IResult Appeal(Account account, JObject sent) => store.Change(all =>
    {
        var at = all.Posts.FindIndex(post => post.Id == $"{sent["albumId"]}" && post.Owner == account.Id);
        if (at < 0) return Results.NotFound();
        if (all.Posts[at] is not { AppealedAt: null } post || post.Judge(context.UtcNow).Status != "Rejected") return Results.Conflict();
        all.Posts[at] = post with { AppealedAt = context.UtcNow, Decision = null, Reason = null };
        return Data(new { albumId = post.Id });
    });

    /// <summary>
    /// Hides the post from the account that reports it, and puts it first on the service's page for grown-ups. Reporting
    /// needs no sign-in. A report may arrive long after it was made, when nobody sees the post any more: it counts as soon as somebody does
    /// again.
    /// </summary>
    private IResult Report(Account? account, JObject sent)
    {
        var id = $"{sent["reportedObjectId"]}";
        store.Change(all =>
        {
            if (SampleOf(id) is null && !all.Posts.Exists(post => post.Id == id)) return false; // deleted since
            var isNew = (all.Reports.TryGetValue(id, out var reports) ? reports : all.Reports[id] = []).Add(account?.Id ?? SignedOut);
            // An account's report comes again if its answer was lost: a grown-up may have looked at the photo meanwhile.
            if (isNew || account is null) all.LookedAt.Remove(id);
            return isNew;
        });
        return Data(new { albumId = id, reportReason = (string?)sent["reportReason"] });
    }

    private IResult Block(Account account, JObject sent, bool isBlocked)
    {
        var (id, name) = ($"{sent["userId"]}", $"{sent["userName"]}");
        if (id.Length is 0 or > 100 || name.Length > LongestTitle || id == account.Id) return Results.BadRequest();
        return ChangeFor(account, all =>
        {
            var people = all.Blocked.TryGetValue(account.Id, out var known) ? known : all.Blocked[account.Id] = [];
            people.RemoveAll(person => person.UserId == id);
            if (isBlocked) people.Add(new(id, name));
            return Data(new { userId = id });
        });
    }

    private IResult React(Account account, JObject sent)
    {
        var (id, type) = ($"{sent["postId"]}", $"{sent["reactionType"]}");
        if (Find(id) is not { } post) return Results.NotFound();
        if (!reactions.Contains(type)) return Results.BadRequest();
        return ChangeFor(account, all =>
        {
            (all.Reactions.TryGetValue(id, out var known) ? known : all.Reactions[id] = [])[account.Id] = type;
            return Data(new { postId = id, reactionType = type, reactionsCount = post.Likes + all.Reactions[id].Count });
        });
    }

    private int Count(Shown post) => post.Likes + store.Read(all => all.Reactions.GetValueOrDefault(post.Id)?.Count ?? 0);

    private void Forget(Account account)
    {
        var gone = store.Change(all =>
        {
            var own = all.Posts.Where(post => post.Owner == account.Id).ToArray();
            foreach (var post in own)
            {
                all.Posts.Remove(post);
                all.Reactions.Remove(post.Id);
                all.Reports.Remove(post.Id);
                all.LookedAt.Remove(post.Id);
            }
            all.Blocked.Remove(account.Id);
            foreach (var people in all.Blocked.Values) people.RemoveAll(person => person.UserId == account.Id);
            foreach (var reacted in all.Reactions.Values) reacted.Remove(account.Id);
            foreach (var reported in all.Reports.Values) reported.Remove(account.Id);
            return own;
        });
        foreach (var post in gone) pictures.Remove(post.Id);
    }

    /// <summary>
    /// The children's photos and the packaged ones that were reported or hidden, beginning with those that were reported or wait for a
    /// decision.
    /// </summary>
    private IResult ShowPhotos(PageTexts texts, IFormCollection form)
    {
        var names = NamesOfSharing();
        var (posts, reports, hidden) = store.Read(all =>
            (all.Posts.Where(post => names.ContainsKey(post.Owner)).ToArray(),
                all.Reports.Where(pair => pair.Value.Count > 0 && !all.LookedAt.Contains(pair.Key)).Select(pair => pair.Key).ToHashSet(),
                all.Hidden.ToHashSet()));
        var isPublic = Public().Select(shown => shown.Id).ToHashSet();
        var photos = posts.Select(post => (post.Id, post.Title, Author: names[post.Owner], Verdict: post.Judge(context.UtcNow),
                IsAppealed: post.AppealedAt is not null, post.SharedAt, Drawing: (string?)null))
            .Concat(samples.Value.Where(post => reports.Contains(post.Id) || hidden.Contains(post.Id))
                .Select(post => (post.Id, Title: post.Title.GetValueOrDefault(texts.Locale) ?? post.Title["en-GB"], post.Author,
                    Verdict: (Status: hidden.Contains(post.Id) ? "Rejected" : "Approved", Reason: (string?)null),
                    IsAppealed: false, SharedAt: context.UtcNow.AddDays(-post.DaysAgo), Drawing: (string?)post.Photo)))
            .ToArray();
        var loading = form.ContainsKey("post") ? "eager" : "lazy"; // pictures that come late would move the photo
        var shown = from photo in photos
                    let isReported = reports.Contains(photo.Id)
                    let isJudged = form["post"] == photo.Id // or was meant to be, before the sum came
                    let status = photo.Verdict.Status
                    let isDecided = status is "Approved" or "Rejected"
                    let state = texts[isDecided ? "Photo" + status : photo.IsAppealed ? "PhotoAppealed" : "PhotoNew"]
                        + (isReported ? " · " + texts["PhotoReported"] : "")
                    // Photos that others must not see have no address that the browser could keep.
                    let picture = isPublic.Contains(photo.Id) ? PictureOf(photo.Id, PostPictures.Small)
                        : pictures.Embed(photo.Id, PostPictures.Small, photo.Drawing)
                    orderby isReported descending, isDecided, photo.IsAppealed descending, photo.SharedAt descending
                    let focus = new Markup(isJudged ? " tabindex=\"-1\" autofocus" : "")
                    select page.Form(texts, Markup.Of($"""
                        <div id="photo-{photo.Id}" class="photo"{focus}><input type="hidden" name="post" value="{photo.Id}">
                        <img src="{picture}" loading="{loading}" alt="">
                        <div class="verdict"><p><b>{photo.Title}</b><br>{photo.Author} · {state}</p>
                        {Choices(texts, isReported ? default : photo.Verdict, isOpen: isJudged && form.ContainsKey("reason"))}</div></div>
                        """), "#photo-" + photo.Id);
        return Page.Show(texts, texts["PhotosTitle"], texts[photos.Length > 0 ? "PhotosText" : "NoPhotos"],
            Markup.Of($"{Markup.Join(shown)}{judgeInPlace}"));
    }

    /// <summary>The child is told why a photo is not shown, so each reason is a button.</summary>
    /// <param name="verdict">What need not be decided again.</param>
    /// <param name="isOpen">Whether the reasons show.</param>
    private static Markup Choices(PageTexts texts, (string? Status, string? Reason) verdict, bool isOpen)
    {
        var reasons = PostReasons.All.Select(reason => Markup.Of($"""
            <button class="quiet" name="reason" value="{reason}"{Rest(verdict == ("Rejected", reason))}>{texts[reason]}</button>
            """));
        return Markup.Of($"""
            <button class="main" name="decision" value="yes"{Rest(verdict.Status == "Approved")}>{texts["PhotoApprove"]}</button>
            <details{new Markup(isOpen ? " open" : "")}><summary
                class="danger">{texts["PhotoReject"]}</summary><p>{texts["PhotoReason"]}</p>{Markup.Join(reasons)}</details>
            """);

        static Markup Rest(bool isInForce) => new(isInForce ? " disabled" : "");
    }

    private void Judge(IFormCollection form)
    {
        var (id, isGood, reason) = ($"{form["post"]}", form["decision"] == "yes", $"{form["reason"]}");
        if (!isGood && !PostReasons.All.Contains(reason)) return;
        store.Change(all =>
        {
            if (all.Posts.FindIndex(post => post.Id == id) is >= 0 and var at)
                all.Posts[at] = all.Posts[at] with { Decision = isGood, Reason = isGood ? null : reason };
            else if (isGood) all.Hidden.Remove(id);
            else if (SampleOf(id) is not null) all.Hidden.Add(id);
            return all.Reports.ContainsKey(id) && all.LookedAt.Add(id); // who has reported it still doesn't see it
        });
    }

    /// <summary>Apps keep what they get there for ever, so a drawing that is corrected gets another address.</summary>
    private string PictureOf(string id, string size) =>
        $"{context.Address}/pictures/{id}/{size}{(DrawingOf(id) is { } drawing ? "?" + PostPictures.VersionOf(drawing) : "")}";
    private static string Locale(HttpRequest request) => PageTexts.For(request).Locale;
    private static IResult Data(object? data) => IdentityService.Json(new { data });

    /// <summary>The same author has the same identifier in every run.</summary>
    private static string IdOf(string author) => $"{new Guid(SHA256.HashData(Encoding.UTF8.GetBytes("author " + author)).AsSpan(0, 16))}";

    private IResult ForAccount(HttpRequest request, Func<Account, IResult> answer) =>
        identity.AccountOf(request) is { } account ? answer(account) : Results.Unauthorized();

    private async Task<IResult> Read(HttpRequest request, Func<Account, JObject, IResult> answer, int mostBytes = SmallBody) =>
        identity.AccountOf(request) is { } account
            ? await JsonBody.Read(request, mostBytes, sent => answer(account, sent))
            : Results.Unauthorized();
}
