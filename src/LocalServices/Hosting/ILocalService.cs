using Microsoft.AspNetCore.Routing;

namespace LocalServices.Hosting;

/// <summary>
/// One service of the back end. The host finds it by type, makes it without arguments and maps it below its name:
/// a route "/sets" of the service "content" answers at ".../content/sets".
/// </summary>
public interface ILocalService
{
    string Name { get; }

    void Map(IEndpointRouteBuilder routes, ServiceContext context);
}
