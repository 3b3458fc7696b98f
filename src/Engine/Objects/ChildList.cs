namespace Engine.Objects;

/// <summary>A snapshot of an object's children: a loop over it is not disturbed by changes.</summary>
public readonly struct ChildList
{
    private readonly SceneObject[] items;

    internal ChildList(SceneObject[] items, int count) => (this.items, Count) = (items, count);

    public int Count { get; }
    public SceneObject this[int index] => index < Count ? items[index] : throw new ArgumentOutOfRangeException(nameof(index));

    public ReadOnlySpan<SceneObject>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();
    public ReadOnlySpan<SceneObject> AsSpan() => items.AsSpan(0, Count);
    public SceneObject[] ToArray() => AsSpan().ToArray();
}
