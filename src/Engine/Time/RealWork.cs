namespace Engine.Time;

/// <summary>
/// Counts work outside the main thread (web calls, disk and pool tasks), so that a hand-driven clock stands still
/// until its answer has come. Work that itself waits for the clock does not count meanwhile.
/// </summary>
public static class RealWork
{
    /// <summary>Each run has its own: what ends after its run must not count in the next.</summary>
    private sealed class Tally
    {
        public int Running;
    }

    private static volatile Tally tally = new();

    public static bool IsRunning => Volatile.Read(ref tally.Running) > 0;

    public static Count Begin() => new(+1);

    /// <summary>For code off the main thread that waits for the clock to move on.</summary>
    public static Count WaitForClock() => new(-1);

    /// <summary>
    /// Waits off the main thread until everything that still waits for the clock has its own work under way, besides
    /// the given count. Somebody who is waited for no longer hears of that a moment later.
    /// </summary>
    internal static void Settle(int besides) => SpinWait.SpinUntil(() => Volatile.Read(ref tally.Running) >= besides, TimeSpan.FromSeconds(0.5));

    internal static void Reset() => tally = new();

    /// <summary>Ends the counting when disposed; later calls do nothing.</summary>
    public sealed class Count : IDisposable
    {
        private readonly Tally tally;
        private int change;

        internal Count(int change)
        {
            (tally, this.change) = (RealWork.tally, change);
            Interlocked.Add(ref tally.Running, change);
        }

        public void Dispose()
        {
            var mine = Interlocked.Exchange(ref change, 0);
            if (mine == 0) return;
            Interlocked.Add(ref tally.Running, -mine);
            Loop.Wake();
        }
    }
}
