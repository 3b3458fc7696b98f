using System.Xml;

namespace Foundation.Text;

public static class XmlExtensions
{
    private const long LongestDocument = 64 * 1024 * 1024;

    /// <summary>Reads a document that may come from anywhere: it fetches nothing, defines nothing and has a bounded size.</summary>
    public static XmlDocument GetXmlDocument(this string text)
    {
        var settings = new XmlReaderSettings
        {
            DtdProcessing = DtdProcessing.Ignore,
            XmlResolver = null,
            MaxCharactersInDocument = LongestDocument,
        };
        using var reader = XmlReader.Create(new StringReader(text), settings);
        var document = new XmlDocument { XmlResolver = null };
        document.Load(reader);
        return document;
    }
}
