using LocalServices.Hosting;
using LocalServices.Identity;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace LocalServices.AppStates;

/// <summary>Keeps each account's states: small documents by experience and name, one file for each account.</summary>
public sealed class AppStateService : ILocalService
{
    private const int MostBytes = 1_000_000, MostStates = 100;

    private readonly Lock gate = new();
    private ServiceContext context = null!;
    private IdentityService identity = null!;

    public string Name => "states";

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        (this.context, identity) = (context, context.Other<IdentityService>());
        identity.Accounts.Deleted += account =>
        {
            lock (gate) context.Delete(FileOf(account));
        };
        routes.MapPost("/api/v1/state", (HttpRequest request) => Keep(request));
        routes.MapGet("/api/v1/state", (HttpRequest request, string experience, string stateType) =>
            identity.AccountOf(request) is not { } account ? Results.Unauthorized()
            : IdentityService.Json(Find(account, experience, stateType) is { } state ? new { data = state } : new { }));
        // Every signed-in account is a friend of all others.
        routes.MapGet("/api/v1/state/friends/{friend}", (HttpRequest request, string friend, string experience, string stateType) =>
            identity.AccountOf(request) is null ? Results.Unauthorized()
            : IdentityService.Json(new
            {
                data = identity.Accounts.Find(friend) is { } account && Find(account, experience, stateType) is { } state
                    ? [state]
                    : Array.Empty<State>(),
            }));
    }

    private async Task<IResult> Keep(HttpRequest request) =>
        identity.AccountOf(request) is { } account
            ? await JsonBody.Read(request, MostBytes, sent => Keep(account, sent))
            : Results.Unauthorized();

    private IResult Keep(Account account, JObject sent)
    {
        if (sent["content"] is not JObject content || (string?)sent["experience"] is not { } experience
            || (string?)sent["stateType"] is not { } name) return Results.BadRequest();
        lock (gate)
        {
            if (identity.Accounts.Find(account.Id) is null) return Results.Unauthorized(); // deleted while the state arrived
            var states = Read(account);
            var now = (context.UtcNow - DateTime.UnixEpoch).TotalSeconds;
            var at = states.FindIndex(state => state.Is(experience, name));
            if (at < 0 && states.Count == MostStates) return Results.BadRequest();
            if (at < 0) states.Add(new($"{Guid.NewGuid()}", account.Id, experience, name, now, now, Text(content)));
            else states[at] = states[at] with { UpdatedAt = now, Content = Text(content) };
            context.Write(FileOf(account), states);
        }
        return Results.Ok();

        static string Text(JObject content) => content.ToString(Formatting.None);
    }

    private State? Find(Account account, string experience, string name)
    {
        lock (gate) return Read(account).Find(state => state.Is(experience, name));
    }

    private List<State> Read(Account account) => context.Read<List<State>>(FileOf(account)) ?? [];

    private static string FileOf(Account account) => account.Id + ".json";

    private sealed record State(
        [property: JsonProperty("id")] string Id, [property: JsonProperty("userId")] string UserId,
        [property: JsonProperty("experience")] string Experience,
        [property: JsonProperty("stateType")] string StateType, [property: JsonProperty("createdAt")] double CreatedAt,
        [property: JsonProperty("updatedAt")] double UpdatedAt,
        [property: JsonProperty("content")] string Content)
    {
        public bool Is(string experience, string name) => Experience == experience && StateType == name;
    }
}
