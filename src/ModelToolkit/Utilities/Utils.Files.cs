using System.Text;
using System.Xml;
using Engine.Content;
using Engine.Storage;
using Foundation.Logging;

namespace ModelToolkit.Utilities;

public static partial class Utils
{
    private const string OfflineFiles = "OfflineFiles", Resources = "Resources";

    public static MemoryStream GenerateStreamFromString(string s) => new(Encoding.UTF8.GetBytes(s));

    /// <summary>Writes the whole stream, wherever it stands, in place of the file.</summary>
    public static void WriteMemoryStreamToFile(MemoryStream ms, string path) => SafeFile.Write(path, ms.ToArray());

    /// <summary>Keeps a document among the program's own data.</summary>
    public static void WriteXmlToFile(MemoryStream ms, string fileName) =>
        WriteMemoryStreamToFile(ms, DataPath(Resources, fileName + ".xml"));

    /// <summary>A writer of documents that people can read; with <paramref name="writeStartDocument"/> it has written the
    /// declaration.</summary>
    public static XmlWriter CreateXmlWriter(MemoryStream stream, bool writeStartDocument)
    {
        var writer = XmlWriter.Create(stream, new()
        {
            Indent = true,
            IndentChars = "\t",
            Encoding = new UTF8Encoding(encoderShouldEmitUTF8Identifier: false),
            NewLineHandling = NewLineHandling.Entitize,
            ConformanceLevel = ConformanceLevel.Document,
            OmitXmlDeclaration = !writeStartDocument,
        });
        if (writeStartDocument) writer.WriteStartDocument(standalone: false);
        return writer;
    }

    /// <summary>Content that lies beside the program for use without a network.</summary>
    public static byte[] LoadFileBytes(string path) => File.ReadAllBytes(DataPath(OfflineFiles, path));

    /// <summary>A bundle from the same place. Without a network there is no other, so a missing one is an error.</summary>
    public static Bundle? CreateFileSystemBundle(string path)
    {
        var file = DataPath(OfflineFiles, path);
        if (!File.Exists(file))
            ZEKOLogger.LogError<FileNotFoundException>(ModelSDKLogCategories.Utils,
                $"Missing asset bundle at path '{file}'. We can't have that happen in offline mode");
        return Bundle.Open(File.ReadAllBytes(file));
    }

    /// <summary>A bundle that comes with the program.</summary>
    public static Bundle? CreateResourceBundle(string path) => Packaged.Load<byte[]>(path) is { } bytes ? Bundle.Open(bytes) : null;

    private static string DataPath(string folder, string path) => Folders.Inside(Path.Combine(Folders.Data, folder), path)
        ?? throw new ArgumentException($"\"{path}\" leads out of {folder}.");
}
