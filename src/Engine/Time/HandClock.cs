namespace Engine.Time;

/// <summary>Drives the program's clock by code: an hour passes in seconds, and every run is alike.</summary>
public static class HandClock
{
    internal const double Rate = 60;
    public const double FrameTime = 1 / Rate;
    private static readonly TimeSpan longestWork = TimeSpan.FromSeconds(60);

    static HandClock() => StaticState.Cleared += () => WorkInFrame = null;

    /// <summary>
    /// If set, frames pass while work is running, as on a real device: each one gives it only this much of the machine's time.
    /// </summary>
    public static TimeSpan? WorkInFrame { get; set; }

    /// <summary>Runs frames of 1/60 s. Time stands still while work counted by <see cref="RealWork"/> is running.</summary>
    public static void Advance(double seconds)
    {
        if (!Clock.IsHandDriven) throw new InvalidOperationException("The program runs by the machine's clock.");
        for (var left = Math.Round(seconds / FrameTime); left > 0; left--) PlayFrame();
    }

    /// <summary>Runs frames until the condition holds; false if that takes longer than the given app time.</summary>
    public static bool AdvanceUntil(Func<bool> condition, double atMost = 60)
    {
        for (var left = Math.Round(atMost / FrameTime); left > 0; left--)
        {
            if (condition()) return true;
            PlayFrame();
        }
        return condition();
    }

    /// <summary>Changes the date and time of day, as a user may do in the system's settings; elapsed seconds are not affected.</summary>
    public static void Turn(TimeSpan by) => Clock.Turn(by);

    private static void PlayFrame()
    {
        var giveUp = Environment.TickCount64 + (long)(WorkInFrame ?? longestWork).TotalMilliseconds;
        while (RealWork.IsRunning && giveUp - Environment.TickCount64 is > 0 and var left)
            Loop.WaitForWork(TimeSpan.FromMilliseconds(Math.Min(left, 50)));
        Clock.MoveHand();
        Loop.PlayFrame(Clock.Running);
    }
}
