using App.Data.CloudStates;

namespace App.Data;

/// <summary>
/// Runs the syncs of each room one after the other, so that a sync never uploads data that the next one has already replaced.
/// </summary>
internal sealed class SyncTurns(IEnumerable<ISyncedRoom> rooms)
{
    private readonly Dictionary<ISyncedRoom, SemaphoreSlim> turns = rooms.ToDictionary(room => room, _ => new SemaphoreSlim(1));
    private readonly Dictionary<ISyncedRoom, Task<AppStateSyncResult>> waiting = [];

    /// <summary>Runs a sync after the current one of the same room. Calls that arrive while a sync is still waiting share it.</summary>
    public Task<AppStateSyncResult> Run(ISyncedRoom room, Func<Task<AppStateSyncResult>> sync)
    {
        if (waiting.TryGetValue(room, out var next)) return next;
        var mustWait = turns[room].CurrentCount == 0;
        next = RunNext(room, sync);
        if (mustWait) waiting.Add(room, next);
        return next;
    }

    /// <summary>
    /// Runs a reset when no sync is running, because a running sync would restore the data that it has read. Syncs that are
    /// requested meanwhile follow: the reset may have failed, or not have reached every room.
    /// </summary>
    public async Task Reset(Func<Task> reset)
    {
        foreach (var turn in turns.Values) await turn.WaitAsync();
        try { await reset(); }
        finally { foreach (var turn in turns.Values) turn.Release(); }
    }

    private async Task<AppStateSyncResult> RunNext(ISyncedRoom room, Func<Task<AppStateSyncResult>> sync)
    {
        await turns[room].WaitAsync();
        waiting.Remove(room);
        try { return await sync(); }
        finally { turns[room].Release(); }
    }
}
