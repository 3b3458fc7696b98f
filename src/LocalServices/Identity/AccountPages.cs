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
        MapPage(routes, "account/edit", (visit, account) => Edit(visit, account), Save);
        MapPage(routes, "account/photos", AskToStopPhotos, (visit, account) =>
        {
            accounts.Save(account with { MaySharePhotos = false });
            return visit.End(visit.Texts["PhotosStopped", account.Nickname]);
        });
        MapPage(routes, "account/delete", AskToDelete, (visit, account) =>
        {
            accounts.Delete(account);
            return visit.End(visit.Texts["AccountDeleted", account.Nickname]);
        });
        MapPage(routes, "account/security", Security, (visit, account) =>
        {
            endSignIns(account.Id);
            return visit.End(visit.Texts["SignedOut", account.Nickname]);
        });
        routes.MapPost("/account/back", (HttpRequest http) => visits.Continue(http, visit => visit.End(visit.Texts["Unchanged"])));
    }

    /// <summary>
    /// A page that the app opens for a grown-up, or that another page leads to. The browser keeps its address, so whoever opens that again
    /// has to show that they are one.
    /// </summary>
    /// <param name="act">Does what the page's form says.</param>
    private void MapPage(IEndpointRouteBuilder routes, string path, Func<PageVisit, Account, IResult> show,
        Func<PageVisit, Account, IResult> act)
    {
        routes.MapGet("/" + path, (HttpRequest http) => visits.BeginFor(() => ownerOf(http.Query["ott"]), http, Request.Read(http.Query),
            For((visit, account) => question.Open(Matter(visit), () => show(visit, account))), Guarded(show)));
        routes.MapPost($"/{path}/ask", (HttpRequest http) => visits.Continue(http, Guarded(show)));
        routes.MapPost("/" + path, (HttpRequest http) => visits.Continue(http, Guarded(act)));

        Func<PageVisit, IResult> Guarded(Func<PageVisit, Account, IResult> then) =>
            For((visit, account) => question.Open(Matter(visit), visit.Sent, () => then(visit, account)));

        GrownUpQuestion.Matter Matter(PageVisit visit) =>
            visit.Matter(path + "/ask", visit.Button("account/back", "Back", "quiet"), "nickname", "avatar");
    }

    /// <summary>For visits that have begun on these pages: elsewhere anybody can pick any account.</summary>
    private static Func<PageVisit, IResult> For(Func<PageVisit, Account, IResult> show) =>
        visit => visit is { Request.AccountId: not null, Account: { } account } ? show(visit, account) : Page.Lost(visit.Texts);

    private IResult Edit(PageVisit visit, Account account, string? complaint = null)
    {
        var chosen = visit.Field("avatar") is { Length: > 0 } picked ? picked : account.Avatar;
        var nickname = visit.Sent?.ContainsKey("nickname") == true ? visit.Field("nickname") : account.Nickname;
        var faces = Markup.Join(AvatarPictures.Names.Select(name => Markup.Of($"""
            <label><input type="radio" name="avatar" value="{name}"{(name == chosen ? new Markup(" checked") : default)}>
            <img src="{avatars.AddressOf(name)}" alt="{visit.Texts["Picture/" + name]}"></label>
            """)));
        var fields = Markup.Of($"""
            {AccountForm.NicknameField(visit.Texts, nickname)}
            <fieldset><legend>{visit.Texts["Picture"]}</legend><div class="faces">{faces}</div></fieldset>
            <button class="main">{visit.Texts["Save"]}</button>
            """);
        return Page.Show(visit.Texts, visit.Texts["EditTitle"], complaint,
            Markup.Of($"""
                {visit.Form("account/edit", fields)}{visit.Button("account/back", "Cancel", "quiet")}
                <div class="apart">{(account.MaySharePhotos ? visit.Button("account/photos/ask", "StopPhotos", "quiet") : default)}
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
            Markup.Of($"{visit.Button("account/back", "Back", "main")}{visit.Button("account/photos", "StopPhotos", "danger")}"));

    private static IResult AskToDelete(PageVisit visit, Account account) =>
        Page.Show(visit.Texts, visit.Texts["DeleteTitle", account.Nickname], visit.Texts["DeleteText"],
            Markup.Of($"{visit.Button("account/back", "Keep", "main")}{visit.Button("account/delete", "Delete", "danger")}"));

    private static IResult Security(PageVisit visit, Account account) =>
        Page.Show(visit.Texts, visit.Texts["SecurityTitle"], visit.Texts["SecurityText", account.Nickname],
            Markup.Of($"{visit.Button("account/back", "Back", "main")}{visit.Button("account/security", "SignOutEverywhere")}"));
}
