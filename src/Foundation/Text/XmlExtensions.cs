using System.Xml;

namespace Foundation.Text;

/// <summary>
/// Reads XML safely, as documents may come from anywhere: external references and DTDs are ignored or refused, and the size is limited.
/// </summary>
public static class XmlExtensions
{
    private const int MostLevels = 250;

    private static readonly XmlReaderSettings settings = new()
    {
        DtdProcessing = DtdProcessing.Ignore,
        XmlResolver = null,
        MaxCharactersInDocument = 64 * 1024 * 1024,
    };

    public static XmlReader ReadXml(this string text) => XmlReader.Create(new StringReader(text), settings);

    public static XmlDocument GetXmlDocument(this string text)
    {
        // The document's own methods are recursive, and a stack overflow would end the program. So the depth is checked first.
        using (var levels = text.ReadXml())
            while (levels.Read())
                if (levels.Depth > MostLevels) throw new XmlException("The document's elements are nested too deeply.");
        using var reader = text.ReadXml();
        var document = new XmlDocument { XmlResolver = null };
        document.Load(reader);
        return document;
    }
}
