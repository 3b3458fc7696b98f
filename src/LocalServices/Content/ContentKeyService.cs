using System.Security.Cryptography;
using System.Text;
using LocalServices.Hosting;
using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Content;

/// <summary>Gives the keys of protected content to programs whose user has picked an account.</summary>
public sealed class ContentKeyService : ILocalService
{
    private const string ReturnPath = "/callback";
    private static readonly TimeSpan pageLifetime = TimeSpan.FromMinutes(30), codeLifetime = TimeSpan.FromMinutes(2);

    public string Name => "content-keys";

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        var (visits, codes) = (new Waiting<Visit>(context, pageLifetime), new Waiting<Visit>(context, codeLifetime));
        var (accounts, avatars) = (context.Other<IdentityService>().Accounts, context.Other<IdentityService>().Avatars);

        routes.MapGet("/", (HttpRequest request, string? clientHash, string? redirectUrl) =>
        {
            var texts = PageTexts.For(request);
            if (clientHash is not { Length: 64 } || !Page.IsReturnAddress(redirectUrl, ReturnPath)) return Page.Lost(texts);
            var people = Markup.Join(accounts.All.Select(account => avatars.ButtonFor(account, texts)));
            return Page.Show(texts, texts["KeysTitle"], texts["KeysText"], Markup.Of($"""
                <form method="post" action="{context.Address}/enter"><input
                    type="hidden" name="request" value="{visits.Add(new(clientHash, redirectUrl!))}">{people}</form>
                """));
        });
        routes.MapPost("/enter", async (HttpRequest request) =>
        {
            var form = request.HasFormContentType ? await request.ReadFormAsync() : null;
            return accounts.Find(form?["account"]) is { } account && visits.Take(form?["request"]) is { } visit
                ? Page.Return(visit.RedirectUrl, ("code", codes.Add(visit with { Account = account.Id })))
                : Page.Lost(PageTexts.For(request));
        });
        routes.MapGet("/api/v2/exchange", (string? identifier, string? verifier) =>
            codes.Take(identifier) is { } visit
                && Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(verifier ?? ""))) == visit.ClientHash
                ? IdentityService.Json(new
                {
                    HostSignatures = new[] { new
                    {
                        Hostname = new Uri(context.Address).Host,
                        Signature = context.Other<ContentService>().Keys.Issue(),
                    } },
                    IdentityToken = visit.Account,
                })
                : Results.Unauthorized());
    }

    private sealed record Visit(string ClientHash, string RedirectUrl, string Account = "");
}
