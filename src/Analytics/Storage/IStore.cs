using Analytics.Payloads;

namespace Analytics.Storage;

/// <summary>A stored event, with the name under which it is deleted once it has been sent.</summary>
public sealed class EventRow(Guid rowId, TrackerPayload payload)
{
    public Guid GetRowId() => rowId;
    public TrackerPayload GetPayload() => payload;
}

/// <summary>Keeps events until the collector has them. Callers have to make sure that only one thread at a time uses it.</summary>
public interface IStore
{
    bool AddEvent(TrackerPayload payload);
    bool DeleteEvents(IReadOnlyList<Guid> rowIds);
    void ClearAllEvents();
    long GetEventCount();

    /// <summary>The oldest events, at most <paramref name="range"/> of them.</summary>
    List<EventRow> GetEvents(int range);
}
