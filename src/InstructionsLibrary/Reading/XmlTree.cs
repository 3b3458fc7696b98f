using System.Xml;

namespace InstructionsLibrary.Reading;

/// <summary>A parsed file in three borrowed tables. As objects, the nodes and values of a large set would take longer
/// to collect than to read.</summary>
internal sealed class XmlTree : IDisposable
{
    /// <summary>Characters that a file may hold: a dozen times the largest set.</summary>
    private const long LargestFile = 1 << 26;

    private const int ValuePiece = 256;

    private PooledList<Node> nodes = new();
    private PooledList<Attribute> attributes = new();
    private PooledList<char> values = new();

    private XmlTree() { }

    /// <summary>The document, whose child is the root element.</summary>
    public Element Document => new(this, 1);

    /// <param name="Name">Comments and texts are called "#comment" and "#text", so that they match no element's name.</param>
    public record struct Node(string Name, int FirstAttribute, int AttributeCount)
    {
        public int FirstChild, LastChild, ChildCount, Next;
    }

    private readonly record struct Attribute(string Name, int Start, int Length);

    public static XmlTree Load(Stream stream)
    {
        // Document types are skipped, so that no entity is expanded and nothing outside the file is read.
        var settings = new XmlReaderSettings
        {
            DtdProcessing = DtdProcessing.Ignore,
            XmlResolver = null,
            IgnoreWhitespace = true,
            MaxCharactersInDocument = LargestFile,
        };
        var tree = new XmlTree();
        try
        {
            using var reader = XmlReader.Create(stream, settings);
            tree.Read(reader);
            return tree;
        }
        catch
        {
            tree.Dispose();
            throw;
        }
    }

    public ref Node this[int node] => ref nodes[node];

    public bool TryRead(int node, string name, out ReadOnlySpan<char> value)
    {
        var (first, count) = (nodes[node].FirstAttribute, nodes[node].AttributeCount);
        foreach (ref readonly var attribute in attributes.Slice(first, count))
        {
            if (attribute.Name != name) continue;
            value = values.Slice(attribute.Start, attribute.Length);
            return true;
        }
        value = default;
        return false;
    }

    public List<KeyValuePair<string, string>> CopyAttributes(int node)
    {
        var copies = new List<KeyValuePair<string, string>>();
        foreach (var attribute in attributes.Slice(nodes[node].FirstAttribute, nodes[node].AttributeCount))
            copies.Add(new(attribute.Name, values.Slice(attribute.Start, attribute.Length).ToString()));
        return copies;
    }

    public void Dispose()
    {
        nodes.Free();
        attributes.Free();
        values.Free();
    }

    private void Read(XmlReader reader)
    {
        nodes.Add(new("", 0, 0)); // stands for what is absent
        nodes.Add(new("#document", 0, 0));
        var open = new Stack<int>([1]);
        while (reader.Read())
        {
            if (reader.NodeType == XmlNodeType.EndElement)
            {
                open.Pop();
                continue;
            }
            // Where a file wants its white space kept, it is still no content.
            if (reader.NodeType == XmlNodeType.SignificantWhitespace) continue;
            var node = nodes.Count;
            var isElement = reader.NodeType == XmlNodeType.Element;
            var hasContent = isElement && !reader.IsEmptyElement;
            nodes.Add(new(NameOf(reader), attributes.Count, isElement ? reader.AttributeCount : 0));
            while (isElement && reader.MoveToNextAttribute()) ReadAttribute(reader);

            ref var parent = ref nodes[open.Peek()];
            if (parent.ChildCount++ == 0) parent.FirstChild = node;
            else nodes[parent.LastChild].Next = node;
            parent.LastChild = node;
            if (hasContent) open.Push(node);
        }
    }

    private void ReadAttribute(XmlReader reader)
    {
        var start = values.Count;
        int read;
        do
        {
            values.MakeRoom(ValuePiece);
            read = reader.ReadValueChunk(values.Items, values.Count, ValuePiece);
            values.Count += read;
        }
        while (read >= ValuePiece - 1); // one less when a surrogate pair would be torn apart
        attributes.Add(new(reader.Name, start, values.Count - start));
    }

    private static string NameOf(XmlReader reader) => reader.NodeType switch
    {
        XmlNodeType.Element => reader.Name,
        XmlNodeType.Comment => "#comment",
        XmlNodeType.Text => "#text",
        XmlNodeType.CDATA => "#cdata-section",
        _ => "?" + reader.Name,
    };
}
