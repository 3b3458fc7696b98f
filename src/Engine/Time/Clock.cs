using System.Diagnostics;

namespace Engine.Time;

/// <summary>All time of the program. Nothing sleeps or reads the machine's clock past it.</summary>
[OutlivesRun("each run starts it anew")]
public static class Clock
{
    public const float LongestDelta = 1f / 3;

    private static readonly Stopwatch machine = Stopwatch.StartNew();
    private static DateTime startedAtUtc = DateTime.UtcNow;
    private static double handTime;

    /// <summary>Seconds since the start, slowed or hurried by <see cref="Speed"/>.</summary>
    public static double Now { get; private set; }
    public static float Delta { get; private set; }

    /// <summary>Seconds since the start that no speed changes.</summary>
    public static double RealNow { get; private set; }
    public static float RealDelta { get; private set; }

    public static float Speed { get; set; } = 1;
    public static long Frame { get; private set; }

    /// <summary>True while a <see cref="HandClock"/> drives the program.</summary>
    public static bool IsHandDriven { get; private set; }

    /// <summary>The running second, also between frames and on other threads.</summary>
    public static double Running => IsHandDriven ? Volatile.Read(ref handTime) : machine.Elapsed.TotalSeconds;

    public static DateTime UtcNow => IsHandDriven ? startedAtUtc.AddSeconds(Running) : DateTime.UtcNow;
    public static DateTime LocalNow => UtcNow.ToLocalTime();

    internal static void BeginFrame(double now)
    {
        RealDelta = (float)Math.Clamp(now - RealNow, 0, LongestDelta);
        Delta = RealDelta * Speed;
        RealNow = now;
        Now += Delta;
        Frame++;
    }

    /// <summary>One frame on; in whole frames, or an hour of small errors would add up.</summary>
    internal static void MoveHand() => Volatile.Write(ref handTime, (Math.Round(handTime * HandClock.Rate) + 1) / HandClock.Rate);

    internal static void Turn(TimeSpan by) => startedAtUtc += by;

    internal static void Start(DateTime? handStart)
    {
        IsHandDriven = handStart is not null;
        startedAtUtc = handStart ?? DateTime.UtcNow;
        handTime = 0;
        machine.Restart();
        (Now, Delta, RealNow, RealDelta, Speed, Frame) = (0, 0, 0, 0, 1, 0);
    }
}
