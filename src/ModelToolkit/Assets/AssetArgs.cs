using ModelToolkit.Ostrel;
using ModelToolkit.Settings;

namespace ModelToolkit.Assets;

public enum HTTPMethod { GET, POST, DELETE }

/// <summary>The format that is asked for.</summary>
public enum ResponseRequest { NONE, XML, JSON, OCTETSTREAM }

/// <summary>What is to be loaded, and how it is asked for.</summary>
public sealed class AssetArgs
{
    public string ID { get; set; } = "";

    /// <summary>An address, or a path for files and packaged resources.</summary>
    public string FullUrl { get; set; } = "";

    /// <summary>Seconds; 0 stands for the default.</summary>
    public float Timeout { get; set; }
    public string Revision { get; set; } = "";
    public HTTPMethod OperationType { get; set; }
    public ResponseRequest PreferredResponseType { get; set; }

    /// <summary>Whether the listener of <see cref="RESTHelper"/> sends the request.</summary>
    public bool AddAuthentication { get; set; }
    public bool SuppressResponseCode { get; set; }
    public ICacheManifest? Manifest { get; set; }
    public OrderedDictionary<string, string>? CustomHeaders { get; set; }

    /// <summary>Makes the headers for another host to which a request is redirected: it must not see those of the first one.</summary>
    public Func<string, OrderedDictionary<string, string>>? HeadersForRedirect { get; set; }
    public OrderedDictionary<string, string?>? Queries { get; set; }
    public List<(string Key, string? Value)>? QueriesTuple { get; set; }
    public bool SaveToDisk { get; set; }

    /// <summary>The answer's bytes are released when the asset is done.</summary>
    public bool DisposeOnFinish { get; set; } = true;

    /// <summary>The access key of the address's host, and of each host that the request is sent on to.</summary>
    public void AddAccessKey(IZorvOstrelService keys, string address)
    {
        CustomHeaders = keys.GetAuthHeader(address, null, ServiceBackend.NONE);
        HeadersForRedirect = to => keys.GetAuthHeader(to, null, ServiceBackend.NONE);
    }

    internal IEnumerable<(string Key, string? Value)> AllQueries =>
        (Queries ?? []).Select(query => (query.Key, query.Value)).Concat(QueriesTuple ?? []);
}
