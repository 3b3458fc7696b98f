/*
 * Keeps its items in an array rented from the shared pool and swaps it for a larger one when full,
 * so a reference or span taken before Add or MakeRoom may point into an array already returned,
 * and nothing may use the list after Free.
 */
using System.Buffers;
using System.Runtime.CompilerServices;

namespace InstructionsLibrary.Reading;

/// <summary>A growing table in borrowed memory.</summary>
internal struct PooledList<T>()
{
    public T[] Items { get; private set; } = ArrayPool<T>.Shared.Rent(1024);

    public int Count { get; set; }

    public readonly ref T this[int index] => ref Items[index];

    public readonly ReadOnlySpan<T> Slice(int start, int length) => Items.AsSpan(start, length);

    public void Add(T item)
    {
        MakeRoom(1);
        Items[Count++] = item;
    }

    /// <summary>Room behind the last item, to be filled directly.</summary>
    public void MakeRoom(int length)
    {
        if (Count + length <= Items.Length) return;
        // At least doubling keeps repeated Adds cheap: 1024 full slots and one more item ask for
        // 2048.
        var larger = ArrayPool<T>.Shared.Rent(Math.Max(Count + length, Items.Length * 2));
        Items.AsSpan(0, Count).CopyTo(larger);
        Free();
        Items = larger;
    }

    public readonly void Free() => ArrayPool<T>.Shared.Return(Items, clearArray: RuntimeHelpers.IsReferenceOrContainsReferences<T>());
}
