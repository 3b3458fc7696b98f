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

    static RealWork() => EngineRun.Cleared += Forget;

    public static bool IsRunning => Volatile.Read(ref tally.Running) > 0;

    public static Count Begin() => new(+1);

    /// <summary>For code off the main thread that waits for the clock to move on.</summary>
    public static Count WaitForClock() => new(-1);

    /// <summary>
    /// For a call that has been given up, off the main thread: whoever was to answer it hears of that a moment later, and
    /// until then has set work aside that nobody waits for any longer. It would hide the next call's.
    /// </summary>
    /// <param name="own">What the call itself counts.</param>
    internal static async Task Settle(int own)
    {
        var (mine, until) = (tally, Environment.TickCount64 + 1000);
        while (Volatile.Read(ref mine.Running) < own && Environment.TickCount64 < until) await Task.Delay(1).ConfigureAwait(false);
    }

    private static void Forget() => tally = new();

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
