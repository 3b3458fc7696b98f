namespace Engine.Time;

/// <summary>Drives the program's clock by code: an hour passes in seconds, and every run is alike.</summary>
public static class HandClock
{
    internal const double Rate = 60;
    public const double FrameTime = 1 / Rate;
    private static readonly TimeSpan longestWork = TimeSpan.FromSeconds(60);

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
        var giveUp = Environment.TickCount64 + (long)longestWork.TotalMilliseconds;
        while (RealWork.IsRunning && Environment.TickCount64 < giveUp) Loop.WaitForWork(TimeSpan.FromMilliseconds(50));
        Clock.MoveHand();
        Loop.PlayFrame(Clock.Running);
    }
}
