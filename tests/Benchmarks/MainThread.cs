using System.Runtime.InteropServices;

namespace Benchmarks;

/// <summary>How long the calling thread itself has worked: other programs on the machine do not change that.</summary>
internal static class MainThread
{
    public static double Seconds
    {
        get
        {
            const int threadTime = 3;
            var time = new long[2]; // seconds and nanoseconds
            _ = ReadClock(threadTime, time);
            return time[0] + time[1] / 1e9;
        }
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int ReadClock(int clock, [Out] long[] time);
}
