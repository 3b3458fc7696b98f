namespace Analytics.Emitters;

/// <summary>First in, first out, between threads.</summary>
public sealed class ConcurrentQueue<T> where T : class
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
    public T Dequeue() => Dequeue(static () => false)!;

    /// <summary>Waits for an item, or until it is woken and should give up: then it takes none.</summary>
    public T? Dequeue(Func<bool> giveUp)
    {
        lock (q)
        {
            while (!giveUp())
            {
                if (q.TryDequeue(out var item)) return item;
                Monitor.Wait(q);
            }
            return null;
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
