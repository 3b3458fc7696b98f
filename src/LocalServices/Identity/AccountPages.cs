using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Identity;

/// <summary>The pages on which people look after the account with which they are signed in.</summary>
/// <param name="ownerOf">Finds whose app has asked for a token, and uses that up.</param>
/// <param name="endSignIns">Signs an account out everywhere.</param>
internal sealed class AccountPages(AccountStore accounts, PageVisits visits, AvatarPictures avatars, Func<string?, Account?> ownerOf,
    Action<string> endSignIns)
{
    public void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/account/edit", (HttpRequest http) => Begin(http, Edit));
        routes.MapPost("/account/edit", (HttpRequest http) => visits.Continue(http, For(Save)));
        routes.MapPost("/account/photos", (HttpRequest http) => visits.Continue(http, For(AskToStopPhotos)));
        routes.MapPost("/account/photos/stop", (HttpRequest http) => visits.Continue(http, For((visit, account) =>
        {
            accounts.Save(account with { MaySharePhotos = false });
            return visit.GoBack();
        })));
        routes.MapPost("/account/delete/ask", (HttpRequest http) => visits.Continue(http, For(AskToDelete)));
        routes.MapGet("/account/delete", (HttpRequest http) => Begin(http, AskToDelete));
        routes.MapPost("/account/delete", (HttpRequest http) => visits.Continue(http, For((visit, account) =>
        {
            accounts.Delete(account);
            return visit.GoBack();
        })));
        routes.MapGet("/account/security", (HttpRequest http) => Begin(http, Security));
        routes.MapPost("/account/security", (HttpRequest http) => visits.Continue(http, For((visit, account) =>
        {
            endSignIns(account.Id);
            return visit.GoBack();
        })));
        routes.MapPost("/account/back", (HttpRequest http) => visits.Continue(http, visit => visit.GoBack()));
    }

    private IResult Begin(HttpRequest http, Func<PageVisit, Account, IResult> show) =>
        visits.BeginFor(ownerOf(http.Query["ott"]), http, For(show));

    /// <summary>For visits that have begun on these pages: elsewhere anybody can pick any account.</summary>
    private static Func<PageVisit, IResult> For(Func<PageVisit, Account, IResult> show) =>
        visit => visit is { Request.AccountId: not null, Account: { } account } ? show(visit, account) : Page.Lost(visit.Texts);

    private IResult Edit(PageVisit visit, Account account)
    {
        var faces = Markup.Join(AvatarPictures.Names.Select(name => Markup.Of($"""
            <label><input type="radio" name="avatar" value="{name}"{(name == account.Avatar ? new Markup(" checked") : default)}>
            <img src="{avatars.AddressOf(name)}" alt="{name}"></label>
            """)));
        var fields = Markup.Of($"""
            <label>{visit.Texts["Nickname"]}<input name="nickname" required maxlength="{$"{Account.LongestName}"}"
                autocomplete="off" value="{account.Nickname}"></label>
            <div class="faces">{faces}</div><button class="main">{visit.Texts["Save"]}</button>
            """);
        return Page.Show(visit.Texts, visit.Texts["EditTitle"], null,
            Markup.Of($"""
                {visit.Form("account/edit", fields)}{visit.Button("account/back", "Cancel", "quiet")}
                <div class="apart">{(account.MaySharePhotos ? visit.Button("account/photos", "StopPhotos", "quiet") : default)}
                {visit.Button("account/delete/ask", "DeleteAccount", "quiet")}</div>
                """));
    }

    private IResult Save(PageVisit visit, Account account)
    {
        var (nickname, avatar) = (visit.Field("nickname"), visit.Field("avatar"));
        if (nickname.Length is 0 or > Account.LongestName) return Edit(visit, account);
        accounts.Save(account with { Nickname = nickname, Avatar = AvatarPictures.Names.Contains(avatar) ? avatar : account.Avatar });
        return visit.GoBack();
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
