namespace Analytics.Requests;

/// <summary>First in, first out, between threads.</summary>
public sealed class ConcurrentQueue<T>
{
    private readonly Queue<T> q = new();

    public void Enqueue(T item)
    {
        lock (q)
        {
            q.Enqueue(item);
            Monitor.Pulse(q);
        }
    }

    /// <summary>Waits for an item.</summary>
    public T Dequeue()
    {
        lock (q)
        {
            while (q.Count == 0) Monitor.Wait(q);
            return q.Dequeue();
        }
    }

    /// <summary>Waits until there is an item, which it leaves where it is. False when it is woken and should give up.</summary>
    public bool WaitForItem(Func<bool> giveUp)
    {
        lock (q)
        {
            while (q.Count == 0 && !giveUp()) Monitor.Wait(q);
            return !giveUp();
        }
    }

    /// <summary>Takes all that is there, without waiting.</summary>
    public List<T> TakeAll()
    {
        lock (q)
        {
            List<T> all = [.. q];
            q.Clear();
            return all;
        }
    }

    public void Wake()
    {
        lock (q) Monitor.PulseAll(q);
    }
}
