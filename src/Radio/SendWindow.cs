namespace Radio;

/// <summary>Limits how many unacknowledged packets may leave within a number of seconds.</summary>
internal sealed class SendWindow(int packets, double seconds)
{
    private readonly Queue<double> left = [];

    /// <summary>Lets a packet through and returns 0, or returns the seconds until the next one may leave.</summary>
    public double Take(double now)
    {
        while (left.Count > 0 && left.Peek() <= now - seconds) left.Dequeue();
        if (left.Count >= packets) return left.Peek() + seconds - now;
        left.Enqueue(now);
        return 0;
    }
}
