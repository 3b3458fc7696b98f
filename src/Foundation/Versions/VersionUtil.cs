using System.Text;
using Engine.Content;
using Engine.Storage;

namespace Foundation.Versions;

public static class VersionUtil
{
    private const long HighestCode = 2_100_000_000;
    private const string ResourcesLoadVersionFilePath = "Versioning/Version";

    /// <summary>The program's own version, or that of another packaged text; 0.0.0.0 where none can be read.</summary>
    public static Version Load(string? resourcePath = null)
    {
        var text = Packaged.Load<string>(string.IsNullOrEmpty(resourcePath) ? ResourcesLoadVersionFilePath : resourcePath);
        return Version.TryParse(text, out var version) ? version : new(0, 0, 0, 0);
    }

    /// <summary>Writes the source of such a text, for the tools that build the program.</summary>
    public static void Save(Version version, string path)
    {
        if (!Path.HasExtension(path)) throw new FormatException($"Expected an absolute path including file extension. Received: {path}");
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        SafeFile.Write(path, [.. Encoding.UTF8.Preamble, .. Encoding.UTF8.GetBytes(version.ToString())]);
    }

    /// <summary>The whole number by which app stores order versions. Parts above 9 run into the next one.</summary>
    public static int GetBundleIdentifierCode(Version version)
    {
        var identifierCode = CeilToZero(version.Major) * 1000 + CeilToZero(version.Minor) * 100 + CeilToZero(version.Build) * 10 + CeilToZero(version.Revision);
        if (identifierCode > HighestCode)
            throw new ArgumentOutOfRangeException(nameof(identifierCode), identifierCode, "Identifier code is above the absolute google play store limit.");
        return (int)identifierCode;
    }

    // A part that a version does not name counts as -1.
    private static long CeilToZero(int value) => Math.Max(value, 0);
}
