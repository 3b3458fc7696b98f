namespace FigureSimulator.Radio;

/// <summary>Holds unacknowledged packets back: so many may leave in one window.</summary>
internal sealed class SendWindow(int packets, double seconds)
{
    private const double Tolerance = 1e-6; // sums of frame times are not exact

    private double opened = double.NegativeInfinity;
    private int allowed;
    private bool hasWaited;

    public bool TryTake(double now)
    {
        var passed = (now - opened + Tolerance) / seconds;
        if (passed >= 1)
        {
            // Who waits is looked at only once a frame; all windows that have passed meanwhile would have been for them.
            allowed = Math.Max(allowed, hasWaited ? (int)passed * packets : packets);
            opened = now;
        }
        hasWaited = allowed == 0;
        if (hasWaited) return false;
        allowed--;
        return true;
    }
}
