using LocalServices.Hosting;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;
using Newtonsoft.Json;

namespace LocalServices.Analytics;

/// <summary>Says whether basic statistics are allowed in the user's country. The answer stands in its folder and can be edited.</summary>
public sealed class ComplianceService : ILocalService
{
    private const string File = "answer.json";
    private ServiceContext context = null!;

    public string Name => "compliance";

    public bool IsAllowed
    {
        get => (context.Read<Answer>(File) ?? Answer.Delivered).Basicstats;
        set => context.Write(File, Answer.Delivered with { Basicstats = value });
    }

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        this.context = context;
        routes.MapGet("/", () => JsonConvert.SerializeObject(context.Read<Answer>(File) ?? Answer.Delivered));
    }

    private sealed record Answer([property: JsonProperty("country")] string Country, [property: JsonProperty("basicstats")] bool Basicstats)
    {
        public static readonly Answer Delivered = new("DK", true);
    }
}
