using System.Globalization;
using Foundation.Logging;

namespace InstructionsLibrary.Reading;

internal static class LoaderFactory
{
    public static ILoader Create(Element root) => QbxfVersion.Read(root) switch
    {
        { Major: 5 } => new Qbxf5Loader(),
        { Major: 6 } => new Qbxf6Loader(),
        { Major: 7 } => new Qbxf7Loader(),
        { Major: 8 } => new Qbxf8Loader(),
        { Major: 9 } => new Qbxf9Loader(),
        var (major, minor) => throw new VersionException(major, minor),
    };

    /// <summary>Hands the file's root element to its reader. Whatever goes wrong is logged, and is a version or a format error to
    /// the caller.</summary>
    public static T Load<T>(Stream stream, string failure, Func<ILoader, Element, T> read)
    {
        try
        {
            using var file = XmlTree.Load(stream);
            var root = file.Document.SelectRequiredNode("QBXF");
            return read(Create(root), root);
        }
        catch (Exception error)
        {
            Log.Fatal(string.Format(CultureInfo.InvariantCulture, failure, error));
            if (error is VersionException or FormatException) throw;
            throw new FormatException(error.Message, error);
        }
    }
}
