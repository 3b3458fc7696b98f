using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using static LocalServices.Identity.IdentityService;

namespace LocalServices.Identity;

/// <summary>
/// Keeps the app's requests while people are on the pages. Whoever clicks twice, reloads, goes back or opens a second tab is still on
/// the same visit, and that ends once.
/// </summary>
internal sealed class PageVisits(ServiceContext context, AccountStore accounts)
{
    private static readonly TimeSpan lifetime = TimeSpan.FromMinutes(30);
    private readonly Waiting<Stay> stays = new(context, lifetime);

    public void Map(IEndpointRouteBuilder routes) => routes.MapGet("/done", (HttpRequest http) => Return(http));

    /// <summary>For the addresses that the browser keeps of pages behind a sum, and of the last one.</summary>
    /// <param name="show">Makes the page if the visit goes on; null for its first one.</param>
    public IResult Return(HttpRequest http, Func<PageVisit, IResult>? show = null) =>
        stays.Find(http.Query["visit"]) is not { } stay ? Lost(http)
        : stay.LastPage ?? Show(stay, form: null, sent: "", show ?? stay.ShowAgain);

    /// <summary>For the address with which the app has opened the browser; null for one that is not the app's.</summary>
    public IResult Begin(HttpRequest http, Request? request, Func<PageVisit, IResult> show) => Begin(http, request, show, show);

    /// <summary>For pages about one account, which only the app of its owner can open.</summary>
    /// <param name="findOwner">Finds them only once for each address, which stays in the browser's history.</param>
    /// <param name="showAgain">For whoever opens the address again during the visit.</param>
    public IResult BeginFor(
        Func<Account?> findOwner, HttpRequest http, Request? request, Func<PageVisit, IResult> show, Func<PageVisit, IResult> showAgain) =>
        request is null ? Lost(http)
        : findOwner() is { } owner ? Begin(http, request with { AccountId = owner.Id }, show, showAgain)
        : stays.Find(request.Id) is not null ? Begin(http, request, showAgain)
        : Lost(http);

    /// <summary>For the forms on the pages after that.</summary>
    public async Task<IResult> Continue(HttpRequest http, Func<PageVisit, IResult> show)
    {
        var form = http.HasFormContentType ? await http.ReadFormAsync() : null;
        return stays.Find(form?["request"]) is { } stay ? Show(stay, form, $"{http.Path} {string.Join('&', form!)}", show) : Lost(http);
    }

    /// <summary>The visit with that id, unless it has ended.</summary>
    public PageVisit? Find(string id) => stays.Find(id) is { LastPage: null } stay ? Visit(stay, form: null) : null;

    /// <summary>Ends all visits for the account with this page, whatever they still show.</summary>
    public void EndAll(string account, IResult page, params (string, string?)[] answer)
    {
        foreach (var stay in stays.All.Where(stay => stay.Request.AccountId == account))
            lock (stay)
            {
                if (stay.LastPage is not null) continue;
                stay.LastForm = null;
                Visit(stay, form: null).End(page, answer);
            }
    }

    private IResult Begin(HttpRequest http, Request? request, Func<PageVisit, IResult> show, Func<PageVisit, IResult> showAgain) =>
        request is null ? Lost(http) : Show(stays.FindOrAdd(request.Id, () => new(request, showAgain)), form: null, sent: "", show);

    private IResult Show(Stay stay, IFormCollection? form, string sent, Func<PageVisit, IResult> show)
    {
        var visit = Visit(stay, form);
        lock (stay)
        {
            if (stay.LastPage is null)
            {
                stay.LastForm = sent;
                return show(visit);
            }
            // A second click means the same. Anything else comes from a page that the browser has kept, and is not done any more.
            return sent.Length == 0 || sent == (stay.LastForm ?? sent) ? visit.ShowEnd()
                : Page.Show(visit.Texts, visit.Texts["Over"], visit.Texts["OverText"]);
        }
    }

    private PageVisit Visit(Stay stay, IFormCollection? form) => new(context.Address, stay, form, accounts);

    private static IResult Lost(HttpRequest http) => Page.Lost(PageTexts.For(http));
}
