using System.Text;
using Analytics.Requests;

namespace Analytics.Payloads;

public interface IPayload
{
    OrderedDictionary<string, object?> GetDictionary();
}

/// <summary>A map that keeps the order of its keys: texts and query strings list them so.</summary>
public abstract class AbstractPayload : IPayload
{
    protected OrderedDictionary<string, object?> payload = [];

    public OrderedDictionary<string, object?> GetDictionary() => payload;

    /// <summary>The length of its JSON text in UTF-8.</summary>
    public long GetByteSize() => Encoding.UTF8.GetByteCount(ToString());

    public override string ToString() => JsonSerializer.Serialize(payload);
}
