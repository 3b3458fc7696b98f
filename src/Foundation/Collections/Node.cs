using System.Collections;

namespace Foundation.Collections;

/// <summary>
/// A node of an ordered tree. It is contained once in the child list of its parent and in no other; a node equals only itself. All
/// sequences read the live tree while they are enumerated.
/// </summary>
public sealed class Node<T>(T value) : IEnumerable<Node<T>>
{
    private readonly List<Node<T>> children = [];

    public T Value { get; set; } = value;
    public Node<T>? Parent { get; private set; }
    public Node<T> this[int index] => children[index];

    public bool IsRoot => Parent is null;
    public Node<T> Root => SelfAndAncestors.Last();
    public int Level => Ancestors.Count();

    public IReadOnlyList<Node<T>> Children => children;
    public IEnumerable<Node<T>> SelfAndChildren => children.Prepend(this);
    public IEnumerable<Node<T>> Ancestors => SelfAndAncestors.Skip(1);

    public IEnumerable<Node<T>> SelfAndAncestors
    {
        get
        {
            for (var node = this; node is not null; node = node.Parent) yield return node;
        }
    }

    public IEnumerable<Node<T>> Descendants => SelfAndDescendants.Skip(1);

    /// <summary>This node and everything below it; each node comes before its children.</summary>
    public IEnumerable<Node<T>> SelfAndDescendants
    {
        get
        {
            var open = new Stack<Node<T>>([this]);
            while (open.TryPop(out var node))
            {
                yield return node;
                for (var i = node.children.Count - 1; i >= 0; i--) open.Push(node.children[i]);
            }
        }
    }

    public IEnumerable<Node<T>> Siblings => SelfAndSiblings.Where(node => node != this);
    public IEnumerable<Node<T>> SelfAndSiblings => Parent?.children ?? (IEnumerable<Node<T>>)[this];
    public IEnumerable<Node<T>> All => Root.SelfAndDescendants;
    public IEnumerable<Node<T>> SameLevel => SelfAndSameLevel.Where(node => node != this);
    public IEnumerable<Node<T>> SelfAndSameLevel => GetNodesAtLevel(Level);

    public IEnumerable<Node<T>> GetNodesAtLevel(int level) => All.Where(node => node.Level == level);

    /// <summary>Adds a child at the end, or at <paramref name="index"/>.</summary>
    public Node<T> Add(T value, int index = -1)
    {
        var childNode = new Node<T>(value);
        Add(childNode, index);
        return childNode;
    }

    /// <inheritdoc cref="Add(T, int)"/>
    public void Add(Node<T> childNode, int index = -1)
    {
        if (index < -1) throw new ArgumentException("The index can not be lower then -1");
        if (index > children.Count - 1)
            throw new ArgumentException(
                $"The index ({index}) can not be higher then index of the last iten. " +
                "Use the AddChild() method without an index to add at the end");
        if (!childNode.IsRoot)
            throw new ArgumentException($"The child node with value [{childNode.Value}] can not be added because it is not a root node.");
        if (Root == childNode) throw new ArgumentException($"The child node with value [{childNode.Value}] is the rootnode of the parent.");
        childNode.Parent = this;
        children.Insert(index < 0 ? children.Count : index, childNode);
    }

    public Node<T> AddFirstChild(T value) => Add(value, 0);
    public void AddFirstChild(Node<T> childNode) => Add(childNode, 0);
    public Node<T> AddFirstSibling(T value) => ParentOfSiblings.AddFirstChild(value);
    public void AddFirstSibling(Node<T> childNode) => ParentOfSiblings.AddFirstChild(childNode);
    public Node<T> AddLastSibling(T value) => ParentOfSiblings.Add(value);
    public void AddLastSibling(Node<T> childNode) => ParentOfSiblings.Add(childNode);

    public Node<T> AddParent(T value)
    {
        var parentNode = new Node<T>(value);
        AddParent(parentNode);
        return parentNode;
    }

    public void AddParent(Node<T> parentNode)
    {
        if (!IsRoot) throw new ArgumentException($"This node [{Value}] already has a parent", nameof(parentNode));
        parentNode.Add(this);
    }

    /// <summary>Removes this node from its parent, which makes it the root of a tree of its own.</summary>
    public void Disconnect()
    {
        if (Parent is null) throw new InvalidOperationException($"The root node [{Value}] can not get disconnected from a parent.");
        Parent.children.Remove(this);
        Parent = null;
    }

    public override string ToString() => Value?.ToString() ?? "";

    public IEnumerator<Node<T>> GetEnumerator() => children.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private Node<T> ParentOfSiblings => Parent ?? throw new InvalidOperationException($"The root node [{Value}] can not have siblings.");
}

public static class NodeExtensions
{
    public static IEnumerable<T> Values<T>(this IEnumerable<Node<T>> nodes) => nodes.Select(node => node.Value);
}
