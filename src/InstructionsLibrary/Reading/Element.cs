using System.Xml;

namespace InstructionsLibrary.Reading;

/// <summary>A node of the parsed file. Lighter than the runtime's document trees, which this replaces while a file is read.</summary>
internal sealed class Element(string name, KeyValuePair<string, string>[] attributes)
{
    /// <summary>Characters that a file may hold: a dozen times the largest set.</summary>
    private const long LargestFile = 1 << 26;

    /// <summary>Stands for an element that a file leaves out: it has no attributes and no children.</summary>
    public static readonly Element Absent = new("", []);

    private Element? firstChild;
    private Element? next;

    /// <summary>Comments and texts are called "#comment" and "#text", so that they match no element's name.</summary>
    public string Name { get; } = name;

    public KeyValuePair<string, string>[] Attributes { get; } = attributes;

    /// <summary>Of whatever kind: enough room for a list of some of them.</summary>
    public int ChildCount { get; private set; }

    /// <summary>All child nodes, comments and texts included.</summary>
    public Nodes Children => new(firstChild, null);

    public Nodes ChildrenNamed(string name) => new(firstChild, name);

    /// <summary>The elements of a section that may be missing.</summary>
    public Nodes ChildrenNamed(string section, string name) => (Child(section) ?? Absent).ChildrenNamed(name);

    public Element? Child(string name)
    {
        foreach (var child in ChildrenNamed(name)) return child;
        return null;
    }

    public string? Attribute(string name)
    {
        foreach (var attribute in Attributes)
            if (attribute.Key == name)
                return attribute.Value;
        return null;
    }

    /// <summary>The document itself, whose child is the root element.</summary>
    public static Element LoadDocument(Stream stream)
    {
        // Document types are skipped, so that no entity is expanded and nothing outside the file is read.
        var settings = new XmlReaderSettings
        {
            DtdProcessing = DtdProcessing.Ignore,
            XmlResolver = null,
            IgnoreWhitespace = true,
            MaxCharactersInDocument = LargestFile,
        };
        using var reader = XmlReader.Create(stream, settings);
        var document = new Element("#document", []);
        var open = new Stack<(Element Parent, Element? LastChild)>();
        (Element Parent, Element? LastChild) current = (document, null);
        while (reader.Read())
        {
            if (reader.NodeType == XmlNodeType.EndElement)
            {
                current = open.Pop();
                continue;
            }
            var isElement = reader.NodeType == XmlNodeType.Element;
            var child = new Element(NodeName(reader), isElement ? ReadAttributes(reader) : []);
            if (current.LastChild is null) current.Parent.firstChild = child;
            else current.LastChild.next = child;
            current.LastChild = child;
            current.Parent.ChildCount++;
            if (!isElement || reader.IsEmptyElement) continue;
            open.Push(current);
            current = (child, null);
        }
        return document;
    }

    private static string NodeName(XmlReader reader) => reader.NodeType switch
    {
        XmlNodeType.Element => reader.Name,
        XmlNodeType.Comment => "#comment",
        XmlNodeType.Text => "#text",
        XmlNodeType.CDATA => "#cdata-section",
        _ => "?" + reader.Name,
    };

    private static KeyValuePair<string, string>[] ReadAttributes(XmlReader reader)
    {
        if (reader.AttributeCount == 0) return [];
        var attributes = new KeyValuePair<string, string>[reader.AttributeCount];
        for (var i = 0; reader.MoveToNextAttribute(); i++) attributes[i] = new(reader.Name, reader.Value);
        reader.MoveToElement();
        return attributes;
    }

    public struct Nodes(Element? first, string? name)
    {
        private Element? upcoming = first;

        public Element Current { get; private set; } = null!;

        public readonly Nodes GetEnumerator() => this;

        public bool MoveNext()
        {
            while (upcoming is { } node)
            {
                upcoming = node.next;
                if (name is not null && node.Name != name) continue;
                Current = node;
                return true;
            }
            return false;
        }
    }
}
