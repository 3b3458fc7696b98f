using System.Globalization;
using Analytics.Contexts;
using Analytics.Payloads;

namespace Analytics.Events;

public enum IEventType
{
    /// <summary>Gives a finished protocol payload.</summary>
    Normal = 0,

    /// <summary>Not tracked.</summary>
    EcommerceTransaction = 1,

    /// <summary>Wraps self-describing data into the protocol payload.</summary>
    Base64Encoded = 2,

    /// <summary>Gives self-describing data, which the tracker wraps.</summary>
    SelfDescribingJson = 3,
}

public interface IEvent
{
    IEventType eventType { get; }
    void AddCustomContext(IContext? context);
    void AddCustomContexts(IEnumerable<IContext>? contexts);
    List<IContext> GetContexts();
    long GetTimestamp();
    string GetEventId();
    IPayload GetPayload();
}

/// <summary>Something that happened. It belongs to the tracker once it is tracked.</summary>
/// <typeparam name="T">The event's own class, so that its setters chain.</typeparam>
public abstract class AbstractEvent<T> : IEvent where T : AbstractEvent<T>
{
    private readonly List<IContext> customContexts = [];
    private long timestamp = Utils.GetTimestamp();
    private string eventId = Utils.GetGUID();

    protected PayloadValidator Validator { get; } = new(typeof(T).Name);

    public abstract IEventType eventType { get; }
    public abstract T Self();

    /// <summary>Checks the event; a failed check is logged and changes nothing.</summary>
    public virtual T Build() => Self();
    public abstract IPayload GetPayload();

    public void AddCustomContext(IContext? context)
    {
        if (context is not null) customContexts.Add(context);
    }

    public void AddCustomContexts(IEnumerable<IContext>? contexts)
    {
        if (contexts is not null) customContexts.AddRange(contexts);
    }

    public List<IContext> GetContexts() => customContexts;
    public long GetTimestamp() => timestamp;
    public string GetEventId() => eventId;

    public T SetCustomContext(IEnumerable<IContext>? contexts)
    {
        IContext[] given = [.. contexts ?? []];
        customContexts.Clear();
        customContexts.AddRange(given);
        return Self();
    }

    public T SetTimestamp(long milliseconds)
    {
        timestamp = milliseconds;
        return Self();
    }

    public T SetEventId(string? identifier)
    {
        if (!string.IsNullOrEmpty(identifier)) eventId = identifier;
        return Self();
    }

    public TrackerPayload AddDefaultPairs(TrackerPayload payload)
    {
        payload.Add(Constants.EID, eventId);
        payload.Add(Constants.TIMESTAMP, timestamp.ToString(CultureInfo.InvariantCulture));
        return payload;
    }
}
