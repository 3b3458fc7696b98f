using App.Data.CloudStates;

namespace App.Data;

/// <summary>Lets the syncs of each room run one after the other, so that none sends what the next has overtaken.</summary>
internal sealed class SyncTurns(IEnumerable<ISyncedRoom> rooms)
{
    private readonly Dictionary<ISyncedRoom, SemaphoreSlim> turns = rooms.ToDictionary(room => room, _ => new SemaphoreSlim(1));
    private readonly Dictionary<ISyncedRoom, Task<AppStateSyncResult>> waiting = [];
    private int resets;

    /// <summary>A sync that waits serves all who come until it begins, however many coins a slow network keeps.</summary>
    public Task<AppStateSyncResult> Run(ISyncedRoom room, Func<Task<AppStateSyncResult>> sync)
    {
        if (waiting.TryGetValue(room, out var next)) return next;
        var mustWait = turns[room].CurrentCount == 0;
        next = RunNext(room, sync);
        if (mustWait) waiting.Add(room, next);
        return next;
    }

    /// <summary>
    /// Waits until nothing runs: a sync that has begun would bring back what it has read. One that is wanted until the reset
    /// is over has nothing left to send.
    /// </summary>
    public async Task Reset(Func<Task> reset)
    {
        foreach (var turn in turns.Values) await turn.WaitAsync();
        try
        {
            await reset();
            resets++;
        }
        finally { foreach (var turn in turns.Values) turn.Release(); }
    }

    private async Task<AppStateSyncResult> RunNext(ISyncedRoom room, Func<Task<AppStateSyncResult>> sync)
    {
        var before = resets;
        await turns[room].WaitAsync();
        waiting.Remove(room);
        try { return before == resets ? await sync() : AppStateSyncResult.NothingToSync; }
        finally { turns[room].Release(); }
    }
}
