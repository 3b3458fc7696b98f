using LocalServices.Community;
using LocalServices.Hosting;
using LocalServices.Identity;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Avatars;

/// <summary>Shows the app the picture of each person, whether an account or the author of a packaged post.</summary>
public sealed class AvatarService : ILocalService
{
    public string Name => "avatars";

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        var (identity, community) = (context.Other<IdentityService>(), context.Other<CommunityService>());
        routes.MapGet("/api/avatar/{user}/{kind}", (string user, string kind) =>
            (identity.Accounts.Find(user)?.Avatar ?? community.AvatarOf(user)) is { } name
                ? identity.Avatars.Picture(name, kind)
                : Results.NotFound());
    }
}
