using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Http;
using static LocalServices.Identity.IdentityService;

namespace LocalServices.Identity;

/// <summary>
/// A user's visit to the provider's pages. Every form carries the id under which the app's request is kept: other web pages
/// do not know it, and cannot send forms in the visitor's name.
/// </summary>
internal sealed class PageVisit(string address, string id, Request request, IFormCollection? form, AccountStore accounts, Action end)
{
    public Request Request => request;

    /// <summary>What the visitor has sent with the page before; null on the first one.</summary>
    public IFormCollection? Sent => form;
    public PageTexts Texts { get; } = PageTexts.For(request.Locale);

    /// <summary>The account that the visit is about, or else the one that was picked on the page before.</summary>
    public Account? Account { get; } = accounts.Find(request.AccountId ?? form?["account"]);

    public string Field(string name) => form?[name].ToString().Trim() ?? "";

    /// <summary>A form whose answer goes to that address of the service.</summary>
    public Markup Form(string to, Markup content) => Markup.Of($"""
        <form method="post" action="{address}/{to}"><input type="hidden" name="request" value="{id}">
        {(Account is null ? default : Markup.Of($"""<input type="hidden" name="account" value="{Account.Id}">"""))}{content}</form>
        """);

    /// <summary>A form that is just a button; the look is "main", "quiet", "danger" or none.</summary>
    public Markup Button(string to, string term, string look = "") =>
        Form(to, Markup.Of($"""<button class="{look}">{Texts[term]}</button>"""));

    /// <summary>Ends the visit: its pages, which the browser still has, have no effect any more.</summary>
    public IResult GoBack(params (string, string?)[] answer)
    {
        end();
        return Page.Return(request.RedirectUri, [("state", request.State), .. answer]);
    }
}

/// <summary>Keeps the app's requests while people are on the pages.</summary>
internal sealed class PageVisits(ServiceContext context, AccountStore accounts, TimeSpan lifetime)
{
    private readonly Waiting<Request> requests = new(context, lifetime);

    /// <summary>For the address with which the app has opened the browser.</summary>
    public IResult Begin(HttpRequest http, Func<PageVisit, IResult> show) =>
        Request.Read(http.Query) is { } request ? Begin(request, show) : Lost(http);

    /// <summary>For the address of a page about one account, which only the app of its owner can open, and only once.</summary>
    public IResult BeginFor(Account? owner, HttpRequest http, Func<PageVisit, IResult> show) =>
        owner is not null && Request.Read(http.Query) is { } request ? Begin(request with { AccountId = owner.Id }, show) : Lost(http);

    /// <summary>For the forms on the pages after that.</summary>
    public async Task<IResult> Continue(HttpRequest http, Func<PageVisit, IResult> show)
    {
        var form = http.HasFormContentType ? await http.ReadFormAsync() : null;
        var id = form?["request"].ToString();
        return requests.Find(id) is { } request ? show(Visit(id!, request, form)) : Lost(http);
    }

    private IResult Begin(Request request, Func<PageVisit, IResult> show) => show(Visit(requests.Add(request), request, form: null));

    private PageVisit Visit(string id, Request request, IFormCollection? form) =>
        new(context.Address, id, request, form, accounts, () => requests.Take(id));

    private static IResult Lost(HttpRequest http) => Page.Lost(PageTexts.For(http.Headers.AcceptLanguage));
}
