namespace Radio;

/// <summary>Holds unacknowledged packets back: so many may leave in so many seconds.</summary>
internal sealed class SendWindow(int packets, double seconds)
{
    private readonly Queue<double> left = [];

    /// <summary>Seconds until the next one may leave.</summary>
    public double Take(double now)
    {
        while (left.Count > 0 && left.Peek() <= now - seconds) left.Dequeue();
        if (left.Count >= packets) return left.Peek() + seconds - now;
        left.Enqueue(now);
        return 0;
    }
}
