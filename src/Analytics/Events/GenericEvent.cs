using Analytics.Payloads;

namespace Analytics.Events;

/// <summary>An event made of a schema and free data.</summary>
public class GenericEvent : AbstractEvent<GenericEvent>
{
    private readonly TrackerPayload payload = new();
    private string? schema;

    public override IEventType eventType => IEventType.SelfDescribingJson;

    public override GenericEvent Self() => this;

    public GenericEvent SetSchema(string? schema)
    {
        this.schema = schema;
        return this;
    }

    /// <summary>An event as value goes in with its schema, a list of events as their bare data.</summary>
    public GenericEvent SetValue(string key, object? value)
    {
        payload.Add(key, value switch
        {
            GenericEvent inner => inner.GetPayload().GetDictionary(),
            IEnumerable<GenericEvent?> list => list.OfType<GenericEvent>().Select(inner => inner.payload.GetDictionary()).ToArray(),
            _ => value,
        });
        return this;
    }

    public override IPayload GetPayload() =>
        string.IsNullOrEmpty(schema) ? payload : new SelfDescribingJson(schema, payload.GetDictionary());
}
