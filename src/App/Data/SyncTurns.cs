using App.Data.CloudStates;

namespace App.Data;

/// <summary>Lets the syncs of each kind run one after the other, so that none sends what the next has overtaken.</summary>
internal sealed class SyncTurns
{
    private readonly Dictionary<StateSyncType, SemaphoreSlim> turns = Enum.GetValues<StateSyncType>().ToDictionary(type => type, _ => new SemaphoreSlim(1));
    private readonly Dictionary<StateSyncType, Task<AppStateSyncResult>> waiting = [];
    private int resets;

    /// <summary>A sync that waits serves all who come until it begins, however many coins a slow network keeps.</summary>
    public Task<AppStateSyncResult> Run(StateSyncType type, Func<Task<AppStateSyncResult>> sync)
    {
        if (waiting.TryGetValue(type, out var next)) return next;
        var mustWait = turns[type].CurrentCount == 0;
        next = RunNext(type, sync);
        if (mustWait) waiting.Add(type, next);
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

    private async Task<AppStateSyncResult> RunNext(StateSyncType type, Func<Task<AppStateSyncResult>> sync)
    {
        var before = resets;
        await turns[type].WaitAsync();
        waiting.Remove(type);
        try { return before == resets ? await sync() : AppStateSyncResult.NothingToSync; }
        finally { turns[type].Release(); }
    }
}
