using LocalServices.Hosting;
using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Consent;

/// <summary>
/// Asks a grown-up what a child may do. The child enters the grown-up's address, but the letter opens in the browser,
/// because no mail leaves this machine. The answer is part of the child's next tokens.
/// </summary>
public sealed class ConsentService : ILocalService
{
    private const string ReturnPath = "/authresponse";
    private static readonly TimeSpan pageLifetime = TimeSpan.FromMinutes(30);

    private static readonly Markup handOver = new("""
        <script>
        const form = document.forms[0];
        form.ott.value = decodeURIComponent(location.hash.slice(1));
        history.replaceState(null, "", location.pathname);
        form.submit();
        </script>
        """);

    private ServiceContext context = null!;
    private IdentityService identity = null!;
    private Waiting<Visit> visits = null!;
    private Letters letters = null!;

    public string Name => "consent";

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        (this.context, identity) = (context, context.Other<IdentityService>());
        (visits, letters) = (new(context, pageLifetime), new(context));
        routes.MapGet("/api/v2/Flow/StartJourney", Begin);
        routes.MapGet("/getyourparents", Begin);
        routes.MapPost("/enter", (HttpRequest request) => Read(request, Enter));
        routes.MapPost("/ask", (HttpRequest request) => Read(request, Ask));
        routes.MapPost("/choose", (HttpRequest request) => Read(request, Choose));
        routes.MapPost("/back", (HttpRequest request) => Read(request, (form, texts) =>
            visits.Take(form["visit"]) is { } visit ? Page.Return(visit.ReturnUrl, ("journey", "ended")) : Page.Lost(texts)));
        routes.MapPost("/later", (HttpRequest request) => Read(request, (form, texts) =>
            visits.Take(form["visit"]) is { } visit ? Page.Return(visit.ReturnUrl, ("error", "access_denied")) : Page.Lost(texts)));
        routes.MapGet("/letters/{id}", (string id, HttpRequest request) =>
            AskForGrownUp(id, PageTexts.For(request.Headers.AcceptLanguage)));
        routes.MapPost("/letters/{id}/open", (string id, HttpRequest request) => Read(request, (form, texts) =>
            identity.GrownUpQuestion.IsAnswered(form) ? ShowLetter(id, texts) : AskForGrownUp(id, texts)));
        routes.MapPost("/letters/{id}", (string id, HttpRequest request) => Read(request, (form, texts) => Answer(id, form, texts)));
    }

    /// <summary>
    /// The visitor's one-time token is in the address's fragment, which browsers do not send to servers: a script on the
    /// page puts it into the form.
    /// </summary>
    private IResult Begin(HttpRequest request, string? clientid, string? returnUrl)
    {
        var texts = PageTexts.For(request.Headers.AcceptLanguage);
        if (clientid != IdentityService.Client || !Page.IsReturnAddress(returnUrl, ReturnPath)) return Page.Lost(texts);
        return Page.Show(texts, texts["ConsentTitle"], null, Markup.Of($"""
            <form method="post" action="{context.Address}/enter"><input type="hidden" name="returnUrl" value="{returnUrl}">
            <input type="hidden" name="ott" data-from="fragment"><button class="main">{texts["Continue"]}</button></form>{handOver}
            """));
    }

    private IResult Enter(IFormCollection form, PageTexts texts)
    {
        if (!Page.IsReturnAddress(form["returnUrl"], ReturnPath) || identity.TakeOneTimeToken(form["ott"]) is not { } account)
            return Page.Lost(texts);
        var visit = visits.Add(new(account.Id, form["returnUrl"]!));
        return account.IsAdult
            ? Page.Show(texts, texts["ConsentOwnTitle"], null,
                Form("choose", visit, Markup.Of($"""{Choice(texts, account)}<button class="main">{texts["Save"]}</button>""")))
            : Page.Show(texts, texts["ConsentTitle"], texts["ConsentText", account.Nickname], Markup.Of($"""
                {Form("ask", visit, Markup.Of($"""
                    <label>{texts["ParentEmail"]}<input name="email" type="email" required value="{account.Email}"></label><button
                        class="main">{texts["Ask"]}</button>
                    """))}
                {Form("later", visit, Markup.Of($"""<button class="quiet">{texts["Later"]}</button>"""))}
                """));
    }

    private IResult Ask(IFormCollection form, PageTexts texts)
    {
        if (visits.Find(form["visit"]) is not { } visit || identity.Accounts.Find(visit.Account) is not { } account)
            return Page.Lost(texts);
        identity.Accounts.Save(account with { Refusals = [] }); // an earlier no is asked about again
        var letter = letters.Write(account.Id, form["visit"]!);
        return Page.Show(texts, texts["AskedTitle"], texts["AskedText", form["email"].ToString()], Markup.Of($"""
            <div class="links"><a class="button" href="{context.Address}/letters/{letter.Id}">{texts["OpenLetter"]}</a></div>
            {Form("back", form["visit"]!, Markup.Of($"""<button class="main">{texts["Back"]}</button>"""))}
            """));
    }

    /// <summary>Stores the choices of a grown-up for their own account.</summary>
    private IResult Choose(IFormCollection form, PageTexts texts)
    {
        if (visits.Find(form["visit"]) is not { } visit || identity.Accounts.Find(visit.Account) is not { IsAdult: true } account)
            return Page.Lost(texts);
        visits.Take(form["visit"]);
        Keep(account, form);
        return Page.Return(visit.ReturnUrl, ("journey", "ended"));
    }

    /// <summary>The letter opens in front of the child, who must not answer it alone.</summary>
    private IResult AskForGrownUp(string id, PageTexts texts)
    {
        if (letters.Find(id) is not { } letter) return Page.Lost(texts);
        var wayBack = visits.Find(letter.Visit) is null
            ? default
            : Form("back", letter.Visit, Markup.Of($"""<button class="quiet">{texts["Back"]}</button>"""));
        return identity.GrownUpQuestion.Ask(texts, sum =>
            Markup.Of($"""<form method="post" action="{context.Address}/letters/{id}/open">{sum}</form>{wayBack}"""));
    }

    private IResult ShowLetter(string id, PageTexts texts)
    {
        if (letters.Find(id) is not { } letter || identity.Accounts.Find(letter.Account) is not { } child) return Page.Lost(texts);
        var grownUps = identity.Accounts.All.Where(account => account.IsAdult).ToArray();
        if (grownUps.Length == 0) return Page.Show(texts, texts["LetterTitle", child.Nickname], texts["NoGrownUp"]);
        return Page.Show(texts, texts["LetterTitle", child.Nickname], texts["LetterText"], Markup.Of($"""
            <form method="post" action="{context.Address}/letters/{id}">
            {identity.GrownUpQuestion.Pass()}{Choice(texts, child)}<p>{texts["Sign"]}</p>
            {Markup.Join(grownUps.Select(account => identity.Avatars.ButtonFor(account, texts)))}</form>
            """));
    }

    private IResult Answer(string id, IFormCollection form, PageTexts texts)
    {
        if (letters.Find(id) is not { } letter || identity.Accounts.Find(letter.Account) is not { } child
            || identity.Accounts.Find(form["account"]) is not { IsAdult: true } || !identity.GrownUpQuestion.HasPass(form))
            return Page.Lost(texts);
        letters.Remove(letter);
        Keep(child, form);
        // The child's app may still wait for the browser. It goes on as soon as this page loads its picture from there.
        var news = visits.Take(letter.Visit) is { } visit
            ? Markup.Of($"""<img hidden alt="" src="{Page.ReturnAddress(visit.ReturnUrl, ("journey", "ended"))}">""")
            : default;
        return Page.Show(texts, texts["ThanksTitle"], texts["ThanksText", child.Nickname], news);
    }

    private void Keep(Account account, IFormCollection form) =>
        identity.Accounts.Save(account with { MaySharePhotos = form["photos"] == "on" });

    /// <summary>The question about photos. The one about usage data is the app's own, and is not asked here.</summary>
    private static Markup Choice(PageTexts texts, Account account) => Markup.Of($"""
        <label class="check"><input type="checkbox"
            name="photos"{(account.MaySharePhotos ? new Markup(" checked") : default)}>{texts["AllowPhotos"]}</label>
        """);

    private Markup Form(string to, string visit, Markup content) => Markup.Of($"""
        <form method="post" action="{context.Address}/{to}"><input type="hidden" name="visit" value="{visit}">{content}</form>
        """);

    private static async Task<IResult> Read(HttpRequest request, Func<IFormCollection, PageTexts, IResult> answer)
    {
        var texts = PageTexts.For(request.Headers.AcceptLanguage);
        return request.HasFormContentType ? answer(await request.ReadFormAsync(), texts) : Page.Lost(texts);
    }

    private sealed record Visit(string Account, string ReturnUrl);
}
