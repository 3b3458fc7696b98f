using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using LocalServices.Hosting;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace LocalServices.Identity;

/// <summary>
/// An OpenID Connect provider: pages on which people sign in and look after their accounts, and signed tokens for the app.
/// Accounts have no passwords: they are picked with a tap.
/// </summary>
public sealed class IdentityService : ILocalService
{
    /// <summary>The client id of the app.</summary>
    public const string Client = "companion";

    private const string ReturnPath = "/authresponse";
    private static readonly TimeSpan tokenLifetime = TimeSpan.FromHours(1), pageLifetime = TimeSpan.FromMinutes(30),
        codeLifetime = TimeSpan.FromMinutes(2);

    private ServiceContext context = null!;
    private TokenSigner signer = null!;
    private SignIns signIns = null!;
    private Waiting<Grant> codes = null!;
    private Waiting<Account> oneTimeTokens = null!;

    public string Name => "identity";

    public AccountStore Accounts { get; } = new();
    internal AvatarPictures Avatars { get; } = new();
    internal GrownUpQuestion GrownUpQuestion { get; private set; } = null!;

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        this.context = context;
        Accounts.Open(context);
        (signer, signIns) = (new(context), new(context));
        (codes, oneTimeTokens) = (new(context, codeLifetime), new(context, pageLifetime));
        Accounts.Deleted += account =>
        {
            // Apps delete what they keep for an account as soon as they hear of this.
            if (Accounts.Find(account.Id) is null) signIns.AccountDeleted(account.Id);
        };

        routes.MapGet("/.well-known/openid-configuration", () => Json(Discovery()));
        routes.MapGet("/keys", () => Json(signer.PublicKeys));
        routes.MapGet("/addresses", () => Json(new
        {
            EditAccountPage = context.Address + "/account/edit",
            DeleteAccountPage = context.Address + "/account/delete",
            SecurityPage = context.Address + "/account/security",
        }));
        routes.MapPost("/token", (HttpRequest request) => GiveTokens(request));
        routes.MapGet("/userinfo",
            (HttpRequest request) => AccountOf(request) is { } account ? Json(Describe(account)) : Results.Unauthorized());
        routes.MapGet("/api/v1/onetimetoken/issue", (HttpRequest request) =>
            AccountOf(request) is { } account ? Json(new { ott = oneTimeTokens.Add(account) }) : Results.Unauthorized());
        // Every account is a friend of all others.
        routes.MapGet("/api/v1/friends", (HttpRequest request) =>
            AccountOf(request) is { } account ? Json(
                from other in Accounts.All
                where other.Id != account.Id
                select new { sub = other.Id, nickname = other.Nickname, preferred_username = other.Username }) : Results.Unauthorized());
        Avatars.Map(routes, context);
        var visits = new PageVisits(context, Accounts);
        visits.Map(routes);
        GrownUpQuestion = new(context);
        GrownUpQuestion.Map(routes);
        new SignInPages(Accounts, visits, Avatars, GrownUpQuestion, codes.Add).Map(routes);
        new AccountPages(Accounts, visits, Avatars, GrownUpQuestion, TakeOneTimeToken, signIns.EndAll).Map(routes);
    }

    /// <summary>
    /// The account whose access token the request carries; null when the token is forged or expired, or its sign-in has
    /// ended.
    /// </summary>
    public Account? AccountOf(HttpRequest request)
    {
        const string scheme = "Bearer ";
        var header = request.Headers.Authorization.ToString();
        return header.StartsWith(scheme, StringComparison.OrdinalIgnoreCase)
            && signer.Read(header[scheme.Length..], context.UtcNow) is { } claims
            && (string?)claims["use"] == "access" && signIns.Holds((string?)claims["sid"]) ? Accounts.Find((string?)claims["sub"]) : null;
    }

    /// <summary>The account for which the token was issued; null if it is unknown or was used before.</summary>
    public Account? TakeOneTimeToken(string? token) => oneTimeTokens.Take(token) is { } account ? Accounts.Find(account.Id) : null;

    internal static bool IsClient(string? id) => id == Client;

    internal static IResult Json(object document) => Results.Text(JsonConvert.SerializeObject(document), "application/json");

    private object Discovery() => new
    {
        issuer = context.Address,
        authorization_endpoint = context.Address + "/authorize",
        token_endpoint = context.Address + "/token",
        userinfo_endpoint = context.Address + "/userinfo",
        jwks_uri = context.Address + "/keys",
        response_types_supported = new[] { "code" },
        response_modes_supported = new[] { "query" },
        grant_types_supported = new[] { "authorization_code", "refresh_token" },
        code_challenge_methods_supported = new[] { "S256" },
        subject_types_supported = new[] { "public" },
        id_token_signing_alg_values_supported = new[] { "RS256" },
        token_endpoint_auth_methods_supported = new[] { "none" },
    };

    private async Task<IResult> GiveTokens(HttpRequest request)
    {
        request.HttpContext.Response.Headers.CacheControl = "no-store";
        if (!request.HasFormContentType) return Refuse("invalid_request");
        var form = await request.ReadFormAsync();
        if (!IsClient(form["client_id"])) return Refuse("invalid_client");
        switch (form["grant_type"].ToString())
        {
            case "authorization_code":
                // The verifier proves that the program with the code is the one that asked for it.
                if (codes.Take(form["code"]) is not { } grant || form["redirect_uri"] != grant.RedirectUri
                    || !grant.IsKeptBy(form["code_verifier"]))
                    return Refuse("invalid_grant");
                if (Accounts.Find(grant.AccountId) is not { } account) return Refuse("invalid_grant");
                var (id, first) = signIns.Begin(account.Id);
                return Tokens(account, id, first, grant.Nonce);
            case "refresh_token":
                return signIns.Renew(form["refresh_token"]) is { } renewed && Accounts.Find(renewed.Account) is { } owner
                    ? Tokens(owner, renewed.Id, renewed.Token, null)
                    : Refuse("invalid_grant", signIns.IsOfDeletedAccount(form["refresh_token"]) ? "account_deleted" : null);
            default:
                return Refuse("unsupported_grant_type");
        }

        static IResult Refuse(string error, string? reason = null) =>
            Results.Text(JsonConvert.SerializeObject(reason is null ? new { error } : new { error, error_description = reason }),
                "application/json", statusCode: StatusCodes.Status400BadRequest);
    }

    private IResult Tokens(Account account, string signIn, string refreshToken, string? nonce)
    {
        var about = Describe(account);
        about.Merge(Claims("id"));
        if (nonce is not null) about["nonce"] = nonce;
        var access = Claims("access");
        access["sub"] = account.Id;
        access["sid"] = signIn;
        access["consents"] = JArray.FromObject(account.Consents);
        access["refusals"] = JArray.FromObject(account.Refusals);
        return Json(new
        {
            id_token = signer.Sign(about),
            access_token = signer.Sign(access),
            refresh_token = refreshToken,
            expires_in = (int)tokenLifetime.TotalSeconds,
            token_type = "Bearer",
        });

        JObject Claims(string use) => new()
        {
            ["iss"] = context.Address,
            ["aud"] = Client,
            ["use"] = use,
            ["iat"] = Seconds(context.UtcNow),
            ["exp"] = Seconds(context.UtcNow + tokenLifetime),
        };

        static long Seconds(DateTime utc) => (long)(utc - DateTime.UnixEpoch).TotalSeconds;
    }

    private static JObject Describe(Account account) => new()
    {
        ["sub"] = account.Id,
        ["nickname"] = account.Nickname,
        ["preferred_username"] = account.Username,
        ["name"] = account.Nickname,
        ["country"] = account.Country,
        ["email_verified"] = account.IsEmailVerified,
        ["isadult"] = account.IsAdult,
        ["consents"] = JArray.FromObject(account.Consents),
    };

    /// <summary>The app's request, as the browser brings it to the pages.</summary>
    /// <param name="Secret">What only the app and its browser know, the same each time the request's address is opened.</param>
    internal sealed record Request(string Secret, string ReturnUrl, string Locale)
    {
        /// <summary>Names the request without telling the secret.</summary>
        public string Id { get; } = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(Secret)));

        /// <summary>The account whose pages these are; null where people pick one.</summary>
        public string? AccountId { get; init; }

        /// <summary>Proves to the app that an answer is for this request; null where there is nothing to prove.</summary>
        public string? State { get; private init; }
        public string Nonce { get; private init; } = "";
        public string Challenge { get; private init; } = "";

        /// <summary>As "flow:register"; empty for a plain sign-in.</summary>
        public string Steps { get; private init; } = "";
        public bool WantsAdult { get; private init; }

        /// <summary>Null for a request that is not the app's, or whose answer would go to another address.</summary>
        public static Request? Read(IQueryCollection query) =>
            IsClient(query["client_id"]) && Page.IsReturnAddress(query["redirect_uri"], ReturnPath) && query["response_type"] == "code"
            && query["code_challenge_method"] == "S256" && query["code_challenge"].ToString() is { Length: 43 } challenge
            && query["state"].ToString() is { Length: > 0 } state && query["nonce"].ToString() is { Length: > 0 } nonce
                ? new($"{state} {nonce} {challenge}", query["redirect_uri"]!, query["ui_locales"].ToString())
                {
                    State = state,
                    Nonce = nonce,
                    Challenge = challenge,
                    Steps = query["acr_values"].ToString(),
                    WantsAdult = query["adultexperience"] == "true",
                }
                : null;
    }

    /// <summary>What a code stands for.</summary>
    internal sealed record Grant(string AccountId, string RedirectUri, string Challenge, string Nonce)
    {
        public bool IsKeptBy(string? verifier) =>
            Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(verifier ?? ""))) == Challenge;
    }
}
