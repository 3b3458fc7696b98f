using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using static LocalServices.Identity.IdentityService;

namespace LocalServices.Identity;

/// <summary>The pages on which people look after the account with which they are signed in.</summary>
/// <param name="ownerOf">Finds whose app has asked for a token, and uses that up.</param>
/// <param name="endSignIns">Signs an account out everywhere.</param>
internal sealed class AccountPages(AccountStore accounts, PageVisits visits, AvatarPictures avatars, GrownUpQuestion question,
    Func<string?, Account?> ownerOf, Action<string> endSignIns)
{
    public void Map(IEndpointRouteBuilder routes)
    {
        MapPage(routes, "account/edit", (visit, account) => Edit(visit, account));
        MapPage(routes, "account/delete", AskToDelete);
        MapPage(routes, "account/security", Security);
        routes.MapPost("/account/edit", (HttpRequest http) => visits.Continue(http, For(Save)));
        routes.MapPost("/account/photos", (HttpRequest http) => visits.Continue(http, For(AskToStopPhotos)));
        routes.MapPost("/account/photos/stop", (HttpRequest http) => visits.Continue(http, For((visit, account) =>
        {
            accounts.Save(account with { MaySharePhotos = false });
            return visit.End(visit.Texts["PhotosStopped", account.Nickname]);
        })));
        routes.MapPost("/account/delete/ask", (HttpRequest http) => visits.Continue(http, For(AskToDelete)));
        routes.MapPost("/account/delete", (HttpRequest http) => visits.Continue(http, For((visit, account) =>
        {
            accounts.Delete(account);
            return visit.End(visit.Texts["AccountDeleted", account.Nickname]);
        })));
        routes.MapPost("/account/security", (HttpRequest http) => visits.Continue(http, For((visit, account) =>
        {
            endSignIns(account.Id);
            return visit.End(visit.Texts["SignedOut", account.Nickname]);
        })));
        routes.MapPost("/account/back", (HttpRequest http) => visits.Continue(http, visit => visit.End(visit.Texts["Unchanged"])));
    }

    /// <summary>
    /// A page that the app opens for a grown-up. The browser keeps its address, so whoever opens that again has to show that they are one.
    /// </summary>
    private void MapPage(IEndpointRouteBuilder routes, string path, Func<PageVisit, Account, IResult> show)
    {
        routes.MapGet("/" + path,
            (HttpRequest http) => visits.BeginFor(() => ownerOf(http.Query["ott"]), http, Request.Read(http.Query), For(show), Ask));
        routes.MapPost($"/{path}/again", (HttpRequest http) => visits.Continue(http, visit =>
            question.IsAnswered(visit.Sent) ? For(show)(visit) : Ask(visit)));

        IResult Ask(PageVisit visit) => question.Ask(visit.Texts, sum =>
            Markup.Of($"{visit.Form(path + "/again", sum)}{visit.Button("account/back", "Back", "quiet")}"));
    }

    /// <summary>For visits that have begun on these pages: elsewhere anybody can pick any account.</summary>
    private static Func<PageVisit, IResult> For(Func<PageVisit, Account, IResult> show) =>
        visit => visit is { Request.AccountId: not null, Account: { } account } ? show(visit, account) : Page.Lost(visit.Texts);

    private IResult Edit(PageVisit visit, Account account, string? complaint = null)
    {
        var chosen = visit.Field("avatar") is { Length: > 0 } picked ? picked : account.Avatar;
        var faces = Markup.Join(AvatarPictures.Names.Select(name => Markup.Of($"""
            <label><input type="radio" name="avatar" value="{name}"{(name == chosen ? new Markup(" checked") : default)}>
            <img src="{avatars.AddressOf(name)}" alt="{visit.Texts["Picture/" + name]}"></label>
            """)));
        var fields = Markup.Of($"""
            {AccountForm.NicknameField(visit.Texts, account.Nickname)}
            <fieldset><legend>{visit.Texts["Picture"]}</legend><div class="faces">{faces}</div></fieldset>
            <button class="main">{visit.Texts["Save"]}</button>
            """);
        return Page.Show(visit.Texts, visit.Texts["EditTitle"], complaint,
            Markup.Of($"""
                {visit.Form("account/edit", fields)}{visit.Button("account/back", "Cancel", "quiet")}
                <div class="apart">{(account.MaySharePhotos ? visit.Button("account/photos", "StopPhotos", "quiet") : default)}
                {visit.Button("account/delete/ask", "DeleteAccount", "quiet")}</div>
                """));
    }

    private IResult Save(PageVisit visit, Account account)
    {
        var (nickname, avatar) = (visit.Field("nickname"), visit.Field("avatar"));
        if (AccountForm.FaultIn(visit.Texts, nickname, email: null) is { } fault) return Edit(visit, account, fault);
        accounts.Save(account with { Nickname = nickname, Avatar = AvatarPictures.Names.Contains(avatar) ? avatar : account.Avatar });
        return visit.End(visit.Texts["AccountSaved"]);
    }

    private static IResult AskToStopPhotos(PageVisit visit, Account account) =>
        Page.Show(visit.Texts, visit.Texts["StopPhotosTitle", account.Nickname], visit.Texts["StopPhotosText"],
            Markup.Of($"{visit.Button("account/back", "Back", "main")}{visit.Button("account/photos/stop", "StopPhotos", "danger")}"));

    private static IResult AskToDelete(PageVisit visit, Account account) =>
        Page.Show(visit.Texts, visit.Texts["DeleteTitle", account.Nickname], visit.Texts["DeleteText"],
            Markup.Of($"{visit.Button("account/back", "Keep", "main")}{visit.Button("account/delete", "Delete", "danger")}"));

    private static IResult Security(PageVisit visit, Account account) =>
        Page.Show(visit.Texts, visit.Texts["SecurityTitle"], visit.Texts["SecurityText", account.Nickname],
            Markup.Of($"{visit.Button("account/back", "Back", "main")}{visit.Button("account/security", "SignOutEverywhere")}"));
}
