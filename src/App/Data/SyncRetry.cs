using App.Data.CloudStates;
using App.Utility;

namespace App.Data;

/// <summary>Repeats failed syncs until they succeed.</summary>
internal sealed class SyncRetry : IDisposable
{
    private const double LongestWait = 60;

    private readonly HashSet<ISyncedRoom> failed = [];
    private readonly Retry retry;

    /// <param name="sync">Syncs rooms again; each result is reported to <see cref="Watch"/>.</param>
    public SyncRetry(Func<IReadOnlyList<ISyncedRoom>, Task> sync) => retry = new(async () =>
    {
        await sync([.. failed]);
        return failed.Count == 0;
    }, LongestWait);

    public async Task<AppStateSyncResult> Watch(ISyncedRoom room, Task<AppStateSyncResult> running)
    {
        var isSent = false;
        try
        {
            var result = await running;
            isSent = result.Success;
            return result;
        }
        finally
        {
            if (isSent) failed.Remove(room);
            else if (failed.Add(room)) retry.BeginLater();
        }
    }

    public void Dispose() => retry.Dispose();
}
