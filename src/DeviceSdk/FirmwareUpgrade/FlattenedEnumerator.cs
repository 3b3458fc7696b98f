using System.Collections;

namespace DeviceSdk.FirmwareUpgrade;

/// <summary>Runs the routines that a routine hands out in its place, so that only plain waits come out.</summary>
public sealed class FlattenedEnumerator(IEnumerator routine) : IEnumerator
{
    private readonly Stack<IEnumerator> stack = new([routine]);

    public object? Current { get; private set; }

    public bool MoveNext()
    {
        while (stack.TryPeek(out var running))
        {
            if (!running.MoveNext())
            {
                stack.Pop();
                continue;
            }
            switch (running.Current)
            {
                case IEnumerator inner: stack.Push(inner); break;
                case IEnumerable inner: stack.Push(inner.GetEnumerator()); break;
                default:
                    Current = running.Current;
                    return true;
            }
        }
        return false;
    }

    public void Reset() => throw new NotImplementedException("A routine runs only once.");
}
