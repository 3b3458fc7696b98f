namespace InstructionsLibrary.Reading;

/// <summary>A place in the parsed file. Elements that a file leaves out can be asked like others: they have no attributes and no
/// children.</summary>
internal readonly struct Element(XmlTree tree, int node)
{
    public bool Exists => node != 0;

    public string Name => tree[node].Name;

    public List<KeyValuePair<string, string>> Attributes => tree.CopyAttributes(node);

    /// <summary>The number of children of any kind: enough room for a list of some of them.</summary>
    public int ChildCount => tree[node].ChildCount;

    /// <summary>All child nodes, comments and texts included.</summary>
    public Nodes Children => new(tree, tree[node].FirstChild, null);

    public Nodes ChildrenNamed(string name) => new(tree, tree[node].FirstChild, name);

    /// <summary>The first child of that name.</summary>
    public Element Child(string name)
    {
        foreach (var child in ChildrenNamed(name)) return child;
        return new(tree, 0);
    }

    public bool Has(string attribute) => TryRead(attribute, out _);

    public bool TryRead(string attribute, out ReadOnlySpan<char> value) => tree.TryRead(node, attribute, out value);

    public struct Nodes(XmlTree tree, int first, string? name)
    {
        private int upcoming = first;

        public Element Current { get; private set; }

        public readonly Nodes GetEnumerator() => this;

        public bool MoveNext()
        {
            while (upcoming != 0)
            {
                var node = upcoming;
                upcoming = tree[node].Next;
                if (name is not null && tree[node].Name != name) continue;
                Current = new(tree, node);
                return true;
            }
            return false;
        }
    }
}
