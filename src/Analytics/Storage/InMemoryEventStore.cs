using Analytics.Logging;
using Analytics.Payloads;

namespace Analytics.Storage;

/// <summary>Keeps events in memory only, and refuses more than its capacity.</summary>
public sealed class InMemoryEventStore(int bufferCapacity) : IStore
{
    private readonly OrderedDictionary<Guid, TrackerPayload> eventQueue = [];

    public bool AddEvent(TrackerPayload payload)
    {
        lock (eventQueue)
        {
            if (eventQueue.Count >= bufferCapacity)
            {
                Log.Error("EventStore: Reached buffer capacity, event won't be tracked");
                return false;
            }
            eventQueue.Add(Guid.NewGuid(), payload);
        }
        Log.Verbose("EventStore: Event added");
        return true;
    }

    public bool DeleteEvents(IReadOnlyList<Guid> rowIds)
    {
        lock (eventQueue)
            foreach (var id in rowIds) eventQueue.Remove(id);
        if (Log.WantsVerbose) Log.Verbose($"EventStore: {rowIds.Count} events deleted");
        return true;
    }

    public void ClearAllEvents()
    {
        lock (eventQueue) eventQueue.Clear();
    }

    public long GetEventCount()
    {
        lock (eventQueue) return eventQueue.Count;
    }

    public List<EventRow> GetEvents(int range)
    {
        List<EventRow> rows;
        // Copies: what is added for sending stays out of the stored event.
        lock (eventQueue) rows = [.. eventQueue.Take(range).Select(entry => new EventRow(entry.Key, entry.Value.Copy()))];
        if (Log.WantsVerbose) Log.Verbose($"EventStore: {rows.Count} events retrieved");
        return rows;
    }
}
