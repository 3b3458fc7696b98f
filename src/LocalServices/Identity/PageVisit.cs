using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Http;
using static LocalServices.Identity.IdentityService;

namespace LocalServices.Identity;

/// <summary>
/// A user's visit to pages that the app has opened. Every form carries the id under which the app's request is kept: other web
/// pages do not know it, and cannot send forms in the visitor's name.
/// </summary>
internal sealed class PageVisit(string address, Stay stay, IFormCollection? form, AccountStore accounts)
{
    private static readonly TimeSpan patience = TimeSpan.FromSeconds(15);

    public Request Request => stay.Request;

    /// <summary>What the visitor has sent with the page before; null on the first one.</summary>
    public IFormCollection? Sent => form;
    public PageTexts Texts { get; } = PageTexts.For(stay.Request.Locale);

    /// <summary>The account that the visit is about, or else the one that was picked on the page before.</summary>
    public Account? Account { get; } = accounts.Find(stay.Request.AccountId ?? form?["account"]);

    public string Field(string name) => form?[name].ToString().Trim() ?? "";

    /// <summary>What only a grown-up may do during the visit, with this account or, without one, with a new one.</summary>
    /// <param name="to">Where the solved sum leads.</param>
    /// <param name="wayOut">For whoever does not solve it.</param>
    public GrownUpQuestion.Matter Matter(string to, Markup wayOut, params string[] typed) => new(
        Page.AddressWith($"{address}/{(Account is null ? to : "done")}", ("visit", Request.Id), ("account", Account?.Id)), Texts,
        sum => Markup.Of($"{Form(to, sum)}{wayOut}"), typed);

    /// <summary>A form whose answer goes to that address of the service.</summary>
    public Markup Form(string to, Markup content) => Markup.Of($"""
        <form method="post" action="{AddressOf(to)}"><input type="hidden" name="request" value="{Request.Id}">
        {(Account is null ? default : Markup.Of($"""<input type="hidden" name="account" value="{Account.Id}">"""))}{content}</form>
        """);

    public string AddressOf(string to) => Texts.Lead($"{address}/{to}");

    /// <summary>A form that is just a button; the look is "main", "quiet", "danger" or none.</summary>
    public Markup Button(string to, string term, string look = "") =>
        Form(to, Markup.Of($"""<button class="{look}">{Texts[term]}</button>"""));

    /// <summary>Ends the visit: tells the app what it has led to, and the visitor.</summary>
    public IResult End(string title, params (string, string?)[] answer) => End(Page.Show(Texts, title, Texts["Close"]), answer);

    /// <summary>Ends the visit with this page, which takes the place of all others that the browser still has.</summary>
    public IResult End(IResult page, params (string, string?)[] answer) => End(page, page, answer);

    /// <param name="unheard">Shown if the app no longer waits for the answer.</param>
    public IResult End(IResult page, IResult unheard, params (string, string?)[] answer)
    {
        var back = Page.AddressWith(Request.ReturnUrl, [("state", Request.State), .. answer]);
        stay.LastPage = new(Loopback.Answers(back, patience), page, unheard);
        return ShowEnd();
    }

    /// <summary>The last page has an address of its own, so that a reload sends nothing again.</summary>
    public IResult ShowEnd() => Results.Redirect(Texts.Lead(Page.AddressWith(address + "/done", ("visit", Request.Id))));
}

/// <summary>What is known of a visit between its pages.</summary>
/// <param name="showAgain">Makes the first page for whoever comes back to the visit.</param>
internal sealed class Stay(Request request, Func<PageVisit, IResult> showAgain)
{
    public Request Request => request;
    public Func<PageVisit, IResult> ShowAgain => showAgain;

    /// <summary>What the visitor has sent last; empty before the first form, and null if the visit was ended from elsewhere.</summary>
    public string? LastForm { get; set; } = "";

    /// <summary>Null until the visit ends.</summary>
    public LastPage? LastPage { get; set; }
}

/// <summary>What a visit has ended with, shown as soon as it is known whether the app has heard of it.</summary>
internal sealed class LastPage(Task<bool> isHeard, IResult page, IResult unheard) : IResult
{
    public async Task ExecuteAsync(HttpContext http) => await (await isHeard ? page : unheard).ExecuteAsync(http);
}
