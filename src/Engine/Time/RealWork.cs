namespace Engine.Time;

/// <summary>
/// Counts work outside the main thread (web calls, disk and thread pool tasks), so that a hand-driven clock stands still until it has
/// finished. Work that itself waits for the clock is not counted meanwhile.
/// </summary>
public static class RealWork
{
    /// <summary>The count of one run: work that ends after its run must not affect the count of the next one.</summary>
    private sealed class Tally
    {
        public int Running;
    }

    private static volatile Tally tally = new();

    static RealWork() => StaticState.Cleared += Forget;

    public static bool IsRunning => Volatile.Read(ref tally.Running) > 0;

    public static Count Begin() => new(+1);

    /// <summary>Excludes work off the main thread from the count while it waits for the clock.</summary>
    public static Count WaitForClock() => new(-1);

    /// <summary>
    /// Waits, after a call has been cancelled, until the answering code has noticed that. Until then that code may still exclude its work
    /// from the count, which would hide the work of the next call.
    /// </summary>
    /// <param name="own">The part of the count that belongs to the call itself.</param>
    internal static async Task Settle(int own)
    {
        var (mine, until) = (tally, Environment.TickCount64 + 1000);
        while (Volatile.Read(ref mine.Running) < own && Environment.TickCount64 < until) await Task.Delay(1).ConfigureAwait(false);
    }

    private static void Forget() => tally = new();

    /// <summary>Ends the counting when disposed of; disposing of it again has no effect.</summary>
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
