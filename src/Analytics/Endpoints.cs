using Analytics.Requests;

namespace Analytics;

public interface IEndpoint
{
    HttpProtocol HttpProtocol { get; }

    /// <summary>Host and port, without a protocol.</summary>
    string CollectorUrl { get; }
}

/// <summary>The real collector: over HTTPS, unless it runs on this machine.</summary>
public sealed record LiveEndpoint(string CollectorUrl) : IEndpoint
{
    public HttpProtocol HttpProtocol =>
        Uri.TryCreate($"http://{CollectorUrl}", UriKind.Absolute, out var address) && address.IsLoopback
            ? HttpProtocol.HTTP
            : HttpProtocol.HTTPS;
}

public sealed record DevEndpoint(HttpProtocol HttpProtocol, string CollectorUrl) : IEndpoint;

/// <summary>For developers; none of it counts in a build that is delivered.</summary>
public sealed record DevSettings(bool disableCountryCheck = false, bool forceProductionEnvironment = false, bool forceLiveEndpoint = false);
