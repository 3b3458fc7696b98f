using Engine.Devices;
using Engine.Time;

namespace App.Utility;

/// <summary>
/// Repeats what a service has not taken until it has: as soon as the network is back, and at growing intervals while there is no answer.
/// </summary>
/// <param name="attempt">Returns whether nothing is left to do.</param>
/// <param name="longestWait">In seconds.</param>
public sealed class Retry(Func<Task<bool>> attempt, double longestWait = 300) : IDisposable
{
    private const double SecondsBetweenLooks = 1, ShortestWait = 4;

    private readonly CancellationTokenSource end = new();
    private bool isTrying;

    /// <summary>Whether the app has ended. A late answer must not change its files, which the next instance has read already.</summary>
    public bool HasEnded => end.IsCancellationRequested;

    /// <summary>Makes the first attempt now, unless an earlier one is still to be repeated.</summary>
    public void Begin() => Begin(wait: 0);

    /// <summary>Called after a failed attempt.</summary>
    public void BeginLater() => Begin(ShortestWait);
    public void Dispose() => end.Cancel();

    private void Begin(double wait)
    {
        if (!isTrying && !HasEnded) Try(wait).Unawaited();
    }

    private async Task Try(double wait)
    {
        isTrying = true;
        try
        {
            for (; ; wait = Math.Clamp(2 * wait, ShortestWait, longestWait))
            {
                if (wait > 0) await Frames.RealDelay(wait, end.Token);
                while (!Device.HasNetwork) await Frames.RealDelay(SecondsBetweenLooks, end.Token);
                if (await attempt()) return;
            }
        }
        finally { isTrying = false; }
    }
}
