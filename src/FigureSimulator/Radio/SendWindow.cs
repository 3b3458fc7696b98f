namespace FigureSimulator.Radio;

/// <summary>Limits how many unacknowledged packets may leave in one window of time.</summary>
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
            // Waiting packets are only looked at once a frame: they may use all windows that have passed meanwhile.
            allowed = Math.Max(allowed, hasWaited ? (int)passed * packets : packets);
            opened = now;
        }
        hasWaited = allowed == 0;
        if (hasWaited) return false;
        allowed--;
        return true;
    }
}
