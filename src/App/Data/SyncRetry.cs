using App.Data.CloudStates;
using Engine.Devices;
using Engine.Time;

namespace App.Data;

/// <summary>
/// Repeats failed syncs until they succeed: as soon as the network is back, and at growing intervals while the service does not answer.
/// </summary>
/// <param name="sync">Syncs rooms again; each result is reported to <see cref="Watch"/>.</param>
internal sealed class SyncRetry(Func<IReadOnlyList<ISyncedRoom>, Task> sync) : IDisposable
{
    private const double SecondsBetweenLooks = 1, ShortestWait = 4, LongestWait = 60;

    private readonly HashSet<ISyncedRoom> failed = [];
    private readonly CancellationTokenSource end = new();
    private bool isTrying;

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
            else if (failed.Add(room) && !isTrying && !end.IsCancellationRequested) TryAgain().Unawaited();
        }
    }

    public void Dispose() => end.Cancel();

    private async Task TryAgain()
    {
        isTrying = true;
        try
        {
            for (var wait = ShortestWait; failed.Count > 0; wait = Math.Min(2 * wait, LongestWait))
            {
                await Frames.RealDelay(wait, end.Token);
                while (!Device.HasNetwork) await Frames.RealDelay(SecondsBetweenLooks, end.Token);
                await sync([.. failed]);
            }
        }
        finally { isTrying = false; }
    }
}
