namespace Engine.Time;

/// <summary>
/// Counts work outside the main thread (web calls, disk and pool tasks), so that a hand-driven clock stands still
/// until its answer has come. Work that itself waits for the clock does not count meanwhile.
/// </summary>
public static class RealWork
{
    private static int running;

    public static bool IsRunning => Volatile.Read(ref running) > 0;

    public static Count Begin()
    {
        Interlocked.Increment(ref running);
        return new Count(-1);
    }

    /// <summary>For code off the main thread that waits for the clock to move on.</summary>
    public static Count WaitForClock()
    {
        Interlocked.Decrement(ref running);
        return new Count(+1);
    }

    internal static void Reset() => Volatile.Write(ref running, 0);

    /// <summary>Ends the counting when disposed; later calls do nothing.</summary>
    public sealed class Count(int change) : IDisposable
    {
        private int left = change;

        public void Dispose()
        {
            var mine = Interlocked.Exchange(ref left, 0);
            if (mine == 0) return;
            Interlocked.Add(ref running, mine);
            Loop.Wake();
        }
    }
}
