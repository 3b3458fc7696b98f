namespace Foundation.Collections;

/// <summary>
/// A node of a doubly linked list. A node that is created between two neighbours connects to them. The first and last node only mark the
/// ends.
/// </summary>
public sealed class DoubleLinkedListNode<T>
{
    public DoubleLinkedListNode(DoubleLinkedListNode<T>? left, DoubleLinkedListNode<T>? right, T data)
    {
        (this.left, this.right, this.data) = (left, right, data);
        left?.right = this;
        right?.left = this;
    }

    public DoubleLinkedListNode<T>? left { get; private set; }
    public DoubleLinkedListNode<T>? right { get; private set; }
    public T data { get; }

    /// <summary>Returns the values between this node and the last one.</summary>
    public List<T> ToStandardList()
    {
        var list = new List<T>();
        for (var node = right; node?.right is not null; node = node.right) list.Add(node.data);
        return list;
    }
}
