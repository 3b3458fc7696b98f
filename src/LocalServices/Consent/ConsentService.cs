/*
 * Runs the browser flow in which a child asks a grown-up about sharing photos, or a grown-up
 * decides for their own account. The start address answers with a form; posting it to /enter opens
 * a visit, and the later button posts pass through PageVisits.Continue, which gives the handler
 * that visit. Adults come to their own choice by way of GrownUpQuestion, while children get a page
 * that writes a letter, which LetterPages lets a grown-up answer. Map fills the fields that the
 * handlers share, so it has to run before the first request.
 */
using LocalServices.Hosting;
using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Consent;

/// <summary>
/// Asks a grown-up what a child may do. The letter to them opens in the browser, because no mail leaves this machine. The answer is
/// part of the child's next tokens.
/// </summary>
public sealed class ConsentService : ILocalService
{
    /// <summary>
    /// Checked at the start and again on /enter, because the return address makes a round trip
    /// through the browser in a hidden field.
    /// </summary>
    private const string ReturnPath = "/authresponse";

    /// <summary>
    /// Must follow the form in the page, since document.forms[0] is looked up as soon as the script
    /// runs. The slice drops the leading #, so "#a%2Fb" puts "a/b" into the field. The fragment is
    /// taken out of the address bar before the form is sent, so that the token does not stay in the
    /// history. Without a fragment the form is left for the visitor to send.
    /// </summary>
    private static readonly Markup handOver = new("""
        <script>
        const form = document.forms[0];
        form.ott.value = decodeURIComponent(location.hash.slice(1));
        history.replaceState(null, "", location.pathname + location.search);
        if (form.ott.value) form.submit();
        </script>
        """);

    private ServiceContext context = null!;
    private IdentityService identity = null!;
    private PageVisits visits = null!;
    private Letters letters = null!;
    private LetterPages letterPages = null!;

    public string Name => "consent";

    /// <summary>
    /// The order matters: PageVisits needs the accounts of the identity service, and LetterPages
    /// needs the visits and letters made just before it.
    /// </summary>
    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        (this.context, identity) = (context, context.Other<IdentityService>());
        (visits, letters) = (new(context, identity.Accounts), new(context));
        letterPages = new(context, identity, letters, visits);
        visits.Map(routes);
        letterPages.Map(routes);
        routes.MapGet("/api/v2/Flow/StartJourney", Begin);
        routes.MapGet("/getyourparents", Begin);
        routes.MapPost("/enter", Enter);
        // The grown-up question for an own choice posts here, and Ask opens it again with what was
        // sent.
        routes.MapPost("/own", (HttpRequest http) => visits.Continue(http, Ask));
        routes.MapPost("/choose", (HttpRequest http) => visits.Continue(http, Choose));
        routes.MapPost("/ask", (HttpRequest http) => visits.Continue(http, FetchGrownUp));
        routes.MapPost("/back", (HttpRequest http) => visits.Continue(http, Leave));
        // Nothing is saved on this way out; the app learns of it as access_denied.
        routes.MapPost("/later",
            (HttpRequest http) => visits.Continue(http, visit => visit.End(visit.Texts["Unchanged"], ("error", "access_denied"))));
    }

    /// <summary>
    /// The visitor's one-time token is in the address's fragment, which browsers do not send to servers: a script on the
    /// page puts it into the form.
    /// </summary>
    private IResult Begin(HttpRequest http, string? clientid, string? returnUrl)
    {
        var texts = PageTexts.For(http);
        if (clientid != IdentityService.Client || !Page.IsReturnAddress(returnUrl, ReturnPath)) return Page.Lost(texts);
        // The field stays empty until the script fills it. Where scripts do not run, the button
        // still sends the form, and Enter then asks for a name instead.
        var fields = Markup.Of($"""
            <input type="hidden" name="ott" data-from="fragment"><button class="main">{texts["Continue"]}</button>
            """);
        return Page.Show(texts, texts["ConsentTitle"], null, Markup.Of($"{EnterForm(texts, returnUrl!, fields)}{handOver}"));
    }

    private async Task<IResult> Enter(HttpRequest http)
    {
        // Reading a form from a body of another type would throw, so such a post counts as an
        // empty form. Missing fields become empty strings, not null.
        var (texts, form) = (PageTexts.For(http), http.HasFormContentType ? await http.ReadFormAsync() : FormCollection.Empty);
        var (returnUrl, token) = ($"{form["returnUrl"]}", $"{form["ott"]}");
        if (!Page.IsReturnAddress(returnUrl, ReturnPath)) return Page.Lost(texts);
        if (token.Length > 0)
            return visits.BeginFor(() => identity.TakeOneTimeToken(token), http, new(token, returnUrl, texts.Locale), AskFromApp, Ask);

        // A browser without scripts does not bring the token.
        if (identity.Accounts.Find(form["account"]) is not { } account)
            return Page.Show(texts, texts["ConsentTitle"], texts["PickName"], EnterForm(texts, returnUrl,
                Markup.Join(identity.Accounts.All.Select(one => identity.Avatars.ButtonFor(one, texts)))));
        // There is no token to name this visit, so it gets a random id. It begins with Ask and not
        // AskFromApp, so an adult picked by name does not profit from a recent log-in in the app.
        return visits.Begin(http, new($"{Guid.NewGuid()}", returnUrl, texts.Locale) { AccountId = account.Id }, Ask);
    }

    /// <summary>Children have to ask somebody. Grown-ups choose for themselves.</summary>
    private IResult Ask(PageVisit visit) => visit.Account is { IsAdult: true }
        ? identity.GrownUpQuestion.Open(OwnChoice(visit), visit.Sent, () => ShowOwnChoice(visit))
        : AskChild(visit);

    /// <summary>A child may have the app that a grown-up has logged in to.</summary>
    private IResult AskFromApp(PageVisit visit) =>
        visit.Account is { IsAdult: true } account && identity.GrownUpQuestion.HasJustComeIn(account.Id)
            ? identity.GrownUpQuestion.Open(OwnChoice(visit), () => ShowOwnChoice(visit))
            : Ask(visit);

    /// <summary>
    /// Also reached when the visit has no account, because Ask sends everybody here who is not
    /// known to be an adult; that case ends on the lost page.
    /// </summary>
    private static IResult AskChild(PageVisit visit) => visit is not { Account: { } account, Texts: var texts } ? Page.Lost(visit.Texts)
        : Page.Show(texts, texts["ConsentTitle"], texts["ConsentText", account.Nickname],
            Markup.Of($"{visit.Button("ask", "Ask", "main")}{visit.Button("later", "Later", "quiet")}"));

    /// <summary>
    /// Shown once the grown-up question lets the visitor through, and again when the form came back
    /// without a yes or no.
    /// </summary>
    private static IResult ShowOwnChoice(PageVisit visit) =>
        Page.Show(visit.Texts, visit.Texts["ConsentOwnTitle"], visit.Texts["LetterText"],
            Markup.Of($"{visit.Form("choose", PhotoChoice.Buttons(visit.Texts))}{visit.Button("later", "Later", "quiet")}"));

    /// <summary>
    /// Ask, AskFromApp and Choose have to open the same matter, so it is put together in one place.
    /// Its name is the route that Map ties to Ask.
    /// </summary>
    private static GrownUpQuestion.Matter OwnChoice(PageVisit visit) => visit.Matter("own", visit.Button("later", "Later", "quiet"));

    /// <summary>Stores the choice of a grown-up for their own account.</summary>
    private IResult Choose(PageVisit visit)
    {
        // The account is checked again because /choose can be posted to directly; a child's visit
        // must not store a choice of its own.
        if (visit is not { Account: { IsAdult: true } account, Sent: { } form }) return Page.Lost(visit.Texts);
        // Saving happens inside the callback, so it depends on the grown-up question being passed
        // for this very post, not just for the page before.
        return identity.GrownUpQuestion.Open(OwnChoice(visit), form, () =>
        {
            if (PhotoChoice.Read(form) is not { } isAllowed) return ShowOwnChoice(visit);
            identity.Accounts.Save(account with { MaySharePhotos = isAllowed });
            return visit.End(PhotoChoice.Thank(visit.Texts, account, isAllowed), ("journey", "ended"));
        });
    }

    private IResult FetchGrownUp(PageVisit visit)
    {
        if (visit.Account is not { } account) return Page.Lost(visit.Texts);
        identity.Accounts.Save(account with { Refusals = [] }); // an earlier no is asked about again
        // Writing again keeps the id of a letter that is still valid, so an address opened earlier
        // goes on working. The letter then points to this visit, has no answer and runs for seven
        // days from now.
        return ShowLetter(visit, letters.Write(account.Id, visit.Request.Id), "Asked", visit.Button("back", "Back", "quiet"));
    }

    private IResult Leave(PageVisit visit)
    {
        identity.GrownUpQuestion.Leave(visit.Sent); // somebody may have opened the letter
        // Only the visit ends here. The letter stays stored and can be answered later, which is
        // why its address is shown once more, now without a way back. If it has expired meanwhile,
        // the visit is not ended and the lost page appears.
        return letters.From(visit.Account?.Id) is { } letter
            ? visit.End(ShowLetter(visit, letter, "AskedLeft", default), ("journey", "ended"))
            : Page.Lost(visit.Texts);
    }

    /// <summary>Says where the letter opens.</summary>
    private IResult ShowLetter(PageVisit visit, Letter letter, string term, Markup wayBack) =>
        Page.Show(visit.Texts, visit.Texts[term + "Title"], visit.Texts[term + "Text"], Markup.Of($"""
            <div class="links"><a class="button main"
                href="{letterPages.AddressOf(letter, visit.Texts)}">{visit.Texts["OpenLetter"]}</a></div>
            {wayBack}
            """));

    /// <summary>
    /// Wraps either the token field or the buttons with names. No visit exists yet that could
    /// remember the return address, so the form carries it.
    /// </summary>
    private Markup EnterForm(PageTexts texts, string returnUrl, Markup content) => Markup.Of($"""
        <form method="post" action="{texts.Lead(context.Address + "/enter")}"><input
            type="hidden" name="returnUrl" value="{returnUrl}">{content}</form>
        """);
}
