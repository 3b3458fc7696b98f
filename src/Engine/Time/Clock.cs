using System.Diagnostics;

namespace Engine.Time;

/// <summary>
/// The program's time, which tests pass by hand. Only what waits for the machine itself, such as a file, a driver or another program, asks
/// the machine's clock.
/// </summary>
[OutlivesRun("each run starts it anew")]
public static class Clock
{
    public const float LongestDelta = 1f / 3;

    private static readonly Stopwatch machine = Stopwatch.StartNew();
    private static DateTime startedAtUtc = DateTime.UtcNow;
    private static double handTime;

    /// <summary>Seconds since the start, scaled by <see cref="Speed"/>.</summary>
    public static double Now { get; private set; }
    public static float Delta { get; private set; }

    /// <summary>Seconds since the start, not affected by <see cref="Speed"/>.</summary>
    public static double RealNow { get; private set; }
    public static float RealDelta { get; private set; }

    public static float Speed { get; set; } = 1;
    public static long Frame { get; private set; }

    /// <summary>True while a <see cref="HandClock"/> drives the program.</summary>
    public static bool IsHandDriven { get; private set; }

    /// <summary>The present time in seconds since the start, also between frames and on other threads.</summary>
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

    /// <summary>
    /// Advances the hand-driven clock by one frame. Time is kept in whole frames, or rounding errors would add up within an hour.
    /// </summary>
    internal static void MoveHand() => Volatile.Write(ref handTime, (Math.Round(handTime * HandClock.Rate) + 1) / HandClock.Rate);

    internal static void Turn(TimeSpan by) => startedAtUtc += by;

    internal static void Start(DateTime? handStart)
    {
        IsHandDriven = handStart is not null;
        startedAtUtc = handStart ?? DateTime.UtcNow;
        handTime = 0;
        machine.Restart();
        Now = 0;
        Delta = 0;
        RealNow = 0;
        RealDelta = 0;
        Speed = 1;
        Frame = 0;
    }
}
