using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using static LocalServices.Identity.IdentityService;

namespace LocalServices.Identity;

/// <summary>The pages on which people pick an account or make one.</summary>
/// <param name="question">Stands before making and using grown-ups' accounts: they may do what children have to ask for.</param>
/// <param name="makeCode">Gives the code that the app turns into tokens.</param>
internal sealed class SignInPages(
    AccountStore accounts, PageVisits visits, AvatarPictures avatars, GrownUpQuestion question, Func<Grant, string> makeCode)
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/authorize", (HttpRequest http) => visits.Begin(http, Request.Read(http.Query), Begin));
        routes.MapPost("/sign-in", (HttpRequest http) => visits.Continue(http, visit => visit.Account switch
        {
            null => Pick(visit),
            { IsAdult: true } => AskForGrownUp(visit),
            var child => SignIn(visit, child),
        }));
        routes.MapPost("/grown-up", (HttpRequest http) => visits.Continue(http, visit =>
            !question.IsAnswered(visit.Sent) ? AskForGrownUp(visit)
            : visit.Account is { } account ? SignIn(visit, account)
            : MakeGrownUp(visit)));
        routes.MapPost("/new", (HttpRequest http) => visits.Continue(http, Make));
        routes.MapPost("/register", (HttpRequest http) => visits.Continue(http, Register));
        routes.MapPost("/verify", (HttpRequest http) => visits.Continue(http, Verify));
        routes.MapPost("/cancel",
            (HttpRequest http) => visits.Continue(http, visit => visit.End(visit.Texts["Unchanged"], ("error", "access_denied"))));
    }

    private IResult Begin(PageVisit visit) => visit.Request.Steps switch
    {
        "flow:register" or "flow:registerchild" => Make(visit),
        "flow:autoregister" or "flow:guest" => SignIn(visit, Store(AccountStore.New(visit.Texts["Guest"], isAdult: false))),
        _ => Pick(visit),
    };

    private IResult Pick(PageVisit visit)
    {
        var people = Markup.Join(accounts.All.Select(account => avatars.ButtonFor(account, visit.Texts)));
        return Page.Show(visit.Texts, visit.Texts["SignInTitle"], visit.Texts["SignInText"],
            Markup.Of($"{visit.Form("sign-in", people)}{visit.Button("new", "NewAccount")}{visit.Button("cancel", "Cancel", "quiet")}"));
    }

    private IResult AskForGrownUp(PageVisit visit) => question.Ask(visit.Texts, sum =>
        Markup.Of($"{visit.Form("grown-up", sum)}{visit.Button("cancel", "Cancel", "quiet")}"));

    private IResult Make(PageVisit visit) => visit.Request.WantsAdult ? AskForGrownUp(visit) : MakeChild(visit);

    private static IResult MakeChild(PageVisit visit, string? complaint = null) =>
        Make(visit, complaint, default, visit.Button("grown-up", "IAmGrownUp", "quiet"));

    private IResult MakeGrownUp(PageVisit visit, string? complaint = null) =>
        Make(visit, complaint, Markup.Of($"{question.Pass()}{EmailField(visit)}"), default);

    private static IResult Make(PageVisit visit, string? complaint, Markup moreFields, Markup moreButtons)
    {
        var fields = Markup.Of($"""
            {AccountForm.NicknameField(visit.Texts, visit.Field("nickname"))}{moreFields}<button
                class="main">{visit.Texts["MakeAccount"]}</button>
            """);
        return Page.Show(visit.Texts, visit.Texts["NewAccountTitle"], complaint ?? visit.Texts["NewAccountText"],
            Markup.Of($"{visit.Form("register", fields)}{moreButtons}{visit.Button("cancel", "Cancel", "quiet")}"));
    }

    private IResult Register(PageVisit visit)
    {
        var (nickname, isAdult) = (visit.Field("nickname"), question.HasPass(visit.Sent));
        if (AccountForm.FaultIn(visit.Texts, nickname, isAdult ? visit.Field("email") : null) is { } fault)
            return isAdult ? MakeGrownUp(visit, fault) : MakeChild(visit, fault);
        var account = AccountStore.New(nickname, isAdult);
        return SignIn(visit, Store(isAdult ? WithEmail(visit, account) : account));
    }

    /// <summary>An upgrade first needs an address at which a grown-up can be reached.</summary>
    private IResult SignIn(PageVisit visit, Account account)
    {
        var (request, texts) = (visit.Request, visit.Texts);
        if (request.Steps == "flow:upgrade" && !account.IsEmailVerified) return AskForEmail(visit, texts["EmailText"]);
        return visit.End(Page.Show(texts, texts["Welcome", account.Nickname], texts["Close"]),
            Page.Show(texts, texts["Unheard"], texts["LostText"]),
            ("code", makeCode(new(account.Id, request.ReturnUrl, request.Challenge, request.Nonce))));
    }

    private static IResult AskForEmail(PageVisit visit, string text) => Page.Show(visit.Texts, visit.Texts["EmailTitle"], text,
        Markup.Of($"""
            {visit.Form("verify", Markup.Of($"""{EmailField(visit)}<button class="main">{visit.Texts["Continue"]}</button>"""))}
            {visit.Button("cancel", "Cancel", "quiet")}
            """));

    private IResult Verify(PageVisit visit) =>
        visit.Account is not { } account ? Pick(visit)
        : AccountForm.IsEmail(visit.Field("email")) ? SignIn(visit, Store(WithEmail(visit, account)))
        : AskForEmail(visit, visit.Texts["EmailFault"]);

    private Account Store(Account account)
    {
        accounts.Save(account);
        return account;
    }

    private static Markup EmailField(PageVisit visit) =>
        AccountForm.EmailField(visit.Texts, visit.Field("email") is { Length: > 0 } typed ? typed : visit.Account?.Email);

    private static Account WithEmail(PageVisit visit, Account account) =>
        account with { Email = visit.Field("email"), IsEmailVerified = true };
}
