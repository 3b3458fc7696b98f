using System.Xml;

namespace Foundation.Text;

/// <summary>Documents may come from anywhere: they fetch nothing, define nothing and have a bounded size.</summary>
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
        // A document's own methods call themselves for every level, and an overflow of the stack would end the program.
        using (var levels = text.ReadXml())
            while (levels.Read())
                if (levels.Depth > MostLevels) throw new XmlException("The document's elements are nested too deeply.");
        using var reader = text.ReadXml();
        var document = new XmlDocument { XmlResolver = null };
        document.Load(reader);
        return document;
    }
}
