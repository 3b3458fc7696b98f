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
        routes.MapPost("/sign-in", (HttpRequest http) => visits.Continue(http, visit => Use(visit, account => SignIn(visit, account))));
        routes.MapPost("/new", (HttpRequest http) => visits.Continue(http, Make));
        routes.MapGet("/new/grown-up", (HttpRequest http) => visits.Return(http, visit => MakeGrownUp(visit)));
        routes.MapPost("/new/grown-up", (HttpRequest http) => visits.Continue(http, visit => MakeGrownUp(visit)));
        routes.MapPost("/register", (HttpRequest http) => visits.Continue(http, RegisterChild));
        routes.MapPost("/register/grown-up", (HttpRequest http) => visits.Continue(http, RegisterGrownUp));
        routes.MapPost("/verify", (HttpRequest http) => visits.Continue(http, visit => Use(visit, account => Verify(visit, account))));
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

    /// <summary>Lets the visitor use the account that they have picked; that of a grown-up only behind the sum.</summary>
    private IResult Use(PageVisit visit, Func<Account, IResult> use) => visit.Account switch
    {
        null => Pick(visit),
        { IsAdult: true } account => ForGrownUps(visit, "sign-in", () => use(account)),
        var child => use(child),
    };

    private IResult ForGrownUps(PageVisit visit, string to, Func<IResult> show) =>
        question.Open(visit.Matter(to, visit.Button("cancel", "Cancel", "quiet"), "nickname", "email"), visit.Sent, show);

    private IResult Make(PageVisit visit) => visit.Request.WantsAdult ? MakeGrownUp(visit) : MakeChild(visit);

    private static IResult MakeChild(PageVisit visit, string? complaint = null) =>
        Make(visit, complaint, "register", moreFields: default, Markup.Of($"""
            <button class="quiet" formaction="{visit.AddressOf("new/grown-up")}" formnovalidate>{visit.Texts["IAmGrownUp"]}</button>
            """)); // the nickname goes along

    private IResult MakeGrownUp(PageVisit visit) => ForGrownUps(visit, "new/grown-up", () => MakeGrownUp(visit, complaint: null));

    private static IResult MakeGrownUp(PageVisit visit, string? complaint) =>
        Make(visit, complaint, "register/grown-up", EmailField(visit), moreButtons: default);

    private static IResult Make(PageVisit visit, string? complaint, string to, Markup moreFields, Markup moreButtons)
    {
        var fields = Markup.Of($"""
            {AccountForm.NicknameField(visit.Texts, visit.Field("nickname"))}{moreFields}<button
                class="main">{visit.Texts["MakeAccount"]}</button>{moreButtons}
            """);
        return Page.Show(visit.Texts, visit.Texts["NewAccountTitle"], complaint ?? visit.Texts["NewAccountText"],
            Markup.Of($"{visit.Form(to, fields)}{visit.Button("cancel", "Cancel", "quiet")}"));
    }

    private IResult RegisterChild(PageVisit visit) => AccountForm.FaultIn(visit.Texts, visit.Field("nickname"), email: null) is { } fault
        ? MakeChild(visit, fault)
        : SignIn(visit, Store(AccountStore.New(visit.Field("nickname"), isAdult: false)));

    private IResult RegisterGrownUp(PageVisit visit) => ForGrownUps(visit, "new/grown-up", () =>
        AccountForm.FaultIn(visit.Texts, visit.Field("nickname"), visit.Field("email")) is { } fault
            ? MakeGrownUp(visit, fault)
            : SignIn(visit, Store(WithEmail(visit, AccountStore.New(visit.Field("nickname"), isAdult: true)))));

    private IResult SignIn(PageVisit visit, Account account)
    {
        var (request, texts) = (visit.Request, visit.Texts);
        if (NeedsEmail(visit, account)) return AskForEmail(visit, texts["EmailText"]);
        if (account is { IsAdult: true, Consents: [], Refusals: [] }) question.Welcome(account.Id);
        return visit.End(Page.Show(texts, texts["Welcome", account.Nickname], texts["Close"]),
            Page.Show(texts, texts["Unheard"], texts["LostText"]),
            ("code", makeCode(new(account.Id, request.ReturnUrl, request.Challenge, request.Nonce))));
    }

    /// <summary>An upgrade first needs an address at which a grown-up can be reached.</summary>
    private static bool NeedsEmail(PageVisit visit, Account account) =>
        visit.Request.Steps == "flow:upgrade" && !account.IsEmailVerified;

    private static IResult AskForEmail(PageVisit visit, string text) => Page.Show(visit.Texts, visit.Texts["EmailTitle"], text,
        Markup.Of($"""
            {visit.Form("verify", Markup.Of($"""{EmailField(visit)}<button class="main">{visit.Texts["Continue"]}</button>"""))}
            {visit.Button("cancel", "Cancel", "quiet")}
            """));

    private IResult Verify(PageVisit visit, Account account) =>
        !NeedsEmail(visit, account) ? SignIn(visit, account)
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
