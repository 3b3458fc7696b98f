namespace FigureSimulator.Radio;

/// <summary>Holds unacknowledged packets back: so many may leave in one window.</summary>
internal sealed class SendWindow(int packets, double seconds)
{
    private const double Tolerance = 1e-6; // sums of frame times are not exact

    private double opened = double.NegativeInfinity;
    private int sent;

    public bool TryTake(double now)
    {
        if (now - opened >= seconds - Tolerance) (opened, sent) = (now, 0);
        if (sent == packets) return false;
        sent++;
        return true;
    }
}
